-- A customer fetches pieces out of a box that he paid for: seven times a seventh is the whole box. What was kept in boxes
-- with four decimals was a whole number of pieces where it is as near to one as such a figure can tell. What he bought by
-- the piece, or by weight, was kept as it is.
ALTER TABLE PickUp RENAME COLUMN count TO pieces;
UPDATE PickUp SET pieces = coalesce((
  SELECT round(1e4 * iif(ratio != 1e4 AND abs(exact - round(exact)) < max(0.01, ratio / 1e8), round(exact), exact))
  FROM (SELECT PickUp.pieces * ratio / 1e8 AS exact, ratio FROM DocLine WHERE lineId = PickUp.lineId)), 0);
