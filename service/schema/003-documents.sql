-- Documents of every kind and the ledgers they write: stock, money and what partners owe.
-- A figure of stock, an account or a partner is always a sum over ledger rows; a void document's rows are gone from it.

-- type: the number of the kind (201 sale, 301 purchase, 700 other stock-in …).
CREATE TABLE Doc (
  docId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  type INTEGER NOT NULL,
  code TEXT NOT NULL,
  busiDate TEXT NOT NULL,
  branchId TEXT NOT NULL REFERENCES Branch,
  busiUserId TEXT NOT NULL REFERENCES User,
  createUserId TEXT NOT NULL REFERENCES User,
  createTime TEXT NOT NULL,
  partnerId TEXT,
  warehouseId TEXT,
  inWarehouseId TEXT,
  accountId TEXT,
  subType TEXT,               -- saleType, typeId, financeType: what the kind is divided by
  sourceId TEXT,              -- the pre-order or online order it was turned from
  isStocked INTEGER NOT NULL DEFAULT 1,
  isWriteBack INTEGER NOT NULL DEFAULT 0,
  isDraft INTEGER NOT NULL DEFAULT 0,
  auditStatus INTEGER,
  auditUserId TEXT,
  goodsAmt INTEGER NOT NULL DEFAULT 0,
  otherFee INTEGER NOT NULL DEFAULT 0,
  discountRate INTEGER NOT NULL DEFAULT 1000000,
  discountAmt INTEGER NOT NULL DEFAULT 0,
  dueAmt INTEGER NOT NULL DEFAULT 0,
  paidAmt INTEGER NOT NULL DEFAULT 0,
  depositAmt INTEGER NOT NULL DEFAULT 0,
  isInvoice INTEGER NOT NULL DEFAULT 0,
  sendStatus INTEGER NOT NULL DEFAULT 0,
  sendName TEXT,
  sendLinkPhone TEXT,
  sendAddress TEXT,
  sendDate TEXT,
  deliveryCompany TEXT,
  deliveryNo TEXT,
  deliveryFee INTEGER,
  remark TEXT NOT NULL DEFAULT '',
  UNIQUE (companyId, type, code)
);
-- Holds what lists are narrowed by most, so that 100,000 documents are counted without reading them.
CREATE INDEX DocByDate ON Doc (companyId, type, busiDate DESC, docId, isWriteBack, isDraft, isStocked, busiUserId);
CREATE INDEX DocOfPartner ON Doc (partnerId, type, busiDate);
CREATE INDEX DocOfSource ON Doc (sourceId) WHERE sourceId IS NOT NULL;

