-- Where goods lie and where money lies: warehouses with their areas and locations, money accounts.

CREATE TABLE Warehouse (
  warehouseId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  branchId TEXT NOT NULL REFERENCES Branch,
  warehouseCode TEXT NOT NULL,
  warehouseName TEXT NOT NULL,
  address TEXT NOT NULL DEFAULT '',
  remark TEXT NOT NULL DEFAULT '',
  isDefault INTEGER NOT NULL DEFAULT 0,    -- one a store: new documents begin with it
  isLock INTEGER NOT NULL DEFAULT 0,       -- 1 while its goods are being counted
  status INTEGER NOT NULL DEFAULT 0,
  isDel INTEGER NOT NULL DEFAULT 0
) WITHOUT ROWID;
CREATE UNIQUE INDEX WarehouseByCode ON Warehouse (companyId, warehouseCode) WHERE isDel = 0;

-- Removed areas and locations stay: old documents name them.
CREATE TABLE WarehouseArea (
  areaId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  warehouseId TEXT NOT NULL REFERENCES Warehouse,
  areaCode TEXT NOT NULL,
  isDel INTEGER NOT NULL DEFAULT 0
) WITHOUT ROWID;
CREATE UNIQUE INDEX WarehouseAreaByCode ON WarehouseArea (warehouseId, areaCode) WHERE isDel = 0;

CREATE TABLE WarehouseLocation (
  locationId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  areaId TEXT NOT NULL REFERENCES WarehouseArea,
  locationCode TEXT NOT NULL,
  isDel INTEGER NOT NULL DEFAULT 0
) WITHOUT ROWID;
CREATE UNIQUE INDEX WarehouseLocationByCode ON WarehouseLocation (areaId, locationCode) WHERE isDel = 0;

-- A SKU may lie in many places; the one assigned first is where a new line looks for it.
CREATE TABLE ProductSkuLocation (
  sort INTEGER PRIMARY KEY,
  skuId TEXT NOT NULL,
  locationId TEXT NOT NULL REFERENCES WarehouseLocation,
  UNIQUE (skuId, locationId)
);
CREATE INDEX ProductSkuLocationOfLocation ON ProductSkuLocation (locationId);

-- What an account holds now is its opening balance and the sum of its MoneyMove rows.
CREATE TABLE Account (
  accountId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  branchId TEXT NOT NULL REFERENCES Branch,
  accountCode TEXT NOT NULL,
  accountName TEXT NOT NULL,
  bankName TEXT NOT NULL DEFAULT '',
  initAmt INTEGER NOT NULL DEFAULT 0,
  isDefault INTEGER NOT NULL DEFAULT 0,    -- one a store: new documents begin with it
  status INTEGER NOT NULL DEFAULT 0,
  isDel INTEGER NOT NULL DEFAULT 0
) WITHOUT ROWID;
CREATE UNIQUE INDEX AccountByCode ON Account (companyId, accountCode) WHERE isDel = 0;
