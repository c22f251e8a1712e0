-- Customers and suppliers, with the class trees, which goods and daily income and expense have, too.

CREATE TABLE ClassNode (
  classId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  tree TEXT NOT NULL,                  -- Product, Custom, Supplier, Income, Expense; each has one root
  parentId TEXT REFERENCES ClassNode,  -- null: the root
  className TEXT NOT NULL,
  sort INTEGER NOT NULL DEFAULT 0,
  points INTEGER                       -- what a yuan of its goods earns; null: nothing
) WITHOUT ROWID;
CREATE INDEX ClassNodeOfTree ON ClassNode (companyId, tree, parentId);

CREATE TABLE CustomGrade (
  gradeId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  gradeName TEXT NOT NULL,
  precent INTEGER NOT NULL,    -- of the retail price, in 1/10000 like amounts
  pfPrecent INTEGER NOT NULL,  -- of the wholesale price
  status INTEGER NOT NULL DEFAULT 0
) WITHOUT ROWID;
CREATE INDEX CustomGradeOfCompany ON CustomGrade (companyId);

-- What a customer owes is his opening balance and the sum of his PartnerMove rows; it is never kept as a figure.
CREATE TABLE Custom (
  customId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  branchId TEXT NOT NULL REFERENCES Branch,
  customCode TEXT NOT NULL,
  customName TEXT NOT NULL,
  classId TEXT NOT NULL REFERENCES ClassNode,
  phone TEXT NOT NULL DEFAULT '',
  address TEXT NOT NULL DEFAULT '',
  loti TEXT,                                              -- where he is: longitude and latitude
  lati TEXT,
  remark TEXT NOT NULL DEFAULT '',
  isDefault INTEGER NOT NULL DEFAULT 0,                   -- one a store: new sales begin with him
  initAmt INTEGER NOT NULL DEFAULT 0,                     -- what he owed when he was written down
  prepaidAmt INTEGER NOT NULL DEFAULT 0,                  -- what he had paid ahead by then
  belongUserId TEXT REFERENCES User,                      -- whose customer he is
  shareFlag INTEGER NOT NULL DEFAULT 0,                   -- 1: all stores may trade with him
  branchShareFlag INTEGER NOT NULL DEFAULT 0,             -- 1: all people of his store may
  gradeId TEXT REFERENCES CustomGrade,
  labelId TEXT REFERENCES Dictionary ON DELETE SET NULL,  -- a word out of Dictionary
  accPeriodType INTEGER,                                  -- credit terms: 0 up to maxArrears, 1 by the month, null none
  maxArrears INTEGER,
  repaymentDate TEXT,                                     -- only its day counts
  status INTEGER NOT NULL DEFAULT 0,
  isDel INTEGER NOT NULL DEFAULT 0,
  createTime TEXT NOT NULL,
  isWalkIn INTEGER NOT NULL DEFAULT 0,                    -- 1: many people, none of whom is known by name
  UNIQUE (companyId, customCode)
) WITHOUT ROWID;
CREATE INDEX CustomOfCompany ON Custom (companyId, isDel, status, createTime DESC, customCode DESC);
-- Each store has its own default customer and its own walk-in customers, whom every list of customers looks for.
CREATE INDEX DefaultCustom ON Custom (companyId) WHERE isDefault = 1;
CREATE INDEX WalkInCustom ON Custom (companyId) WHERE isWalkIn = 1;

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

CREATE TABLE CustomAddress (
  addressId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  customId TEXT NOT NULL REFERENCES Custom,
  recName TEXT NOT NULL,
  recPhone TEXT NOT NULL,
  recAddress TEXT NOT NULL,
  remark TEXT NOT NULL DEFAULT '',
  isDefault INTEGER NOT NULL DEFAULT 0,
  createTime TEXT NOT NULL
) WITHOUT ROWID;
CREATE INDEX AddressOfCustom ON CustomAddress (customId);

CREATE TABLE Supplier (
  supplierId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  branchId TEXT NOT NULL REFERENCES Branch,
  supplierCode TEXT NOT NULL,
  supplierName TEXT NOT NULL,
  classId TEXT NOT NULL REFERENCES ClassNode,
  phone TEXT NOT NULL DEFAULT '',
  address TEXT NOT NULL DEFAULT '',
  remark TEXT NOT NULL DEFAULT '',
  initAmt INTEGER NOT NULL DEFAULT 0,     -- what we owed him when he was written down
  prepaidAmt INTEGER NOT NULL DEFAULT 0,  -- what he had got ahead by then
  status INTEGER NOT NULL DEFAULT 0,
  isDel INTEGER NOT NULL DEFAULT 0,
  createTime TEXT NOT NULL,
  UNIQUE (companyId, supplierCode)
) WITHOUT ROWID;
CREATE INDEX SupplierOfCompany ON Supplier (companyId, isDel, status, createTime DESC, supplierCode DESC);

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

CREATE VIEW OpeningDebt AS
  SELECT companyId, 901 AS type, customId AS partnerId, initAmt AS arrearsAmt, 0 AS paidAmt FROM Custom WHERE initAmt != 0
  UNION ALL SELECT companyId, 902, customId, 0, prepaidAmt FROM Custom WHERE prepaidAmt != 0
  UNION ALL SELECT companyId, 903, supplierId, initAmt, 0 FROM Supplier WHERE initAmt != 0
  UNION ALL SELECT companyId, 904, supplierId, 0, prepaidAmt FROM Supplier WHERE prepaidAmt != 0;

-- What the field staff do at customers: one row a visit, open until it is signed out.
CREATE TABLE CustomVisit (
  visitId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  customId TEXT NOT NULL REFERENCES Custom,
  userId TEXT NOT NULL REFERENCES User,
  signInTime TEXT NOT NULL,
  signInAddr TEXT,
  signOutTime TEXT,
  signOutAddr TEXT,
  imageUrl TEXT,  -- the keys of its pictures, joined by ";"
  remark TEXT
) WITHOUT ROWID;
CREATE INDEX CustomVisitByTime ON CustomVisit (companyId, signInTime DESC);
CREATE INDEX CustomVisitOfCustom ON CustomVisit (customId, signInTime);

-- A customer's points are the sum of these rows. They keep what was earned when the document was saved: the class may
-- earn more or less since.
CREATE TABLE PointMove (
  moveId INTEGER PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  customId TEXT NOT NULL REFERENCES Custom ON DELETE CASCADE,
  docId TEXT REFERENCES Doc ON DELETE CASCADE,
  exchangeId TEXT,         -- made by the phone, so that an exchange sent twice counts once
  type INTEGER NOT NULL,   -- 201 sale, 202 return, 109 exchanged for something, 901 what he began with
  busiDate TEXT NOT NULL,  -- '' for what he began with: it comes first
  points INTEGER NOT NULL,
  remark TEXT NOT NULL DEFAULT '',
  isWriteBack INTEGER NOT NULL DEFAULT 0
) STRICT;
CREATE INDEX PointMoveOfCustom ON PointMove (customId, isWriteBack, busiDate, moveId, points);
CREATE INDEX PointMoveOfDoc ON PointMove (docId);
CREATE UNIQUE INDEX PointMoveOfExchange ON PointMove (companyId, exchangeId) WHERE exchangeId IS NOT NULL;