-- What other stock-ins (storageType 1) and stock-outs (2) are for. A removed one stays for the documents that name it.
CREATE TABLE StorageType (
  sort INTEGER PRIMARY KEY,
  typeId TEXT NOT NULL UNIQUE,
  companyId TEXT NOT NULL REFERENCES Company,
  typeName TEXT NOT NULL,
  storageType INTEGER NOT NULL,
  isDel INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX StorageTypeOfCompany ON StorageType (companyId, storageType);

CREATE TABLE DocLine (
  lineId INTEGER PRIMARY KEY,
  docId TEXT NOT NULL REFERENCES Doc ON DELETE CASCADE,
  side INTEGER NOT NULL DEFAULT 0,     -- exchange: 0 back, 1 issued; assembly: 0 source, 1 result
  productId TEXT NOT NULL,
  skuId TEXT NOT NULL,
  unitId TEXT,
  ratio INTEGER NOT NULL,              -- main units in one such unit
  productName TEXT NOT NULL,
  count INTEGER NOT NULL,
  price INTEGER NOT NULL DEFAULT 0,
  amt INTEGER NOT NULL DEFAULT 0,
  taxRate INTEGER NOT NULL DEFAULT 0,
  taxAmt INTEGER NOT NULL DEFAULT 0,
  realAmt INTEGER NOT NULL DEFAULT 0,
  discountAmt INTEGER,
  giftFlag INTEGER NOT NULL DEFAULT 0,
  bookCount INTEGER,                   -- stocktaking: what the books said
  locationId TEXT,
  sourceLineId INTEGER,
  remark TEXT NOT NULL DEFAULT ''
);
CREATE INDEX DocLineOfDoc ON DocLine (docId);
CREATE INDEX DocLineOfSku ON DocLine (skuId, docId);

-- Every movement of a SKU in a warehouse, in main units. Waiting rows hold goods back or announce them.
-- The columns from costAmt on are written by the replay of the SKU's movements in the order of their business dates.
CREATE TABLE StockMove (
  moveId INTEGER PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  docId TEXT REFERENCES Doc,           -- null: opening stock (type 100), which has no date and comes first
  lineId INTEGER REFERENCES DocLine ON DELETE CASCADE,
  type INTEGER NOT NULL,               -- the kind, two-sided kinds by side (501/502, 851/852, 401/402)
  busiDate TEXT NOT NULL,
  skuId TEXT NOT NULL,
  warehouseId TEXT NOT NULL,
  expiryId TEXT,
  count INTEGER NOT NULL,              -- in is positive, out negative
  isWaiting INTEGER NOT NULL DEFAULT 0,
  isWriteBack INTEGER NOT NULL DEFAULT 0,
  inPrice INTEGER,                     -- what one main unit cost when it came in; null: the average of the moment
  costAmt INTEGER NOT NULL DEFAULT 0,  -- the value that moved, in positive, out negative
  afterCount INTEGER NOT NULL DEFAULT 0,
  afterAmt INTEGER NOT NULL DEFAULT 0,
  afterPrice INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX StockMoveOfSku ON StockMove (skuId, busiDate, moveId);
CREATE INDEX StockMoveOfDoc ON StockMove (docId);

-- The sums of the valid movements by SKU, warehouse and batch ('' = without batch). Nothing writes them but the
-- triggers below, so they are right by construction.
CREATE TABLE Stock (
  skuId TEXT NOT NULL,
  warehouseId TEXT NOT NULL,
  expiryId TEXT NOT NULL DEFAULT '',
  companyId TEXT NOT NULL REFERENCES Company,
  realCount INTEGER NOT NULL DEFAULT 0,
  inCount INTEGER NOT NULL DEFAULT 0,   -- all that ever came in; what left is inCount - realCount
  winCount INTEGER NOT NULL DEFAULT 0,
  woutCount INTEGER NOT NULL DEFAULT 0,
  PRIMARY KEY (skuId, warehouseId, expiryId)
) WITHOUT ROWID;

CREATE TRIGGER StockMoveAdded AFTER INSERT ON StockMove WHEN NEW.isWriteBack = 0 BEGIN
  INSERT INTO Stock (skuId, warehouseId, expiryId, companyId, realCount, inCount, winCount, woutCount)
  VALUES (NEW.skuId, NEW.warehouseId, coalesce(NEW.expiryId, ''), NEW.companyId,
    iif(NEW.isWaiting, 0, NEW.count), iif(NEW.isWaiting, 0, max(NEW.count, 0)),
    iif(NEW.isWaiting, max(NEW.count, 0), 0), iif(NEW.isWaiting, max(-NEW.count, 0), 0))
  ON CONFLICT DO UPDATE SET realCount = realCount + excluded.realCount, inCount = inCount + excluded.inCount,
    winCount = winCount + excluded.winCount, woutCount = woutCount + excluded.woutCount;
END;

CREATE TRIGGER StockMoveRemoved AFTER DELETE ON StockMove WHEN OLD.isWriteBack = 0 BEGIN
  UPDATE Stock SET realCount = realCount - iif(OLD.isWaiting, 0, OLD.count),
    inCount = inCount - iif(OLD.isWaiting, 0, max(OLD.count, 0)),
    winCount = winCount - iif(OLD.isWaiting, max(OLD.count, 0), 0),
    woutCount = woutCount - iif(OLD.isWaiting, max(-OLD.count, 0), 0)
  WHERE skuId = OLD.skuId AND warehouseId = OLD.warehouseId AND expiryId = coalesce(OLD.expiryId, '');
END;

-- A movement is stocked (isWaiting to 0) or made void; its goods, place and count never change.
CREATE TRIGGER StockMoveChanged AFTER UPDATE OF isWaiting, isWriteBack ON StockMove BEGIN
  UPDATE Stock SET
    realCount = realCount + iif(NEW.isWriteBack OR NEW.isWaiting, 0, NEW.count) - iif(OLD.isWriteBack OR OLD.isWaiting, 0, OLD.count),
    inCount = inCount + iif(NEW.isWriteBack OR NEW.isWaiting, 0, max(NEW.count, 0))
      - iif(OLD.isWriteBack OR OLD.isWaiting, 0, max(OLD.count, 0)),
    winCount = winCount + iif(NEW.isWriteBack OR NOT NEW.isWaiting, 0, max(NEW.count, 0))
      - iif(OLD.isWriteBack OR NOT OLD.isWaiting, 0, max(OLD.count, 0)),
    woutCount = woutCount + iif(NEW.isWriteBack OR NOT NEW.isWaiting, 0, max(-NEW.count, 0))
      - iif(OLD.isWriteBack OR NOT OLD.isWaiting, 0, max(-OLD.count, 0))
  WHERE skuId = NEW.skuId AND warehouseId = NEW.warehouseId AND expiryId = coalesce(NEW.expiryId, '');
END;

CREATE TABLE MoneyMove (
  moveId INTEGER PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  docId TEXT REFERENCES Doc ON DELETE CASCADE,
  type INTEGER NOT NULL,
  busiDate TEXT NOT NULL,
  accountId TEXT NOT NULL,
  amt INTEGER NOT NULL,
  isWriteBack INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX MoneyMoveOfAccount ON MoneyMove (accountId, busiDate);
CREATE INDEX MoneyMoveOfDoc ON MoneyMove (docId);

-- What a document changes in a partner's balance: a customer's + owes us, a supplier's + we owe him.
CREATE TABLE PartnerMove (
  moveId INTEGER PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  docId TEXT REFERENCES Doc ON DELETE CASCADE,
  type INTEGER NOT NULL,
  busiDate TEXT NOT NULL,
  partnerId TEXT NOT NULL,
  arrearsAmt INTEGER NOT NULL DEFAULT 0,
  paidAmt INTEGER NOT NULL DEFAULT 0,
  discountAmt INTEGER NOT NULL DEFAULT 0,
  isWriteBack INTEGER NOT NULL DEFAULT 0
);
-- Holds all that a balance is the sum of: the debts of 5,000 partners are added up in 15 ms.
CREATE INDEX PartnerMoveOfPartner ON PartnerMove (partnerId, isWriteBack, type, arrearsAmt, paidAmt, discountAmt);
CREATE INDEX PartnerMoveOfDoc ON PartnerMove (docId);

-- Money, a return or a receipt settled against a bill.
CREATE TABLE WriteOff (
  writeOffId INTEGER PRIMARY KEY,
  payerDocId TEXT NOT NULL REFERENCES Doc ON DELETE CASCADE,
  billDocId TEXT NOT NULL REFERENCES Doc ON DELETE CASCADE,
  amt INTEGER NOT NULL,
  busiUserId TEXT NOT NULL,
  hxDate TEXT NOT NULL
);
CREATE INDEX WriteOffOfPayer ON WriteOff (payerDocId);
CREATE INDEX WriteOffOfBill ON WriteOff (billDocId);

-- The invoices written for a sale or a purchase; their sum is what the document is invoiced so far.
CREATE TABLE InvoiceRecord (
  invoiceRecordId TEXT PRIMARY KEY,
  docId TEXT NOT NULL REFERENCES Doc ON DELETE CASCADE,
  busiUserId TEXT NOT NULL REFERENCES User,
  invoiceAmt INTEGER NOT NULL,
  code TEXT NOT NULL DEFAULT '',
  invoiceDate TEXT NOT NULL
) WITHOUT ROWID;
CREATE INDEX InvoiceOfDoc ON InvoiceRecord (docId);

-- Pictures of any record: documents, partners, goods (detailId = the SKU).
CREATE TABLE Annex (
  annexId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  busiId TEXT NOT NULL,
  detailId TEXT NOT NULL,
  busiType INTEGER NOT NULL,
  annexName TEXT NOT NULL,
  relativePath TEXT NOT NULL,
  isMainImg INTEGER NOT NULL DEFAULT 0,
  sort INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX AnnexOfRecord ON Annex (busiId, detailId);
