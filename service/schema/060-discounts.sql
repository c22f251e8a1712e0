-- What was agreed on for the whole bill: 1 a rate, 0 an amount. A copy of the bill keeps it when its goods change.
ALTER TABLE Doc ADD COLUMN isRateAgreed INTEGER NOT NULL DEFAULT 0 CHECK (isRateAgreed IN (0, 1));
