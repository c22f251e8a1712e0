-- What the field staff do at customers: one row a visit, open until it is signed out.
-- imageUrl: the keys of its pictures, joined by ";".
CREATE TABLE CustomVisit (
  visitId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  customId TEXT NOT NULL REFERENCES Custom,
  userId TEXT NOT NULL REFERENCES User,
  signInTime TEXT NOT NULL,
  signInAddr TEXT,
  signOutTime TEXT,
  signOutAddr TEXT,
  imageUrl TEXT,
  remark TEXT
) WITHOUT ROWID;
CREATE INDEX CustomVisitByTime ON CustomVisit (companyId, signInTime DESC);
CREATE INDEX CustomVisitOfCustom ON CustomVisit (customId, signInTime);
