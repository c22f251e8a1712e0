-- Flows of partners and accounts are read newest first: of 100,000 entries only those of one page.
CREATE INDEX PartnerMoveByDate ON PartnerMove (partnerId, busiDate);
DROP INDEX MoneyMoveOfAccount;
CREATE INDEX MoneyMoveOfAccount ON MoneyMove (accountId, busiDate, isWriteBack, amt);
CREATE INDEX MoneyMoveByDate ON MoneyMove (companyId, busiDate, isWriteBack, amt, accountId);
