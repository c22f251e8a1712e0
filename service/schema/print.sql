-- How documents and labels are printed, and links to them.

-- How receipts (type 1) and goods labels (type 2) are printed: one row for each choice of a kind of document.
CREATE TABLE PrintSetting (
  setId TEXT NOT NULL PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  type INTEGER NOT NULL,      -- 1 receipt, 2 label for goods
  busiType INTEGER NOT NULL,  -- the kind of document
  code TEXT NOT NULL,
  value TEXT NOT NULL,
  UNIQUE (companyId, type, busiType, code)
) WITHOUT ROWID;

-- Printers that the service drives for a company. A number belongs to one of them.
CREATE TABLE CloudPrinter (
  sort INTEGER PRIMARY KEY,
  deviceId TEXT NOT NULL UNIQUE,
  companyId TEXT NOT NULL REFERENCES Company,
  deviceCode TEXT NOT NULL UNIQUE
) STRICT;
CREATE INDEX CloudPrinterOfCompany ON CloudPrinter (companyId);

-- The kinds of document for which somebody has switched their template off: all others are on.
CREATE TABLE TemplateOff (
  userId TEXT NOT NULL REFERENCES User ON DELETE CASCADE,
  kind TEXT NOT NULL,
  PRIMARY KEY (userId, kind)
) WITHOUT ROWID, STRICT;

-- Links with which customers read something of theirs without signing in. The code itself is known only to those who
-- have the link.
CREATE TABLE ShortLink (
  codeHash TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  userId TEXT NOT NULL REFERENCES User,
  recordId TEXT NOT NULL,              -- the document, or the customer whose statement it is
  dateStart TEXT NOT NULL DEFAULT '',  -- the days that a statement covers
  dateEnd TEXT NOT NULL DEFAULT '',
  createTime TEXT NOT NULL
) WITHOUT ROWID, STRICT;
CREATE INDEX ShortLinkOfCompany ON ShortLink (companyId);
