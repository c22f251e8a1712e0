-- Whoever comes in goes by the name of a default customer of whom nothing is known, though he has traded, and of the one
-- whom the company was opened with. But where another has long been the default and something is known of that one, he is
-- somebody by now.
UPDATE Custom SET isWalkIn = iif(customCode = 'KH000', isDefault OR isNobody, (isDefault OR isWalkIn) AND isNobody)
FROM (
  SELECT customId AS id, phone = '' AND gradeId IS NULL AND maxArrears IS NULL AND repaymentDate IS NULL
    AND initAmt = 0 AND prepaidAmt = 0 AS isNobody
  FROM Custom)
WHERE customId = id;
