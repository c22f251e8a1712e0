-- What each session changed last and what it was answered, for a phone that did not hear it. The time is in milliseconds.
ALTER TABLE Session ADD COLUMN doneHash TEXT;
ALTER TABLE Session ADD COLUMN doneTime INTEGER;
ALTER TABLE Session ADD COLUMN doneReply TEXT;
