-- By this code another company tells who recommended the app to it.
ALTER TABLE User ADD COLUMN inviteCode TEXT NOT NULL DEFAULT '';
UPDATE User SET inviteCode = hex(randomblob(4));
CREATE TRIGGER UserCanInvite AFTER INSERT ON User BEGIN
  UPDATE User SET inviteCode = hex(randomblob(4)) WHERE userId = NEW.userId;
END;
