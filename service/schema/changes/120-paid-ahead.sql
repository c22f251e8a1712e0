-- What a customer fetches is worth what he paid for it. What he fetched before stays what it was sold for.
ALTER TABLE PickUp ADD COLUMN worth INTEGER NOT NULL DEFAULT 0;
UPDATE PickUp SET worth = part.worth FROM (
  SELECT pickUpId, CAST(round(whole * upTo / taken) - round(whole * (upTo - amount) / taken) AS INTEGER) AS worth
  FROM (
    SELECT pickUpId, amount, sum(amount) OVER (PARTITION BY saleDocId ORDER BY pickUpId) AS upTo,
      sum(amount) OVER (PARTITION BY saleDocId) AS taken,
      (SELECT total(realAmt) FROM DocLine WHERE docId = saleDocId) AS whole
    FROM PickUp)) part
WHERE part.pickUpId = PickUp.pickUpId;

CREATE TRIGGER DocLineRepriced AFTER UPDATE OF amt, taxAmt ON DocLine BEGIN
  UPDATE Doc SET lineAmt = lineAmt + NEW.amt - OLD.amt, lineTaxAmt = lineTaxAmt + NEW.taxAmt - OLD.taxAmt
  WHERE docId = NEW.docId AND NEW.side = 0;
  UPDATE Doc SET issuedAmt = issuedAmt + NEW.amt - OLD.amt, issuedTaxAmt = issuedTaxAmt + NEW.taxAmt - OLD.taxAmt
  WHERE docId = NEW.docId AND NEW.side = 1;
END;
