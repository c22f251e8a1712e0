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
