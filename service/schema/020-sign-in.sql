-- What the service's processes must know of each other to sign people in. Times are milliseconds.

-- Why a session is over, for the phone that asks again; null while it lasts.
ALTER TABLE Session ADD COLUMN ended TEXT;

-- Wrong guesses at a password or code, by whom they are held against.
CREATE TABLE WrongTry (
  subject TEXT PRIMARY KEY,
  count INTEGER NOT NULL,
  until INTEGER NOT NULL
) WITHOUT ROWID;

-- Codes that were given out and not used yet, by what they are for.
CREATE TABLE CheckCode (
  subject TEXT PRIMARY KEY,
  codeHash TEXT NOT NULL,
  since INTEGER NOT NULL
) WITHOUT ROWID;

-- The phones that an account has signed in from.
CREATE TABLE KnownPhone (
  userId TEXT NOT NULL REFERENCES User ON DELETE CASCADE,
  phoneHash TEXT NOT NULL,
  PRIMARY KEY (userId, phoneHash)
) WITHOUT ROWID;
