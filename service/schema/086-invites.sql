-- Who registered on whose recommendation. The reward lies open until the user asks for it.
CREATE TABLE Invite (
  inviteId TEXT PRIMARY KEY,
  userId TEXT NOT NULL REFERENCES User ON DELETE CASCADE,
  companyName TEXT NOT NULL,
  createTime TEXT NOT NULL,
  -- 1 = the company has bought the app.
  isBuy INTEGER NOT NULL DEFAULT 0,
  amount INTEGER NOT NULL DEFAULT 0,
  drawTime TEXT
) WITHOUT ROWID;
CREATE INDEX InviteOfUser ON Invite (userId, createTime);
