-- What reports by goods add up, kept on the lines themselves, so that they read no ledger and agree with those by day.

-- What the goods of the line cost, in sales, purchases and their returns; those that still wait have no cost yet.
ALTER TABLE DocLine ADD COLUMN costAmt INTEGER NOT NULL DEFAULT 0;
-- Its part of the fee and of the discount of the whole bill.
ALTER TABLE DocLine ADD COLUMN feeShare INTEGER NOT NULL DEFAULT 0;
ALTER TABLE DocLine ADD COLUMN discountShare INTEGER NOT NULL DEFAULT 0;

-- Spread by what the lines are worth, and evenly where all of them are gifts; to the cent, and the last line takes what
-- rounding leaves, so that the parts are always the whole.
CREATE VIEW LineShare AS
  WITH weighed AS (
    SELECT DocLine.docId, lineId, otherFee, Doc.discountAmt, iif(lineAmt, amt, 1) AS weight
    FROM DocLine JOIN Doc USING (docId)),
  placed AS (
    SELECT *, sum(weight) OVER (PARTITION BY docId ORDER BY lineId) AS upTo, sum(weight) OVER (PARTITION BY docId) AS whole
    FROM weighed)
  SELECT docId, lineId,
    iif(upTo = whole, otherFee, CAST(1.0 * otherFee * upTo / whole / 100 AS INTEGER) * 100)
      - iif(upTo - weight = whole, otherFee, CAST(1.0 * otherFee * (upTo - weight) / whole / 100 AS INTEGER) * 100) AS feeShare,
    iif(upTo = whole, discountAmt, CAST(1.0 * discountAmt * upTo / whole / 100 AS INTEGER) * 100)
      - iif(upTo - weight = whole, discountAmt, CAST(1.0 * discountAmt * (upTo - weight) / whole / 100 AS INTEGER) * 100)
      AS discountShare
  FROM placed;

UPDATE DocLine SET feeShare = part.feeShare, discountShare = part.discountShare
  FROM LineShare part WHERE part.lineId = DocLine.lineId AND (part.feeShare OR part.discountShare);
UPDATE DocLine SET costAmt = cost.amt
  FROM (SELECT lineId, sum(abs(costAmt)) AS amt FROM StockMove WHERE type < 400 AND costAmt != 0 GROUP BY lineId) cost
  WHERE cost.lineId = DocLine.lineId;

CREATE TRIGGER LineCosts AFTER INSERT ON StockMove WHEN NEW.costAmt != 0 AND NEW.type < 400 BEGIN
  UPDATE DocLine SET costAmt = costAmt + abs(NEW.costAmt) WHERE lineId = NEW.lineId;
END;
CREATE TRIGGER LineCostsAnew AFTER UPDATE OF costAmt ON StockMove WHEN NEW.costAmt != OLD.costAmt AND NEW.type < 400 BEGIN
  UPDATE DocLine SET costAmt = costAmt + abs(NEW.costAmt) - abs(OLD.costAmt) WHERE lineId = NEW.lineId;
END;
