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
  gradeId TEXT,
  labelId TEXT,
  accPeriodType INTEGER,
  maxArrears INTEGER,
  repaymentDate INTEGER,
  status INTEGER NOT NULL DEFAULT 0,
  isDel INTEGER NOT NULL DEFAULT 0,
  createTime TEXT NOT NULL,
  UNIQUE (companyId, customCode)
) WITHOUT ROWID;
CREATE INDEX CustomOfCompany ON Custom (companyId, isDel, status, createTime DESC);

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
CREATE INDEX SupplierOfCompany ON Supplier (companyId, isDel, status, createTime DESC);
