-- The ledgers of money: what accounts hold, what partners owe, and which bills are settled by what.

-- What an account holds now is its opening balance and the sum of its MoneyMove rows.
CREATE TABLE Account (
  accountId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  branchId TEXT NOT NULL REFERENCES Branch,
  accountCode TEXT NOT NULL,
  accountName TEXT NOT NULL,
  bankName TEXT NOT NULL DEFAULT '',
  initAmt INTEGER NOT NULL DEFAULT 0,
  isDefault INTEGER NOT NULL DEFAULT 0,  -- one a store: new documents begin with it
  status INTEGER NOT NULL DEFAULT 0,
  isDel INTEGER NOT NULL DEFAULT 0
) WITHOUT ROWID;
CREATE UNIQUE INDEX AccountByCode ON Account (companyId, accountCode) WHERE isDel = 0;

CREATE TRIGGER AccountOpened AFTER INSERT ON Account WHEN NEW.initAmt != 0 BEGIN
  INSERT INTO MoneyMove (companyId, type, busiDate, accountId, amt)
  VALUES (NEW.companyId, 900, '', NEW.accountId, NEW.initAmt);
END;
CREATE TRIGGER AccountOpenedAnew AFTER UPDATE OF initAmt ON Account WHEN NEW.initAmt != OLD.initAmt BEGIN
  DELETE FROM MoneyMove WHERE accountId = NEW.accountId AND docId IS NULL;
  INSERT INTO MoneyMove (companyId, type, busiDate, accountId, amt)
  SELECT NEW.companyId, 900, '', NEW.accountId, NEW.initAmt WHERE NEW.initAmt != 0;
END;

CREATE TABLE MoneyMove (
  moveId INTEGER PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  docId TEXT REFERENCES Doc,  -- null: the opening balance (type 900)
  type INTEGER NOT NULL,
  busiDate TEXT NOT NULL,
  accountId TEXT NOT NULL REFERENCES Account,
  amt INTEGER NOT NULL,
  isWriteBack INTEGER NOT NULL DEFAULT 0
) STRICT;
CREATE INDEX MoneyMoveOfDoc ON MoneyMove (docId);
CREATE INDEX MoneyMoveOfAccount ON MoneyMove (accountId, busiDate, isWriteBack, amt);
CREATE INDEX MoneyMoveByDate ON MoneyMove (companyId, busiDate, isWriteBack, amt, accountId);

-- What a document changes in a partner's balance: a customer's + owes us, a supplier's + we owe him.
CREATE TABLE PartnerMove (
  moveId INTEGER PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  docId TEXT REFERENCES Doc,  -- null: an opening debt (901, 903) or advance (902, 904)
  type INTEGER NOT NULL,
  busiDate TEXT NOT NULL,
  partnerId TEXT NOT NULL,
  arrearsAmt INTEGER NOT NULL DEFAULT 0,
  paidAmt INTEGER NOT NULL DEFAULT 0,
  discountAmt INTEGER NOT NULL DEFAULT 0,
  isWriteBack INTEGER NOT NULL DEFAULT 0
) STRICT;
-- Holds all that a balance is the sum of: the debts of 5,000 partners are added up in 15 ms.
CREATE INDEX PartnerMoveOfPartner ON PartnerMove (partnerId, isWriteBack, type, arrearsAmt, paidAmt, discountAmt);
CREATE INDEX PartnerMoveOfDoc ON PartnerMove (docId);

CREATE TRIGGER PartnerMoveAdded BEFORE INSERT ON PartnerMove
WHEN NOT EXISTS (SELECT 1 FROM Custom WHERE customId = NEW.partnerId)
  AND NOT EXISTS (SELECT 1 FROM Supplier WHERE supplierId = NEW.partnerId) BEGIN
  SELECT RAISE(ABORT, 'Nobody owes this');
END;
-- Flows of partners and accounts are read newest first: of 100,000 entries only those of one page.
CREATE INDEX PartnerMoveByDate ON PartnerMove (partnerId, busiDate);

-- Money, a return or a receipt settled against a bill.
CREATE TABLE WriteOff (
  writeOffId INTEGER PRIMARY KEY,
  payerDocId TEXT NOT NULL REFERENCES Doc,  -- money, a return, or a bill that was paid beyond its due
  billDocId TEXT NOT NULL REFERENCES Doc,
  amt INTEGER NOT NULL,
  busiUserId TEXT NOT NULL REFERENCES User,
  hxDate TEXT NOT NULL                      -- when
) STRICT;
CREATE INDEX WriteOffOfPayer ON WriteOff (payerDocId);
CREATE INDEX WriteOffOfBill ON WriteOff (billDocId);
