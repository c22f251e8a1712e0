-- Records that the app's shell reads and leaves before anyone has signed in: they belong to no company.
CREATE TABLE CloudRecord (
  recordId INTEGER PRIMARY KEY,
  collection TEXT NOT NULL,
  content TEXT NOT NULL
);
CREATE INDEX CloudRecordByCollection ON CloudRecord (collection, recordId);

-- true: nobody signs in before he has ticked the agreement.
INSERT INTO CloudRecord (collection, content) VALUES ('appConfig', '{"isAppConFigAgreement":false}');
