-- One decision on a pre-order: by whom, how (1 approved, 2 rejected), and what he said to it.
CREATE TABLE AuditRecord (
  recordId INTEGER PRIMARY KEY,
  docId TEXT NOT NULL REFERENCES Doc ON DELETE CASCADE,
  auditUserId TEXT NOT NULL REFERENCES User,
  auditStatus INTEGER NOT NULL,
  auditDesc TEXT NOT NULL DEFAULT '',
  auditTime TEXT NOT NULL
) STRICT;
CREATE INDEX AuditRecordOfDoc ON AuditRecord (docId);
