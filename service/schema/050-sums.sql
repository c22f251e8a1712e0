-- What lists and reports of a hundred thousand documents ask for most, kept up to date by triggers alone.

-- What the lines of a document come to, those of the second side (exchange: issued, assembly: result) apart, and what its
-- goods cost that came in and that left. Reports add up documents instead of lines and movements. Goods that still wait
-- have no cost yet. lineCount is in main units, of 1/100000000.
ALTER TABLE Doc ADD COLUMN lineAmt INTEGER NOT NULL DEFAULT 0;
ALTER TABLE Doc ADD COLUMN lineTaxAmt INTEGER NOT NULL DEFAULT 0;
ALTER TABLE Doc ADD COLUMN lineCount INTEGER NOT NULL DEFAULT 0;
ALTER TABLE Doc ADD COLUMN issuedAmt INTEGER NOT NULL DEFAULT 0;
ALTER TABLE Doc ADD COLUMN issuedTaxAmt INTEGER NOT NULL DEFAULT 0;
ALTER TABLE Doc ADD COLUMN issuedCount INTEGER NOT NULL DEFAULT 0;
ALTER TABLE Doc ADD COLUMN inCostAmt INTEGER NOT NULL DEFAULT 0;
ALTER TABLE Doc ADD COLUMN outCostAmt INTEGER NOT NULL DEFAULT 0;

CREATE VIEW DocSum AS SELECT docId,
  (SELECT coalesce(sum(amt), 0) FROM DocLine WHERE docId = Doc.docId AND side = 0) AS lineAmt,
  (SELECT coalesce(sum(taxAmt), 0) FROM DocLine WHERE docId = Doc.docId AND side = 0) AS lineTaxAmt,
  (SELECT coalesce(sum(count * ratio), 0) FROM DocLine WHERE docId = Doc.docId AND side = 0) AS lineCount,
  (SELECT coalesce(sum(amt), 0) FROM DocLine WHERE docId = Doc.docId AND side = 1) AS issuedAmt,
  (SELECT coalesce(sum(taxAmt), 0) FROM DocLine WHERE docId = Doc.docId AND side = 1) AS issuedTaxAmt,
  (SELECT coalesce(sum(count * ratio), 0) FROM DocLine WHERE docId = Doc.docId AND side = 1) AS issuedCount,
  (SELECT coalesce(sum(abs(costAmt)), 0) FROM StockMove WHERE docId = Doc.docId AND count > 0) AS inCostAmt,
  (SELECT coalesce(sum(abs(costAmt)), 0) FROM StockMove WHERE docId = Doc.docId AND count < 0) AS outCostAmt
FROM Doc;
UPDATE Doc SET (lineAmt, lineTaxAmt, lineCount, issuedAmt, issuedTaxAmt, issuedCount, inCostAmt, outCostAmt) = (
  SELECT lineAmt, lineTaxAmt, lineCount, issuedAmt, issuedTaxAmt, issuedCount, inCostAmt, outCostAmt
  FROM DocSum WHERE DocSum.docId = Doc.docId);

CREATE TRIGGER DocLineAdded AFTER INSERT ON DocLine BEGIN
  UPDATE Doc SET lineAmt = lineAmt + NEW.amt, lineTaxAmt = lineTaxAmt + NEW.taxAmt,
    lineCount = lineCount + NEW.count * NEW.ratio WHERE docId = NEW.docId AND NEW.side = 0;
  UPDATE Doc SET issuedAmt = issuedAmt + NEW.amt, issuedTaxAmt = issuedTaxAmt + NEW.taxAmt,
    issuedCount = issuedCount + NEW.count * NEW.ratio WHERE docId = NEW.docId AND NEW.side = 1;
END;
CREATE TRIGGER DocLineRemoved AFTER DELETE ON DocLine BEGIN
  UPDATE Doc SET lineAmt = lineAmt - OLD.amt, lineTaxAmt = lineTaxAmt - OLD.taxAmt,
    lineCount = lineCount - OLD.count * OLD.ratio WHERE docId = OLD.docId AND OLD.side = 0;
  UPDATE Doc SET issuedAmt = issuedAmt - OLD.amt, issuedTaxAmt = issuedTaxAmt - OLD.taxAmt,
    issuedCount = issuedCount - OLD.count * OLD.ratio WHERE docId = OLD.docId AND OLD.side = 1;
