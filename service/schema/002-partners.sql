-- Customers and suppliers, and the class trees of goods, partners and daily income and expense.

-- tree: Product, Custom, Supplier, Income, Expense; each has one root (parentId is null).
CREATE TABLE ClassNode (
  classId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  tree TEXT NOT NULL,
  parentId TEXT REFERENCES ClassNode,
  className TEXT NOT NULL,
  sort INTEGER NOT NULL DEFAULT 0
) WITHOUT ROWID;
CREATE INDEX ClassNodeOfTree ON ClassNode (companyId, tree, parentId);

-- Percentages of the retail and the wholesale price, in 1/10000 like amounts.
CREATE TABLE CustomGrade (
  gradeId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  gradeName TEXT NOT NULL,
  precent INTEGER NOT NULL,
  pfPrecent INTEGER NOT NULL,
  status INTEGER NOT NULL DEFAULT 0
) WITHOUT ROWID;
CREATE INDEX CustomGradeOfCompany ON CustomGrade (companyId);

-- Words that a company keeps for choosing from; dictCode Custom_Lable: the labels of its customers.
CREATE TABLE Dictionary (
  dictId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  dictCode TEXT NOT NULL,
  itemText TEXT NOT NULL,
  itemValue TEXT NOT NULL
) WITHOUT ROWID;
CREATE INDEX DictionaryOfCompany ON Dictionary (companyId, dictCode);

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
  loti TEXT,
  lati TEXT,
  remark TEXT NOT NULL DEFAULT '',
  isDefault INTEGER NOT NULL DEFAULT 0,
  initAmt INTEGER NOT NULL DEFAULT 0,
  prepaidAmt INTEGER NOT NULL DEFAULT 0,
  belongUserId TEXT REFERENCES User,
  shareFlag INTEGER NOT NULL DEFAULT 0,
  branchShareFlag INTEGER NOT NULL DEFAULT 0,
  gradeId TEXT REFERENCES CustomGrade,
  labelId TEXT REFERENCES Dictionary ON DELETE SET NULL,
  accPeriodType INTEGER,               -- credit terms: 0 up to maxArrears, 1 by the month, null none
  maxArrears INTEGER,
  repaymentDate TEXT,                  -- only its day counts
  status INTEGER NOT NULL DEFAULT 0,
  isDel INTEGER NOT NULL DEFAULT 0,
  createTime TEXT NOT NULL,
  UNIQUE (companyId, customCode)
) WITHOUT ROWID;
CREATE INDEX CustomOfCompany ON Custom (companyId, isDel, status, createTime DESC, customCode DESC);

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
  initAmt INTEGER NOT NULL DEFAULT 0,
  prepaidAmt INTEGER NOT NULL DEFAULT 0,
  status INTEGER NOT NULL DEFAULT 0,
  isDel INTEGER NOT NULL DEFAULT 0,
  createTime TEXT NOT NULL,
  UNIQUE (companyId, supplierCode)
) WITHOUT ROWID;
CREATE INDEX SupplierOfCompany ON Supplier (companyId, isDel, status, createTime DESC, supplierCode DESC);
