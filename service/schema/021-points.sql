-- The points that a customer had before they were kept here.
ALTER TABLE Custom ADD COLUMN initPoints INTEGER NOT NULL DEFAULT 0;
