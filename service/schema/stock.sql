-- The ledger of goods. A figure of stock is always a sum over its rows; those of a void document don't count.

-- Every movement of a SKU in a warehouse, in main units. Waiting rows hold goods back or announce them.
-- The columns from costAmt on are written by the replay of the SKU's movements in the order of their business dates.
CREATE TABLE StockMove (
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
  afterPrice INTEGER NOT NULL DEFAULT 0,
  -- The moment since when the goods are gone, or there: a count after it knew of them. '' with the opening stock, and with
  -- what waits, unless it takes the place of a void document whose goods had moved.
  movedAt TEXT NOT NULL DEFAULT '',
  backAt TEXT                          -- when the goods of a void document moved back; null: they never had moved
) STRICT;
CREATE INDEX StockMoveOfSku ON StockMove (skuId, busiDate, moveId);
CREATE INDEX StockMoveOfDoc ON StockMove (docId);
CREATE INDEX StockMoveByTime ON StockMove (movedAt);
CREATE INDEX StockMoveBack ON StockMove (backAt) WHERE backAt IS NOT NULL;
CREATE INDEX StockMoveOfLine ON StockMove (lineId) WHERE lineId IS NOT NULL;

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
CREATE TRIGGER LineCosts AFTER INSERT ON StockMove WHEN NEW.costAmt != 0 AND NEW.type < 400 BEGIN
  UPDATE DocLine SET costAmt = costAmt + abs(NEW.costAmt) WHERE lineId = NEW.lineId;
END;
CREATE TRIGGER LineCostsAnew AFTER UPDATE OF costAmt ON StockMove WHEN NEW.costAmt != OLD.costAmt AND NEW.type < 400 BEGIN
  UPDATE DocLine SET costAmt = costAmt + abs(NEW.costAmt) - abs(OLD.costAmt) WHERE lineId = NEW.lineId;
END;

-- The sums of the valid movements by SKU, warehouse and batch ('' = without batch). Nothing writes them but the
-- triggers below, so they are right by construction.
CREATE TABLE Stock (
  skuId TEXT NOT NULL,
  warehouseId TEXT NOT NULL,
  expiryId TEXT NOT NULL DEFAULT '',
  companyId TEXT NOT NULL REFERENCES Company,
  realCount INTEGER NOT NULL DEFAULT 0,
  inCount INTEGER NOT NULL DEFAULT 0,    -- all that ever came in; what left is inCount - realCount
  winCount INTEGER NOT NULL DEFAULT 0,   -- announced
  woutCount INTEGER NOT NULL DEFAULT 0,  -- held back
  PRIMARY KEY (skuId, warehouseId, expiryId)
) WITHOUT ROWID;

-- What one main unit of a SKU costs now: the average after its last movement.
CREATE TABLE SkuCost (
  skuId TEXT PRIMARY KEY,
  costPrice INTEGER NOT NULL,    -- the average after its last movement
  -- The same to the last fraction: the price is rounded, and thousands of small things are many roundings.
  worth REAL NOT NULL DEFAULT 0
) WITHOUT ROWID;

CREATE TABLE ExpiryNo (
  expiryId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  skuId TEXT NOT NULL,
  expiryNo TEXT NOT NULL,
  productDate TEXT,
  overdueDate TEXT,  -- the last day that it keeps
  validDayNum INTEGER,
  UNIQUE (skuId, expiryNo)
) WITHOUT ROWID;

-- Where a serial number is follows from its newest valid SerialFlow row.
CREATE TABLE SerialNo (
  serialId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  skuId TEXT NOT NULL,
  serialNo TEXT NOT NULL,
  status INTEGER NOT NULL,  -- 0 waiting to come in, 1 in stock, 2 waiting to go out, 3 out
  warehouseId TEXT NOT NULL,
  UNIQUE (skuId, serialNo)
) WITHOUT ROWID;
CREATE INDEX SerialNoByStatus ON SerialNo (companyId, status, skuId, warehouseId);

CREATE TABLE SerialFlow (
  flowId INTEGER PRIMARY KEY,
  serialId TEXT NOT NULL REFERENCES SerialNo ON DELETE CASCADE,
  docId TEXT REFERENCES Doc,
  lineId INTEGER REFERENCES DocLine,
  type INTEGER NOT NULL,
  busiDate TEXT NOT NULL,
  status INTEGER NOT NULL,  -- what the number has been since
  warehouseId TEXT NOT NULL REFERENCES Warehouse,
  isWriteBack INTEGER NOT NULL DEFAULT 0
) STRICT;
CREATE INDEX SerialFlowOfSerial ON SerialFlow (serialId, flowId);
CREATE INDEX SerialFlowOfDoc ON SerialFlow (docId);
CREATE INDEX SerialFlowOfLine ON SerialFlow (lineId) WHERE lineId IS NOT NULL;
