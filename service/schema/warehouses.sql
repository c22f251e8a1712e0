-- Where goods lie.

CREATE TABLE Warehouse (
  warehouseId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  branchId TEXT NOT NULL REFERENCES Branch,
  warehouseCode TEXT NOT NULL,
  warehouseName TEXT NOT NULL,
  address TEXT NOT NULL DEFAULT '',
  remark TEXT NOT NULL DEFAULT '',
  isDefault INTEGER NOT NULL DEFAULT 0,  -- one a store: new documents begin with it
  isLock INTEGER NOT NULL DEFAULT 0,     -- 1 while its goods are being counted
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

-- What other stock-ins and stock-outs are for. A removed one stays for the documents that name it.
CREATE TABLE StorageType (
  sort INTEGER PRIMARY KEY,
  typeId TEXT NOT NULL UNIQUE,
  companyId TEXT NOT NULL REFERENCES Company,
  typeName TEXT NOT NULL,
  storageType INTEGER NOT NULL,  -- 1: for other stock-ins, 2: for other stock-outs
  isDel INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX StorageTypeOfCompany ON StorageType (companyId, storageType);
