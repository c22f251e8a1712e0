-- What a class earns: points for every yuan of goods sold; null: none.
ALTER TABLE ClassNode ADD COLUMN points INTEGER;

-- A customer's points are the sum of these rows. They keep what was earned when the document was saved: the class may
-- earn more or less since.
CREATE TABLE PointMove (
  moveId INTEGER PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  customId TEXT NOT NULL REFERENCES Custom ON DELETE CASCADE,
  docId TEXT REFERENCES Doc ON DELETE CASCADE,
  exchangeId TEXT,                     -- made by the phone, so that an exchange sent twice counts once
  type INTEGER NOT NULL,               -- 201 sale, 202 return, 109 exchanged for something, 901 what he began with
  busiDate TEXT NOT NULL,              -- '' for what he began with: it comes first
  points INTEGER NOT NULL,
  remark TEXT NOT NULL DEFAULT '',
  isWriteBack INTEGER NOT NULL DEFAULT 0
) STRICT;
CREATE INDEX PointMoveOfCustom ON PointMove (customId, isWriteBack, busiDate, moveId, points);
CREATE INDEX PointMoveOfDoc ON PointMove (docId);
CREATE UNIQUE INDEX PointMoveOfExchange ON PointMove (companyId, exchangeId) WHERE exchangeId IS NOT NULL;

INSERT INTO PointMove (companyId, customId, type, busiDate, points)
  SELECT companyId, customId, 901, '', initPoints FROM Custom WHERE initPoints != 0;
ALTER TABLE Custom DROP COLUMN initPoints;

CREATE TRIGGER PointsMadeVoid AFTER UPDATE OF isWriteBack ON Doc WHEN NEW.isWriteBack != OLD.isWriteBack BEGIN
  UPDATE PointMove SET isWriteBack = NEW.isWriteBack WHERE docId = NEW.docId;
END;

-- What a customer paid ahead (a document of type 107) or left here (108).
CREATE TABLE StoredValue (
  docId TEXT PRIMARY KEY REFERENCES Doc ON DELETE CASCADE,
  projectName TEXT NOT NULL DEFAULT '',
  amount INTEGER NOT NULL,             -- the money that he can draw on, or the pieces that he left
  discountType INTEGER NOT NULL        -- 1: a part of what he paid came on top, 2: he got it back in cash
) WITHOUT ROWID, STRICT;

-- What a sale took of it. Those of a void sale count no more.
CREATE TABLE PickUp (
  pickUpId INTEGER PRIMARY KEY,
  saleDocId TEXT NOT NULL REFERENCES Doc ON DELETE CASCADE,
  storedDocId TEXT NOT NULL REFERENCES Doc ON DELETE CASCADE,
  lineId INTEGER REFERENCES DocLine ON DELETE CASCADE, -- the goods that it is for; null: for any
  count INTEGER NOT NULL,
  amount INTEGER NOT NULL              -- in money, or in pieces
) STRICT;
CREATE INDEX PickUpOfSale ON PickUp (saleDocId);
CREATE INDEX PickUpOfStored ON PickUp (storedDocId);
CREATE INDEX PickUpOfLine ON PickUp (lineId) WHERE lineId IS NOT NULL;
