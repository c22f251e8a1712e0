-- How receipts (type 1) and goods labels (type 2) are printed: one row for each choice of a kind of document.
CREATE TABLE PrintSetting (
  setId TEXT NOT NULL PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  type INTEGER NOT NULL,
  busiType INTEGER NOT NULL,
  code TEXT NOT NULL,
  value TEXT NOT NULL,
  UNIQUE (companyId, type, busiType, code)
) WITHOUT ROWID;
