-- Batches, serial numbers and the cost of goods.

CREATE TABLE ExpiryNo (
  expiryId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  skuId TEXT NOT NULL,
  expiryNo TEXT NOT NULL,
  productDate TEXT,
  overdueDate TEXT,
  validDayNum INTEGER,
  UNIQUE (skuId, expiryNo)
) WITHOUT ROWID;

-- status: 0 waiting to come in, 1 in stock, 2 waiting to go out, 3 out. It follows from the newest valid SerialFlow row.
CREATE TABLE SerialNo (
  serialId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  skuId TEXT NOT NULL,
  serialNo TEXT NOT NULL,
  status INTEGER NOT NULL,
  warehouseId TEXT NOT NULL,
  UNIQUE (skuId, serialNo)
) WITHOUT ROWID;
CREATE INDEX SerialNoByStatus ON SerialNo (companyId, status, skuId, warehouseId);

CREATE TABLE SerialFlow (
  flowId INTEGER PRIMARY KEY,
  serialId TEXT NOT NULL REFERENCES SerialNo ON DELETE CASCADE,
  docId TEXT REFERENCES Doc,
  lineId INTEGER REFERENCES DocLine ON DELETE CASCADE,
  type INTEGER NOT NULL,
  busiDate TEXT NOT NULL,
  status INTEGER NOT NULL,
  warehouseId TEXT NOT NULL,
  isWriteBack INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX SerialFlowOfSerial ON SerialFlow (serialId, flowId);
CREATE INDEX SerialFlowOfDoc ON SerialFlow (docId);

-- What one main unit of a SKU costs now: the average after its last movement.
CREATE TABLE SkuCost (
  skuId TEXT PRIMARY KEY,
  costPrice INTEGER NOT NULL
) WITHOUT ROWID;
