-- The company with its stores, settings, document numbers and pictures.
--
-- For all tables: columns are called as the app reads them. Amounts, prices and counts are whole numbers of 1/10000.
-- status 1 is stopped; isDel 1 is deleted, and kept for the documents that name it; sort keeps the order of entry.

CREATE TABLE Company (
  companyId TEXT PRIMARY KEY,
  companyName TEXT NOT NULL DEFAULT '',
  companyLogo TEXT,
  companyPhone TEXT NOT NULL DEFAULT '',
  companyAddress TEXT NOT NULL DEFAULT '',
  industry INTEGER NOT NULL DEFAULT 1,     -- 1 to 9, of the list in `company/maker.ts`
  productType INTEGER NOT NULL DEFAULT 1,  -- 4: works in several stores
  isDemo INTEGER NOT NULL DEFAULT 0,       -- opens without a password where the service allows that
  createTime TEXT NOT NULL,
  -- Rises with all that phones keep of rights and settings: one that knows an older one asks anew.
  edition INTEGER NOT NULL DEFAULT 0
) WITHOUT ROWID;

CREATE TRIGGER CompanyIsChanged AFTER UPDATE OF companyName, companyLogo, companyPhone, industry, productType ON Company BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = NEW.companyId;
END;

CREATE TABLE Branch (
  branchId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  branchCode TEXT NOT NULL,
  branchName TEXT NOT NULL,
  branchPhone TEXT NOT NULL DEFAULT '',
  branchManager TEXT NOT NULL DEFAULT '',
  branchAddress TEXT NOT NULL DEFAULT '',
  isMain INTEGER NOT NULL DEFAULT 0,  -- the first store, which came with the company
  isDefault INTEGER NOT NULL DEFAULT 0,
  status INTEGER NOT NULL DEFAULT 0,
  isDel INTEGER NOT NULL DEFAULT 0
) WITHOUT ROWID;
CREATE INDEX BranchOfCompany ON Branch (companyId);

CREATE TABLE AppParam (
  paramId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  paramCode TEXT NOT NULL,
  paramName TEXT NOT NULL DEFAULT '',
  paramValue TEXT NOT NULL DEFAULT '',
  paramStatus INTEGER NOT NULL DEFAULT 0,  -- 0: on
  UNIQUE (companyId, paramCode)
) WITHOUT ROWID;

CREATE TRIGGER SettingIsMade AFTER INSERT ON AppParam BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = NEW.companyId;
END;
CREATE TRIGGER SettingIsChanged AFTER UPDATE ON AppParam BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = NEW.companyId;
END;

CREATE TABLE Billno (
  companyId TEXT NOT NULL REFERENCES Company,
  busiType INTEGER NOT NULL,
  lastNo INTEGER NOT NULL,  -- the last one given out
  PRIMARY KEY (companyId, busiType)
) WITHOUT ROWID;

-- Words that a company keeps for choosing from; dictCode Custom_Lable: the labels of its customers.
CREATE TABLE Dictionary (
  dictId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  dictCode TEXT NOT NULL,
  itemText TEXT NOT NULL,
  itemValue TEXT NOT NULL
) WITHOUT ROWID;
CREATE INDEX DictionaryOfCompany ON Dictionary (companyId, dictCode);

-- Pictures of any record: documents, partners, goods (detailId = the SKU).
CREATE TABLE Annex (
  annexId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  busiId TEXT NOT NULL,        -- the record
  detailId TEXT NOT NULL,      -- the SKU, or empty
  busiType INTEGER NOT NULL,   -- its number, out of `recordTypes.ts`
  annexName TEXT NOT NULL,
  relativePath TEXT NOT NULL,  -- the key of the picture
  isMainImg INTEGER NOT NULL DEFAULT 0,
  sort INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX AnnexOfRecord ON Annex (busiId, detailId);
CREATE INDEX AnnexByPicture ON Annex (relativePath);

-- Records that the app's shell reads and leaves before anyone has signed in: they belong to no company.
CREATE TABLE CloudRecord (
  recordId INTEGER PRIMARY KEY,
  collection TEXT NOT NULL,
  content TEXT NOT NULL  -- JSON
);
CREATE INDEX CloudRecordByCollection ON CloudRecord (collection, recordId);

-- true: nobody signs in before he has ticked the agreement.
INSERT INTO CloudRecord (collection, content) VALUES ('appConfig', '{"isAppConFigAgreement":false}');
