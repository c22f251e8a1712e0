-- Who is proposed on new bills and who is many people are two things. Many people are the customer whom the company was
-- opened with, and where a store has its own default one, he, unless something is known of him.
ALTER TABLE Custom ADD COLUMN isWalkIn INTEGER NOT NULL DEFAULT 0;
UPDATE Custom SET isWalkIn = 1 WHERE customCode = 'KH000';
UPDATE Custom SET isWalkIn = 1
WHERE isDefault = 1 AND phone = '' AND gradeId IS NULL AND maxArrears IS NULL AND repaymentDate IS NULL AND NOT EXISTS (
  SELECT 1 FROM Custom own
  WHERE own.companyId = Custom.companyId AND own.branchId = Custom.branchId AND own.isWalkIn = 1 AND own.status = 0
    AND own.isDel = 0);
CREATE INDEX WalkInCustom ON Custom (companyId) WHERE isWalkIn = 1;
