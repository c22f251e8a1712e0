-- A document's pieces are kept in 1/10000, like all counts. In 1/100000000 those of a hundred tons by the gram were too many
-- to be read.
DROP TRIGGER DocLineAdded;
DROP TRIGGER DocLineRemoved;
DROP VIEW DocSum;
CREATE TRIGGER DocLineAdded AFTER INSERT ON DocLine BEGIN
  UPDATE Doc SET lineAmt = lineAmt + NEW.amt, lineTaxAmt = lineTaxAmt + NEW.taxAmt,
    lineCount = lineCount + round(NEW.count * NEW.ratio / 1e4) WHERE docId = NEW.docId AND NEW.side = 0;
  UPDATE Doc SET issuedAmt = issuedAmt + NEW.amt, issuedTaxAmt = issuedTaxAmt + NEW.taxAmt,
    issuedCount = issuedCount + round(NEW.count * NEW.ratio / 1e4) WHERE docId = NEW.docId AND NEW.side = 1;
END;
CREATE TRIGGER DocLineRemoved AFTER DELETE ON DocLine BEGIN
  UPDATE Doc SET lineAmt = lineAmt - OLD.amt, lineTaxAmt = lineTaxAmt - OLD.taxAmt,
    lineCount = lineCount - round(OLD.count * OLD.ratio / 1e4) WHERE docId = OLD.docId AND OLD.side = 0;
  UPDATE Doc SET issuedAmt = issuedAmt - OLD.amt, issuedTaxAmt = issuedTaxAmt - OLD.taxAmt,
    issuedCount = issuedCount - round(OLD.count * OLD.ratio / 1e4) WHERE docId = OLD.docId AND OLD.side = 1;
END;
CREATE VIEW DocSum AS SELECT docId,
  (SELECT coalesce(sum(amt), 0) FROM DocLine WHERE docId = Doc.docId AND side = 0) AS lineAmt,
  (SELECT coalesce(sum(taxAmt), 0) FROM DocLine WHERE docId = Doc.docId AND side = 0) AS lineTaxAmt,
  (SELECT total(round(count * ratio / 1e4)) FROM DocLine WHERE docId = Doc.docId AND side = 0) AS lineCount,
  (SELECT coalesce(sum(amt), 0) FROM DocLine WHERE docId = Doc.docId AND side = 1) AS issuedAmt,
  (SELECT coalesce(sum(taxAmt), 0) FROM DocLine WHERE docId = Doc.docId AND side = 1) AS issuedTaxAmt,
  (SELECT total(round(count * ratio / 1e4)) FROM DocLine WHERE docId = Doc.docId AND side = 1) AS issuedCount,
  (SELECT coalesce(sum(abs(costAmt)), 0) FROM StockMove WHERE docId = Doc.docId AND count > 0) AS inCostAmt,
  (SELECT coalesce(sum(abs(costAmt)), 0) FROM StockMove WHERE docId = Doc.docId AND count < 0) AS outCostAmt
FROM Doc;
UPDATE Doc SET (lineCount, issuedCount) = (SELECT lineCount, issuedCount FROM DocSum WHERE docId = Doc.docId);