END;

CREATE TRIGGER StockMoveCosts AFTER INSERT ON StockMove WHEN NEW.costAmt != 0 BEGIN
  UPDATE Doc SET inCostAmt = inCostAmt + iif(NEW.count > 0, abs(NEW.costAmt), 0),
    outCostAmt = outCostAmt + iif(NEW.count < 0, abs(NEW.costAmt), 0) WHERE docId = NEW.docId;
END;
CREATE TRIGGER StockMoveCostsAnew AFTER UPDATE OF costAmt ON StockMove WHEN NEW.costAmt != OLD.costAmt BEGIN
  UPDATE Doc SET inCostAmt = inCostAmt + iif(NEW.count > 0, abs(NEW.costAmt) - abs(OLD.costAmt), 0),
    outCostAmt = outCostAmt + iif(NEW.count < 0, abs(NEW.costAmt) - abs(OLD.costAmt), 0) WHERE docId = NEW.docId;
END;
CREATE TRIGGER StockMoveCostsNothing AFTER DELETE ON StockMove WHEN OLD.costAmt != 0 BEGIN
  UPDATE Doc SET inCostAmt = inCostAmt - iif(OLD.count > 0, abs(OLD.costAmt), 0),
    outCostAmt = outCostAmt - iif(OLD.count < 0, abs(OLD.costAmt), 0) WHERE docId = OLD.docId;
END;

-- How many documents there are of a kind, by what their lists are usually narrowed by. The columns are called as those of
-- Doc, so that a list's own condition counts here.
CREATE TABLE DocCount (
  companyId TEXT NOT NULL REFERENCES Company,
  type INTEGER NOT NULL,
  isWriteBack INTEGER NOT NULL,
  isDraft INTEGER NOT NULL,
  isStocked INTEGER NOT NULL,
  branchId TEXT NOT NULL,
  busiUserId TEXT NOT NULL,
  count INTEGER NOT NULL,
  PRIMARY KEY (companyId, type, isWriteBack, isDraft, isStocked, branchId, busiUserId)
) WITHOUT ROWID, STRICT;
INSERT INTO DocCount SELECT companyId, type, isWriteBack, isDraft, isStocked, branchId, busiUserId, count(*)
  FROM Doc GROUP BY 1, 2, 3, 4, 5, 6, 7;

CREATE TRIGGER DocAdded AFTER INSERT ON Doc BEGIN
  INSERT INTO DocCount
  VALUES (NEW.companyId, NEW.type, NEW.isWriteBack, NEW.isDraft, NEW.isStocked, NEW.branchId, NEW.busiUserId, 1)
  ON CONFLICT DO UPDATE SET count = count + 1;
END;
CREATE TRIGGER DocRemoved AFTER DELETE ON Doc BEGIN
  UPDATE DocCount SET count = count - 1
  WHERE (companyId, type, isWriteBack, isDraft, isStocked, branchId, busiUserId) =
    (OLD.companyId, OLD.type, OLD.isWriteBack, OLD.isDraft, OLD.isStocked, OLD.branchId, OLD.busiUserId);
END;
CREATE TRIGGER DocChanged AFTER UPDATE OF isWriteBack, isDraft, isStocked, branchId, busiUserId ON Doc BEGIN
  UPDATE DocCount SET count = count - 1
  WHERE (companyId, type, isWriteBack, isDraft, isStocked, branchId, busiUserId) =
    (OLD.companyId, OLD.type, OLD.isWriteBack, OLD.isDraft, OLD.isStocked, OLD.branchId, OLD.busiUserId);
  INSERT INTO DocCount
  VALUES (NEW.companyId, NEW.type, NEW.isWriteBack, NEW.isDraft, NEW.isStocked, NEW.branchId, NEW.busiUserId, 1)
  ON CONFLICT DO UPDATE SET count = count + 1;
END;
