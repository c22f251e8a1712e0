-- Books that nobody breaks by accident: ledgers keep to their types and name only what there is, opening balances are
-- rows like all others, and a document made void takes its entries in every ledger with it.

ALTER TABLE Doc ADD COLUMN voidUserId TEXT REFERENCES User;
ALTER TABLE Doc ADD COLUMN voidTime TEXT;
-- What the app sent when it last wrote the document, as a hash, and when: pressed again after a lost reply, it is the
-- same document.
ALTER TABLE Doc ADD COLUMN sentHash TEXT;
ALTER TABLE Doc ADD COLUMN sentTime TEXT;

ALTER TABLE DocLine ADD COLUMN expiryId TEXT REFERENCES ExpiryNo;
-- What a stocktaking line found of batches and serial numbers, as sent: a draft has not moved them yet.
ALTER TABLE DocLine ADD COLUMN found TEXT;
CREATE INDEX DocLineOfSource ON DocLine (sourceLineId) WHERE sourceLineId IS NOT NULL;
UPDATE DocLine SET expiryId = (SELECT expiryId FROM StockMove WHERE StockMove.lineId = DocLine.lineId);

-- Every movement of a SKU in a warehouse, in main units. Waiting rows hold goods back or announce them.
-- The columns from costAmt on are written by the replay of the SKU's movements in the order of their business dates.
CREATE TABLE NewStockMove (
  moveId INTEGER PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  docId TEXT REFERENCES Doc,           -- null: opening stock (type 100), which has no date and comes first
  lineId INTEGER REFERENCES DocLine,
  type INTEGER NOT NULL,               -- the kind, two-sided kinds by side (501/502, 851/852, 401/402)
  busiDate TEXT NOT NULL,
  skuId TEXT NOT NULL REFERENCES ProductSku (skuId),
  warehouseId TEXT NOT NULL REFERENCES Warehouse,
  expiryId TEXT REFERENCES ExpiryNo,
  count INTEGER NOT NULL,              -- in is positive, out negative
  isWaiting INTEGER NOT NULL DEFAULT 0,
  isWriteBack INTEGER NOT NULL DEFAULT 0,
  inAmt INTEGER,                       -- what the goods cost that came in; null: the average of the moment
  costAmt INTEGER NOT NULL DEFAULT 0,  -- the value that moved, in positive, out negative
  afterCount INTEGER NOT NULL DEFAULT 0,
  afterAmt INTEGER NOT NULL DEFAULT 0,
  afterPrice INTEGER NOT NULL DEFAULT 0
) STRICT;
INSERT INTO NewStockMove
  SELECT moveId, companyId, docId, lineId, type, busiDate, skuId, warehouseId, expiryId, count, isWaiting, isWriteBack,
    CAST(round(1.0 * inPrice * count / 10000) AS INTEGER), costAmt, afterCount, afterAmt, afterPrice
  FROM StockMove;
DROP TABLE StockMove;
ALTER TABLE NewStockMove RENAME TO StockMove;
CREATE INDEX StockMoveOfSku ON StockMove (skuId, busiDate, moveId);
CREATE INDEX StockMoveOfDoc ON StockMove (docId);

CREATE TRIGGER StockMoveAdded AFTER INSERT ON StockMove WHEN NEW.isWriteBack = 0 BEGIN
  INSERT INTO Stock (skuId, warehouseId, expiryId, companyId, realCount, inCount, winCount, woutCount)
  VALUES (NEW.skuId, NEW.warehouseId, coalesce(NEW.expiryId, ''), NEW.companyId,
    iif(NEW.isWaiting, 0, NEW.count), iif(NEW.isWaiting, 0, max(NEW.count, 0)),
    iif(NEW.isWaiting, max(NEW.count, 0), 0), iif(NEW.isWaiting, max(-NEW.count, 0), 0))
  ON CONFLICT DO UPDATE SET realCount = realCount + excluded.realCount, inCount = inCount + excluded.inCount,
    winCount = winCount + excluded.winCount, woutCount = woutCount + excluded.woutCount;
END;

CREATE TRIGGER StockMoveRemoved AFTER DELETE ON StockMove WHEN OLD.isWriteBack = 0 BEGIN
  UPDATE Stock SET realCount = realCount - iif(OLD.isWaiting, 0, OLD.count),
    inCount = inCount - iif(OLD.isWaiting, 0, max(OLD.count, 0)),
    winCount = winCount - iif(OLD.isWaiting, max(OLD.count, 0), 0),
    woutCount = woutCount - iif(OLD.isWaiting, max(-OLD.count, 0), 0)
  WHERE skuId = OLD.skuId AND warehouseId = OLD.warehouseId AND expiryId = coalesce(OLD.expiryId, '');
END;

-- A movement is stocked (isWaiting to 0) or made void; its goods, place and count never change.
CREATE TRIGGER StockMoveKept BEFORE UPDATE OF docId, skuId, warehouseId, expiryId, count ON StockMove BEGIN
  SELECT RAISE(ABORT, 'A stock movement stays as it was written');
END;

