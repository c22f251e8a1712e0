-- Who is proposed on new bills and who is many people are two things.
ALTER TABLE Custom ADD COLUMN isWalkIn INTEGER NOT NULL DEFAULT 0;
CREATE INDEX WalkInCustom ON Custom (companyId) WHERE isWalkIn = 1;
