-- A form that is sent again, because no answer came, goes on with the record that its first try wrote down.
CREATE TABLE NewRecord (
  tokenHash TEXT NOT NULL REFERENCES Session ON DELETE CASCADE,
  newId TEXT NOT NULL,
  recordId TEXT NOT NULL,
  sent TEXT NOT NULL,
  PRIMARY KEY (tokenHash, newId)
) WITHOUT ROWID;

ALTER TABLE Doc ADD COLUMN sentBy TEXT;
CREATE INDEX DocOfForm ON Doc (sentBy) WHERE sentBy IS NOT NULL;