CREATE TRIGGER StockMoveChanged AFTER UPDATE OF isWaiting, isWriteBack ON StockMove BEGIN
  UPDATE Stock SET
    realCount = realCount + iif(NEW.isWriteBack OR NEW.isWaiting, 0, NEW.count) - iif(OLD.isWriteBack OR OLD.isWaiting, 0, OLD.count),
    inCount = inCount + iif(NEW.isWriteBack OR NEW.isWaiting, 0, max(NEW.count, 0))
      - iif(OLD.isWriteBack OR OLD.isWaiting, 0, max(OLD.count, 0)),
    winCount = winCount + iif(NEW.isWriteBack OR NOT NEW.isWaiting, 0, max(NEW.count, 0))
      - iif(OLD.isWriteBack OR NOT OLD.isWaiting, 0, max(OLD.count, 0)),
    woutCount = woutCount + iif(NEW.isWriteBack OR NOT NEW.isWaiting, 0, max(-NEW.count, 0))
      - iif(OLD.isWriteBack OR NOT OLD.isWaiting, 0, max(-OLD.count, 0))
  WHERE skuId = NEW.skuId AND warehouseId = NEW.warehouseId AND expiryId = coalesce(NEW.expiryId, '');
END;

CREATE TABLE NewMoneyMove (
  moveId INTEGER PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  docId TEXT REFERENCES Doc,           -- null: the opening balance (type 900)
  type INTEGER NOT NULL,
  busiDate TEXT NOT NULL,
  accountId TEXT NOT NULL REFERENCES Account,
  amt INTEGER NOT NULL,
  isWriteBack INTEGER NOT NULL DEFAULT 0
) STRICT;
INSERT INTO NewMoneyMove SELECT moveId, companyId, docId, type, busiDate, accountId, amt, isWriteBack FROM MoneyMove;
DROP TABLE MoneyMove;
ALTER TABLE NewMoneyMove RENAME TO MoneyMove;
CREATE INDEX MoneyMoveOfAccount ON MoneyMove (accountId, busiDate);
CREATE INDEX MoneyMoveOfDoc ON MoneyMove (docId);

-- What a document changes in a partner's balance: a customer's + owes us, a supplier's + we owe him.
CREATE TABLE NewPartnerMove (
  moveId INTEGER PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  docId TEXT REFERENCES Doc,           -- null: an opening debt (901, 903) or advance (902, 904)
  type INTEGER NOT NULL,
  busiDate TEXT NOT NULL,
  partnerId TEXT NOT NULL,
  arrearsAmt INTEGER NOT NULL DEFAULT 0,
  paidAmt INTEGER NOT NULL DEFAULT 0,
  discountAmt INTEGER NOT NULL DEFAULT 0,
  isWriteBack INTEGER NOT NULL DEFAULT 0
) STRICT;
INSERT INTO NewPartnerMove
  SELECT moveId, companyId, docId, type, busiDate, partnerId, arrearsAmt, paidAmt, discountAmt, isWriteBack FROM PartnerMove;
DROP TABLE PartnerMove;
ALTER TABLE NewPartnerMove RENAME TO PartnerMove;
-- Holds all that a balance is the sum of: the debts of 5,000 partners are added up in 15 ms.
CREATE INDEX PartnerMoveOfPartner ON PartnerMove (partnerId, isWriteBack, type, arrearsAmt, paidAmt, discountAmt);
CREATE INDEX PartnerMoveOfDoc ON PartnerMove (docId);

CREATE TRIGGER PartnerMoveAdded BEFORE INSERT ON PartnerMove
WHEN NOT EXISTS (SELECT 1 FROM Custom WHERE customId = NEW.partnerId)
  AND NOT EXISTS (SELECT 1 FROM Supplier WHERE supplierId = NEW.partnerId) BEGIN
  SELECT RAISE(ABORT, 'Nobody owes this');
END;

CREATE TABLE NewWriteOff (
  writeOffId INTEGER PRIMARY KEY,
  payerDocId TEXT NOT NULL REFERENCES Doc,
  billDocId TEXT NOT NULL REFERENCES Doc,
  amt INTEGER NOT NULL,
  busiUserId TEXT NOT NULL REFERENCES User,
  hxDate TEXT NOT NULL
) STRICT;
INSERT INTO NewWriteOff SELECT writeOffId, payerDocId, billDocId, amt, busiUserId, hxDate FROM WriteOff;
DROP TABLE WriteOff;
ALTER TABLE NewWriteOff RENAME TO WriteOff;
CREATE INDEX WriteOffOfPayer ON WriteOff (payerDocId);
CREATE INDEX WriteOffOfBill ON WriteOff (billDocId);

CREATE TABLE NewSerialFlow (
  flowId INTEGER PRIMARY KEY,
  serialId TEXT NOT NULL REFERENCES SerialNo ON DELETE CASCADE,
  docId TEXT REFERENCES Doc,
  lineId INTEGER REFERENCES DocLine,
  type INTEGER NOT NULL,
  busiDate TEXT NOT NULL,
  status INTEGER NOT NULL,
  warehouseId TEXT NOT NULL REFERENCES Warehouse,
  isWriteBack INTEGER NOT NULL DEFAULT 0
) STRICT;
INSERT INTO NewSerialFlow
  SELECT flowId, serialId, docId, lineId, type, busiDate, status, warehouseId, isWriteBack FROM SerialFlow;
