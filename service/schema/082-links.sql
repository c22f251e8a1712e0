-- Links with which customers read something of theirs without signing in. The code itself is known only to those who
-- have the link.
CREATE TABLE ShortLink (
  codeHash TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  userId TEXT NOT NULL REFERENCES User,
  recordId TEXT NOT NULL,                   -- the document, or the customer whose statement it is
  dateStart TEXT NOT NULL DEFAULT '',       -- the days that a statement covers
  dateEnd TEXT NOT NULL DEFAULT '',
  createTime TEXT NOT NULL
) WITHOUT ROWID, STRICT;
CREATE INDEX ShortLinkOfCompany ON ShortLink (companyId);
