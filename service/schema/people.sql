-- Who works here, what he may do, and how he signs in.

CREATE TABLE User (
  userId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  branchId TEXT NOT NULL REFERENCES Branch,
  userName TEXT NOT NULL,
  loginName TEXT UNIQUE,                    -- null: a worker
  passwordHash TEXT,
  userPhone TEXT NOT NULL DEFAULT '',       -- bound to the account, to recover it
  userType INTEGER NOT NULL,                -- 1 main account, 2 sub-account, 3 worker who does not sign in
  isAdmin INTEGER NOT NULL DEFAULT 0,
  branchAdmin INTEGER NOT NULL DEFAULT 0,   -- manages his store
  -- Nine flags: which prices he sees, and what he may change (`people/session.ts`).
  pricePerm TEXT NOT NULL DEFAULT '',
  isLock INTEGER NOT NULL DEFAULT 0,        -- may not sign in
  isDel INTEGER NOT NULL DEFAULT 0,
  registerType INTEGER NOT NULL DEFAULT 0,  -- 1: began with a phone number alone
  isModifyPwd INTEGER NOT NULL DEFAULT 1,   -- 0: has no password of his own yet
  remark TEXT NOT NULL DEFAULT '',
  createTime TEXT NOT NULL,
  inviteCode TEXT NOT NULL DEFAULT ''       -- by it another company tells who recommended the app to it
) WITHOUT ROWID;
CREATE INDEX UserOfCompany ON User (companyId);

CREATE TRIGGER UserIsChanged AFTER UPDATE OF branchId, branchAdmin, pricePerm ON User BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = NEW.companyId;
END;
CREATE TRIGGER UserCanInvite AFTER INSERT ON User BEGIN
  UPDATE User SET inviteCode = hex(randomblob(4)) WHERE userId = NEW.userId;
END;

CREATE TABLE Role (
  roleId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  roleName TEXT NOT NULL,
  roleDesc TEXT NOT NULL DEFAULT ''
) WITHOUT ROWID;
CREATE INDEX RoleOfCompany ON Role (companyId);

CREATE TABLE RoleMenu (
  roleId TEXT NOT NULL REFERENCES Role ON DELETE CASCADE,
  menuCode TEXT NOT NULL,   -- the entry, by its number in `people/menus.ts`
  menuValue TEXT NOT NULL,  -- ten flags, one for each thing that can be allowed there
  PRIMARY KEY (roleId, menuCode)
) WITHOUT ROWID;

CREATE TRIGGER RoleGrants AFTER INSERT ON RoleMenu BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = (SELECT companyId FROM Role WHERE roleId = NEW.roleId);
END;
CREATE TRIGGER RoleTakesBack AFTER DELETE ON RoleMenu BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = (SELECT companyId FROM Role WHERE roleId = OLD.roleId);
END;

CREATE TABLE UserRole (
  userId TEXT NOT NULL REFERENCES User ON DELETE CASCADE,
  roleId TEXT NOT NULL REFERENCES Role,
  PRIMARY KEY (userId, roleId)
) WITHOUT ROWID;

CREATE TRIGGER UserGetsRole AFTER INSERT ON UserRole BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = (SELECT companyId FROM User WHERE userId = NEW.userId);
END;
CREATE TRIGGER UserLosesRole AFTER DELETE ON UserRole BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = (SELECT companyId FROM User WHERE userId = OLD.userId);
END;

-- The warehouses that a sub-account may use, in its own order.
CREATE TABLE UserWarehouse (
  userId TEXT NOT NULL REFERENCES User ON DELETE CASCADE,
  warehouseId TEXT NOT NULL,
  sort INTEGER NOT NULL,
  PRIMARY KEY (userId, warehouseId)
) WITHOUT ROWID;

CREATE TRIGGER UserGetsWarehouse AFTER INSERT ON UserWarehouse BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = (SELECT companyId FROM User WHERE userId = NEW.userId);
END;
CREATE TRIGGER UserLosesWarehouse AFTER DELETE ON UserWarehouse BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = (SELECT companyId FROM User WHERE userId = OLD.userId);
END;

-- Who may approve the pre-orders that a user writes.
CREATE TABLE UserAudit (
  userId TEXT NOT NULL REFERENCES User ON DELETE CASCADE,
  auditUserId TEXT NOT NULL REFERENCES User ON DELETE CASCADE,
  PRIMARY KEY (userId, auditUserId)
) WITHOUT ROWID;

CREATE TABLE Session (
  tokenHash TEXT PRIMARY KEY,
  userId TEXT NOT NULL REFERENCES User ON DELETE CASCADE,
  expireTime INTEGER NOT NULL,  -- in milliseconds, as all times here
  ended TEXT,                   -- why it is over, for the phone that asks again; null while it lasts
  tryId TEXT,                   -- what it did last: the action, and the phone's id for that call …
  doneReply TEXT                -- … and what it was answered, for a phone that did not hear it
) WITHOUT ROWID;
CREATE INDEX SessionOfUser ON Session (userId);

-- What was written down in a session, by the id that the phone gave it before it was first sent.
CREATE TABLE NewRecord (
  tokenHash TEXT NOT NULL REFERENCES Session ON DELETE CASCADE,
  formId TEXT NOT NULL,
  recordId TEXT NOT NULL,
  sent TEXT NOT NULL,           -- the form as it is known to have arrived
  PRIMARY KEY (tokenHash, formId)
) WITHOUT ROWID;

-- Wrong guesses at a password or code, by whom they are held against.
CREATE TABLE WrongTry (
  subject TEXT PRIMARY KEY,
  count INTEGER NOT NULL,
  until INTEGER NOT NULL
) WITHOUT ROWID;

-- Codes that were given out and not used yet, by what they are for.
CREATE TABLE CheckCode (
  subject TEXT PRIMARY KEY,
  codeHash TEXT NOT NULL,
  since INTEGER NOT NULL
) WITHOUT ROWID;

-- The phones that an account has signed in from.
CREATE TABLE KnownPhone (
  userId TEXT NOT NULL REFERENCES User ON DELETE CASCADE,
  phoneHash TEXT NOT NULL,
  PRIMARY KEY (userId, phoneHash)
) WITHOUT ROWID;

-- Who registered on whose recommendation. The reward lies open until the user asks for it.
CREATE TABLE Invite (
  inviteId TEXT PRIMARY KEY,
  userId TEXT NOT NULL REFERENCES User ON DELETE CASCADE,
  companyName TEXT NOT NULL,
  createTime TEXT NOT NULL,
  isBuy INTEGER NOT NULL DEFAULT 0,  -- 1: the company has bought the app
  amount INTEGER NOT NULL DEFAULT 0,
  drawTime TEXT                      -- when the reward was asked for
) WITHOUT ROWID;
CREATE INDEX InviteOfUser ON Invite (userId, createTime);