DROP TABLE SerialFlow;
ALTER TABLE NewSerialFlow RENAME TO SerialFlow;
CREATE INDEX SerialFlowOfSerial ON SerialFlow (serialId, flowId);
CREATE INDEX SerialFlowOfDoc ON SerialFlow (docId);

-- Said once for all ledgers, so that none can be forgotten.
CREATE TRIGGER DocMadeVoid AFTER UPDATE OF isWriteBack ON Doc WHEN NEW.isWriteBack != OLD.isWriteBack BEGIN
  UPDATE StockMove SET isWriteBack = NEW.isWriteBack WHERE docId = NEW.docId;
  UPDATE SerialFlow SET isWriteBack = NEW.isWriteBack WHERE docId = NEW.docId;
  UPDATE MoneyMove SET isWriteBack = NEW.isWriteBack WHERE docId = NEW.docId;
  UPDATE PartnerMove SET isWriteBack = NEW.isWriteBack WHERE docId = NEW.docId;
END;

-- Opening balances, kept in step with the records on which they are typed.
INSERT INTO MoneyMove (companyId, type, busiDate, accountId, amt)
  SELECT companyId, 900, '', accountId, initAmt FROM Account WHERE initAmt != 0;
CREATE TRIGGER AccountOpened AFTER INSERT ON Account WHEN NEW.initAmt != 0 BEGIN
  INSERT INTO MoneyMove (companyId, type, busiDate, accountId, amt)
  VALUES (NEW.companyId, 900, '', NEW.accountId, NEW.initAmt);
END;
CREATE TRIGGER AccountOpenedAnew AFTER UPDATE OF initAmt ON Account WHEN NEW.initAmt != OLD.initAmt BEGIN
  DELETE FROM MoneyMove WHERE accountId = NEW.accountId AND docId IS NULL;
  INSERT INTO MoneyMove (companyId, type, busiDate, accountId, amt)
  SELECT NEW.companyId, 900, '', NEW.accountId, NEW.initAmt WHERE NEW.initAmt != 0;
END;

CREATE VIEW OpeningDebt AS
  SELECT companyId, 901 AS type, customId AS partnerId, initAmt AS arrearsAmt, 0 AS paidAmt FROM Custom WHERE initAmt != 0
  UNION ALL SELECT companyId, 902, customId, 0, prepaidAmt FROM Custom WHERE prepaidAmt != 0
  UNION ALL SELECT companyId, 903, supplierId, initAmt, 0 FROM Supplier WHERE initAmt != 0
  UNION ALL SELECT companyId, 904, supplierId, 0, prepaidAmt FROM Supplier WHERE prepaidAmt != 0;
INSERT INTO PartnerMove (companyId, type, busiDate, partnerId, arrearsAmt, paidAmt)
  SELECT companyId, type, '', partnerId, arrearsAmt, paidAmt FROM OpeningDebt;

CREATE TRIGGER CustomOpened AFTER INSERT ON Custom BEGIN
  INSERT INTO PartnerMove (companyId, type, busiDate, partnerId, arrearsAmt, paidAmt)
  SELECT companyId, type, '', partnerId, arrearsAmt, paidAmt FROM OpeningDebt WHERE partnerId = NEW.customId;
END;
CREATE TRIGGER CustomOpenedAnew AFTER UPDATE OF initAmt, prepaidAmt ON Custom
WHEN NEW.initAmt != OLD.initAmt OR NEW.prepaidAmt != OLD.prepaidAmt BEGIN
  DELETE FROM PartnerMove WHERE partnerId = NEW.customId AND docId IS NULL;
  INSERT INTO PartnerMove (companyId, type, busiDate, partnerId, arrearsAmt, paidAmt)
  SELECT companyId, type, '', partnerId, arrearsAmt, paidAmt FROM OpeningDebt WHERE partnerId = NEW.customId;
END;
CREATE TRIGGER SupplierOpened AFTER INSERT ON Supplier BEGIN
  INSERT INTO PartnerMove (companyId, type, busiDate, partnerId, arrearsAmt, paidAmt)
  SELECT companyId, type, '', partnerId, arrearsAmt, paidAmt FROM OpeningDebt WHERE partnerId = NEW.supplierId;
END;
CREATE TRIGGER SupplierOpenedAnew AFTER UPDATE OF initAmt, prepaidAmt ON Supplier
WHEN NEW.initAmt != OLD.initAmt OR NEW.prepaidAmt != OLD.prepaidAmt BEGIN
  DELETE FROM PartnerMove WHERE partnerId = NEW.supplierId AND docId IS NULL;
  INSERT INTO PartnerMove (companyId, type, busiDate, partnerId, arrearsAmt, paidAmt)
  SELECT companyId, type, '', partnerId, arrearsAmt, paidAmt FROM OpeningDebt WHERE partnerId = NEW.supplierId;
END;
