-- Companies, their stores, people and rights; sessions; settings; document numbers.
-- Names of columns are the names that the app reads. Amounts and counts are whole numbers of 1/10000.

CREATE TABLE Company (
  companyId TEXT PRIMARY KEY,
  companyName TEXT NOT NULL DEFAULT '',
  companyLogo TEXT,
  companyPhone TEXT NOT NULL DEFAULT '',
  companyAddress TEXT NOT NULL DEFAULT '',
  industry INTEGER NOT NULL DEFAULT 1,
  productType INTEGER NOT NULL DEFAULT 1,
  isDemo INTEGER NOT NULL DEFAULT 0,
  createTime TEXT NOT NULL
) WITHOUT ROWID;

CREATE TABLE Branch (
  branchId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  branchCode TEXT NOT NULL,
  branchName TEXT NOT NULL,
  branchPhone TEXT NOT NULL DEFAULT '',
  branchManager TEXT NOT NULL DEFAULT '',
  branchAddress TEXT NOT NULL DEFAULT '',
  isMain INTEGER NOT NULL DEFAULT 0,
  isDefault INTEGER NOT NULL DEFAULT 0,
  status INTEGER NOT NULL DEFAULT 0,
  isDel INTEGER NOT NULL DEFAULT 0
) WITHOUT ROWID;
CREATE INDEX BranchOfCompany ON Branch (companyId);

-- userType: 1 main account, 2 sub-account, 3 worker without sign-in (loginName is null).
CREATE TABLE User (
  userId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  branchId TEXT NOT NULL REFERENCES Branch,
  userName TEXT NOT NULL,
  loginName TEXT UNIQUE,
  passwordHash TEXT,
  userPhone TEXT NOT NULL DEFAULT '',
  userType INTEGER NOT NULL,
  isAdmin INTEGER NOT NULL DEFAULT 0,
  branchAdmin INTEGER NOT NULL DEFAULT 0,
  pricePerm TEXT NOT NULL DEFAULT '',
  isLock INTEGER NOT NULL DEFAULT 0,
  isDel INTEGER NOT NULL DEFAULT 0,
  registerType INTEGER NOT NULL DEFAULT 0,
  isModifyPwd INTEGER NOT NULL DEFAULT 1,
  remark TEXT NOT NULL DEFAULT '',
  createTime TEXT NOT NULL
) WITHOUT ROWID;
CREATE INDEX UserOfCompany ON User (companyId);

CREATE TABLE Role (
  roleId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  roleName TEXT NOT NULL,
  roleDesc TEXT NOT NULL DEFAULT ''
) WITHOUT ROWID;
CREATE INDEX RoleOfCompany ON Role (companyId);

-- menuValue: ten flags, one for each action that the role may take on the menu entry.
CREATE TABLE RoleMenu (
  roleId TEXT NOT NULL REFERENCES Role ON DELETE CASCADE,
  menuCode TEXT NOT NULL,
  menuValue TEXT NOT NULL,
  PRIMARY KEY (roleId, menuCode)
) WITHOUT ROWID;

CREATE TABLE UserRole (
  userId TEXT NOT NULL REFERENCES User ON DELETE CASCADE,
  roleId TEXT NOT NULL REFERENCES Role,
  PRIMARY KEY (userId, roleId)
) WITHOUT ROWID;

-- The warehouses that a sub-account may use, in its own order.
CREATE TABLE UserWarehouse (
  userId TEXT NOT NULL REFERENCES User ON DELETE CASCADE,
  warehouseId TEXT NOT NULL,
  sort INTEGER NOT NULL,
  PRIMARY KEY (userId, warehouseId)
) WITHOUT ROWID;

-- Who may approve the pre-orders that a user writes.
CREATE TABLE UserAudit (
  userId TEXT NOT NULL REFERENCES User ON DELETE CASCADE,
  auditUserId TEXT NOT NULL REFERENCES User ON DELETE CASCADE,
  PRIMARY KEY (userId, auditUserId)
) WITHOUT ROWID;

CREATE TABLE Session (
  tokenHash TEXT PRIMARY KEY,
  userId TEXT NOT NULL REFERENCES User ON DELETE CASCADE,
  expireTime INTEGER NOT NULL
) WITHOUT ROWID;
CREATE INDEX SessionOfUser ON Session (userId);

CREATE TABLE AppParam (
  paramId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  paramCode TEXT NOT NULL,
  paramName TEXT NOT NULL DEFAULT '',
  paramValue TEXT NOT NULL DEFAULT '',
  paramStatus INTEGER NOT NULL DEFAULT 0,
  UNIQUE (companyId, paramCode)
) WITHOUT ROWID;

CREATE TABLE Billno (
  companyId TEXT NOT NULL REFERENCES Company,
  busiType INTEGER NOT NULL,
  lastNo INTEGER NOT NULL,
  PRIMARY KEY (companyId, busiType)
) WITHOUT ROWID;
