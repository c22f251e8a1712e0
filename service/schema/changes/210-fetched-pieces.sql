-- A customer fetches pieces out of a box that he paid for: seven times a seventh is the whole box. What was kept in boxes
-- with four decimals was a whole number of pieces where it is as near to one as such figures can tell: each may be half of
-- the last decimal off, and the last one all that those before it were. What he bought by the piece, or by weight, was kept
-- as it is.
ALTER TABLE PickUp RENAME COLUMN count TO pieces;
UPDATE PickUp SET pieces = coalesce((
  SELECT round(iif(ratio != 1e4 AND abs(exact - whole) * 2 <= ratio * times, whole, exact) / 1e4)
  FROM (SELECT ratio, PickUp.pieces * ratio AS exact, round(PickUp.pieces * ratio / 1e8) * 1e8 AS whole,
      (SELECT count(*) FROM PickUp other WHERE other.lineId = DocLine.lineId) AS times
    FROM DocLine WHERE lineId = PickUp.lineId)), 0);
