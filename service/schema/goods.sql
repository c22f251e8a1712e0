-- Goods: a product has units with prices, or several SKUs with prices of their own and one unit.
-- The rows of a product are read in the order in which they were entered; `sort` keeps it.

CREATE TABLE Unit (
  sort INTEGER PRIMARY KEY,
  unitId TEXT NOT NULL UNIQUE,
  companyId TEXT NOT NULL REFERENCES Company,
  unitName TEXT NOT NULL,
  isDecimal INTEGER NOT NULL DEFAULT 0,  -- 1: weighed goods, counted in fractions
  status INTEGER NOT NULL DEFAULT 0,
  isDel INTEGER NOT NULL DEFAULT 0
);
CREATE UNIQUE INDEX UnitByName ON Unit (companyId, unitName) WHERE isDel = 0;

-- Presets for the specifications of new goods; the goods hold copies.
CREATE TABLE SysSpec (
  sort INTEGER PRIMARY KEY,
  specTemplateId TEXT NOT NULL UNIQUE,
  companyId TEXT NOT NULL REFERENCES Company,
  paramName TEXT NOT NULL,
  paramValue TEXT NOT NULL  -- its values, joined by ","
);
CREATE INDEX SysSpecOfCompany ON SysSpec (companyId);

CREATE TABLE Product (
  sort INTEGER PRIMARY KEY,
  productId TEXT NOT NULL UNIQUE,
  companyId TEXT NOT NULL REFERENCES Company,
  productCode TEXT NOT NULL,
  productName TEXT NOT NULL,
  classId TEXT NOT NULL REFERENCES ClassNode,
  remark TEXT NOT NULL DEFAULT '',
  skuOpen INTEGER NOT NULL,             -- 1: several SKUs
  warningSwitch INTEGER NOT NULL,       -- 1: warns of stock beyond its limits
  isSerial INTEGER NOT NULL,            -- 1: each piece has a number
  isExpiry INTEGER NOT NULL,            -- 1: comes in batches
  validDayNum INTEGER NOT NULL,         -- how long a batch keeps
  isOpenSkuCode INTEGER NOT NULL,       -- 1: its SKUs have codes of their own
  searchText TEXT NOT NULL DEFAULT '',  -- its name and all its specifications: one place to look for a keyword
  status INTEGER NOT NULL DEFAULT 1,    -- 1: no SKU is on sale; kept by the triggers below
  isDel INTEGER NOT NULL DEFAULT 0,
  searchCodes TEXT NOT NULL DEFAULT ''  -- its code, also as labels have it, barcodes and SKU codes
);
CREATE UNIQUE INDEX ProductByCode ON Product (companyId, productCode) WHERE isDel = 0;
-- Labels have it without the letters S, P and M; a scan looks for them.
CREATE INDEX ProductByLabel ON Product (companyId, replace(replace(replace(productCode, 'S', ''), 'P', ''), 'M', ''))
  WHERE isDel = 0;
CREATE INDEX ProductOfCompany ON Product (companyId, isDel);
CREATE INDEX ProductByStatus ON Product (companyId, isDel, status);
CREATE INDEX ProductOfClass ON Product (classId);
-- The list of the stock reads its goods in order and counts them without reading them.
CREATE INDEX ProductInOrder ON Product (companyId, sort, productId, isDel);

CREATE TABLE ProductUnit (
  productId TEXT NOT NULL REFERENCES Product (productId) ON DELETE CASCADE,
  unitId TEXT NOT NULL REFERENCES Unit (unitId),
  companyId TEXT NOT NULL REFERENCES Company,
  isMain INTEGER NOT NULL,      -- 1: the one that stock is counted in
  ratio INTEGER NOT NULL,       -- main units in one of this unit
  barCode TEXT,
  salePrice INTEGER NOT NULL,   -- retail
  pfPrice INTEGER NOT NULL,     -- wholesale
  lowerPrice INTEGER NOT NULL,  -- the lowest that it may be sold for
  buyPrice INTEGER NOT NULL,
  PRIMARY KEY (productId, unitId)
) WITHOUT ROWID;
CREATE INDEX ProductUnitByBarCode ON ProductUnit (companyId, barCode) WHERE barCode IS NOT NULL;
CREATE INDEX ProductUnitOfUnit ON ProductUnit (unitId);

CREATE TABLE ProductSku (
  sort INTEGER PRIMARY KEY,
  skuId TEXT NOT NULL UNIQUE,
  productId TEXT NOT NULL REFERENCES Product (productId) ON DELETE CASCADE,
  companyId TEXT NOT NULL REFERENCES Company,
  specification TEXT,         -- several SKUs: the names of its values in the order of the specifications
  skuCode TEXT,
  upStatus INTEGER NOT NULL,  -- 1: on sale
  lowStock INTEGER NOT NULL,  -- the limits that are warned of
  highStock INTEGER NOT NULL,
  salePrice INTEGER NOT NULL DEFAULT 0,
  pfPrice INTEGER NOT NULL DEFAULT 0,
  lowerPrice INTEGER NOT NULL DEFAULT 0,
  buyPrice INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX ProductSkuByCode ON ProductSku (companyId, skuCode) WHERE skuCode IS NOT NULL;

CREATE TRIGGER ProductSkuAdded AFTER INSERT ON ProductSku WHEN NEW.upStatus = 1 BEGIN
  UPDATE Product SET status = 0 WHERE productId = NEW.productId AND status = 1;
END;
CREATE TRIGGER ProductSkuChanged AFTER UPDATE OF upStatus ON ProductSku WHEN NEW.upStatus != OLD.upStatus BEGIN
  UPDATE Product SET status = NOT EXISTS (SELECT 1 FROM ProductSku WHERE productId = NEW.productId AND upStatus = 1)
  WHERE productId = NEW.productId;
END;
CREATE INDEX ProductSkuOfProduct ON ProductSku (productId, sort, upStatus, skuId);

CREATE TABLE ProductSpec (
  sort INTEGER PRIMARY KEY,
  specId TEXT NOT NULL UNIQUE,
  productId TEXT NOT NULL REFERENCES Product (productId) ON DELETE CASCADE,
  specName TEXT NOT NULL
);
CREATE INDEX ProductSpecOfProduct ON ProductSpec (productId);

CREATE TABLE ProductSpecVal (
  sort INTEGER PRIMARY KEY,
  specValId TEXT NOT NULL UNIQUE,
  specId TEXT NOT NULL REFERENCES ProductSpec (specId) ON DELETE CASCADE,
  specValName TEXT NOT NULL
);
CREATE INDEX ProductSpecValOfSpec ON ProductSpecVal (specId);

CREATE TABLE ProductSkuSpecVal (
  skuId TEXT NOT NULL REFERENCES ProductSku (skuId) ON DELETE CASCADE,
  specId TEXT NOT NULL REFERENCES ProductSpec (specId) ON DELETE CASCADE,
  specValId TEXT NOT NULL REFERENCES ProductSpecVal (specValId),
  PRIMARY KEY (skuId, specId)
) WITHOUT ROWID;
