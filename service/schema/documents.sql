-- Documents of every kind, their lines, and what only some kinds have beside them.

CREATE TABLE Doc (
  docId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  type INTEGER NOT NULL,                          -- the kind, by its number in `recordTypes.ts`
  code TEXT NOT NULL,
  busiDate TEXT NOT NULL,                         -- the day that it counts for
  branchId TEXT NOT NULL REFERENCES Branch,
  busiUserId TEXT NOT NULL REFERENCES User,       -- the handler
  createUserId TEXT NOT NULL REFERENCES User,
  createTime TEXT NOT NULL,
  partnerId TEXT,                                 -- customer or supplier
  warehouseId TEXT,
  inWarehouseId TEXT,                             -- two-sided kinds: where the goods come in
  accountId TEXT,
  subType TEXT,                                   -- saleType, typeId, financeType: what the kind is divided by
  sourceId TEXT,                                  -- the pre-order or online order that it was turned from
  isStocked INTEGER NOT NULL DEFAULT 1,           -- 0: its goods still wait
  isWriteBack INTEGER NOT NULL DEFAULT 0,         -- 1: void
  isDraft INTEGER NOT NULL DEFAULT 0,
  auditStatus INTEGER,                            -- pre-orders: 0 waits, 1 approved, 2 rejected
  auditUserId TEXT,                               -- who was named to decide
  goodsAmt INTEGER NOT NULL DEFAULT 0,            -- what the goods come to
  otherFee INTEGER NOT NULL DEFAULT 0,
  discountRate INTEGER NOT NULL DEFAULT 1000000,  -- of the whole bill
  discountAmt INTEGER NOT NULL DEFAULT 0,
  dueAmt INTEGER NOT NULL DEFAULT 0,              -- what is to be paid
  paidAmt INTEGER NOT NULL DEFAULT 0,
  depositAmt INTEGER NOT NULL DEFAULT 0,          -- paid ahead, or used of what was
  isInvoice INTEGER NOT NULL DEFAULT 0,           -- 1: an invoice was asked for, 2: there is one
  sendStatus INTEGER NOT NULL DEFAULT 0,          -- 1: to be delivered
  sendName TEXT,
  sendLinkPhone TEXT,
  sendAddress TEXT,
  sendDate TEXT,
  deliveryCompany TEXT,
  deliveryNo TEXT,
  deliveryFee INTEGER,
  remark TEXT NOT NULL DEFAULT '',
  voidUserId TEXT REFERENCES User,                -- who made it void
  voidTime TEXT,
  tryId TEXT,                                     -- the try that wrote it last: pressed again after a lost reply, it is known
  sentTime TEXT,
  -- The sums of its lines and of what its goods cost, kept by triggers: reports add up documents, not lines.
  lineAmt INTEGER NOT NULL DEFAULT 0,
  lineTaxAmt INTEGER NOT NULL DEFAULT 0,
  lineCount INTEGER NOT NULL DEFAULT 0,           -- in main units
  issuedAmt INTEGER NOT NULL DEFAULT 0,           -- the second side of an exchange or an assembly
  issuedTaxAmt INTEGER NOT NULL DEFAULT 0,
  issuedCount INTEGER NOT NULL DEFAULT 0,
  inCostAmt INTEGER NOT NULL DEFAULT 0,           -- what its goods cost that came in
  outCostAmt INTEGER NOT NULL DEFAULT 0,          -- … and that left; those that still wait have no cost yet
  -- 1: a rate was agreed on for the whole bill, 0: an amount. A copy keeps it when its goods change.
  isRateAgreed INTEGER NOT NULL DEFAULT 0 CHECK (isRateAgreed IN (0, 1)),
  formId TEXT,                                    -- the form that wrote it last, by the id that the phone gave it
  copiedId TEXT,                                  -- the bill that it was copied from
  placeOpen INTEGER,                              -- who is asked about the place of a void bill: `places.ts`
  UNIQUE (companyId, type, code)
);
-- Holds what lists are narrowed by most, so that 100,000 documents are counted without reading them.
CREATE INDEX DocByDate ON Doc (companyId, type, busiDate DESC, docId, isWriteBack, isDraft, isStocked, busiUserId);
CREATE INDEX DocOfPartner ON Doc (partnerId, type, busiDate);
CREATE INDEX DocOfSource ON Doc (sourceId) WHERE sourceId IS NOT NULL;
CREATE INDEX DocOfForm ON Doc (formId) WHERE formId IS NOT NULL;
CREATE INDEX DocOfCopied ON Doc (copiedId) WHERE copiedId IS NOT NULL;
CREATE INDEX DocWithOpenPlace ON Doc (companyId, type) WHERE placeOpen > 0;

-- Said once for all ledgers, so that none can be forgotten.
CREATE TRIGGER DocMadeVoid AFTER UPDATE OF isWriteBack ON Doc WHEN NEW.isWriteBack != OLD.isWriteBack BEGIN
  UPDATE StockMove SET isWriteBack = NEW.isWriteBack WHERE docId = NEW.docId;
  UPDATE SerialFlow SET isWriteBack = NEW.isWriteBack WHERE docId = NEW.docId;
  UPDATE MoneyMove SET isWriteBack = NEW.isWriteBack WHERE docId = NEW.docId;
  UPDATE PartnerMove SET isWriteBack = NEW.isWriteBack WHERE docId = NEW.docId;
END;
CREATE TRIGGER DocAdded AFTER INSERT ON Doc BEGIN
  INSERT INTO DocCount
  VALUES (NEW.companyId, NEW.type, NEW.isWriteBack, NEW.isDraft, NEW.isStocked, NEW.branchId, NEW.busiUserId, 1)
  ON CONFLICT DO UPDATE SET count = count + 1;
END;
CREATE TRIGGER DocRemoved AFTER DELETE ON Doc BEGIN
  UPDATE DocCount SET count = count - 1
  WHERE (companyId, type, isWriteBack, isDraft, isStocked, branchId, busiUserId) =
    (OLD.companyId, OLD.type, OLD.isWriteBack, OLD.isDraft, OLD.isStocked, OLD.branchId, OLD.busiUserId);
END;
CREATE TRIGGER DocChanged AFTER UPDATE OF isWriteBack, isDraft, isStocked, branchId, busiUserId ON Doc BEGIN
  UPDATE DocCount SET count = count - 1
  WHERE (companyId, type, isWriteBack, isDraft, isStocked, branchId, busiUserId) =
    (OLD.companyId, OLD.type, OLD.isWriteBack, OLD.isDraft, OLD.isStocked, OLD.branchId, OLD.busiUserId);
  INSERT INTO DocCount
  VALUES (NEW.companyId, NEW.type, NEW.isWriteBack, NEW.isDraft, NEW.isStocked, NEW.branchId, NEW.busiUserId, 1)
  ON CONFLICT DO UPDATE SET count = count + 1;
END;
CREATE TRIGGER PointsMadeVoid AFTER UPDATE OF isWriteBack ON Doc WHEN NEW.isWriteBack != OLD.isWriteBack BEGIN
  UPDATE PointMove SET isWriteBack = NEW.isWriteBack WHERE docId = NEW.docId;
END;

CREATE TABLE DocLine (
  lineId INTEGER PRIMARY KEY,
  docId TEXT NOT NULL REFERENCES Doc ON DELETE CASCADE,
  side INTEGER NOT NULL DEFAULT 0,          -- exchange: 0 back, 1 issued; assembly: 0 source, 1 result
  productId TEXT NOT NULL,
  skuId TEXT NOT NULL,
  unitId TEXT,
  ratio INTEGER NOT NULL,                   -- main units in one such unit
  productName TEXT NOT NULL,
  count INTEGER NOT NULL,
  price INTEGER NOT NULL DEFAULT 0,
  amt INTEGER NOT NULL DEFAULT 0,
  taxRate INTEGER NOT NULL DEFAULT 0,
  taxAmt INTEGER NOT NULL DEFAULT 0,
  realAmt INTEGER NOT NULL DEFAULT 0,       -- with tax
  discountAmt INTEGER,
  giftFlag INTEGER NOT NULL DEFAULT 0,
  bookCount INTEGER,                        -- stocktaking: what the books said
  locationId TEXT,
  sourceLineId INTEGER,                     -- the line of the pre-order or sale that it goes back to
  remark TEXT NOT NULL DEFAULT '',
  expiryId TEXT REFERENCES ExpiryNo,
  -- Stocktaking: what it found of batches and serial numbers, as sent: a draft has not moved them yet.
  found TEXT,
  costAmt INTEGER NOT NULL DEFAULT 0,       -- what its goods cost, in sales, purchases and their returns
  feeShare INTEGER NOT NULL DEFAULT 0,      -- its part of the fee of the whole bill
  discountShare INTEGER NOT NULL DEFAULT 0, -- … and of the discount
  comboId TEXT,                             -- the combo that it was sold in, at a price of its own
  points INTEGER NOT NULL DEFAULT 0,        -- what a customer gained by it, or lost with goods that came back
  countedAt TEXT                            -- stocktaking: the moment at which the goods were set against the books
);
CREATE INDEX DocLineOfDoc ON DocLine (docId);
CREATE INDEX DocLineOfSku ON DocLine (skuId, docId);
CREATE INDEX DocLineByCount ON DocLine (countedAt) WHERE countedAt IS NOT NULL;
CREATE INDEX DocLineCounted ON DocLine (skuId, countedAt) WHERE countedAt IS NOT NULL;
CREATE INDEX DocLineOfSource ON DocLine (sourceLineId) WHERE sourceLineId IS NOT NULL;

CREATE TRIGGER DocLineAdded AFTER INSERT ON DocLine BEGIN
  UPDATE Doc SET lineAmt = lineAmt + NEW.amt, lineTaxAmt = lineTaxAmt + NEW.taxAmt,
    lineCount = lineCount + round(NEW.count * NEW.ratio / 1e4) WHERE docId = NEW.docId AND NEW.side = 0;
  UPDATE Doc SET issuedAmt = issuedAmt + NEW.amt, issuedTaxAmt = issuedTaxAmt + NEW.taxAmt,
    issuedCount = issuedCount + round(NEW.count * NEW.ratio / 1e4) WHERE docId = NEW.docId AND NEW.side = 1;
END;
CREATE TRIGGER DocLineRemoved AFTER DELETE ON DocLine BEGIN
  UPDATE Doc SET lineAmt = lineAmt - OLD.amt, lineTaxAmt = lineTaxAmt - OLD.taxAmt,
    lineCount = lineCount - round(OLD.count * OLD.ratio / 1e4) WHERE docId = OLD.docId AND OLD.side = 0;
  UPDATE Doc SET issuedAmt = issuedAmt - OLD.amt, issuedTaxAmt = issuedTaxAmt - OLD.taxAmt,
    issuedCount = issuedCount - round(OLD.count * OLD.ratio / 1e4) WHERE docId = OLD.docId AND OLD.side = 1;
END;
CREATE TRIGGER DocLineRepriced AFTER UPDATE OF amt, taxAmt ON DocLine BEGIN
  UPDATE Doc SET lineAmt = lineAmt + NEW.amt - OLD.amt, lineTaxAmt = lineTaxAmt + NEW.taxAmt - OLD.taxAmt
  WHERE docId = NEW.docId AND NEW.side = 0;
  UPDATE Doc SET issuedAmt = issuedAmt + NEW.amt - OLD.amt, issuedTaxAmt = issuedTaxAmt + NEW.taxAmt - OLD.taxAmt
  WHERE docId = NEW.docId AND NEW.side = 1;
END;

CREATE VIEW DocSum AS SELECT docId,
  (SELECT coalesce(sum(amt), 0) FROM DocLine WHERE docId = Doc.docId AND side = 0) AS lineAmt,
  (SELECT coalesce(sum(taxAmt), 0) FROM DocLine WHERE docId = Doc.docId AND side = 0) AS lineTaxAmt,
  (SELECT total(round(count * ratio / 1e4)) FROM DocLine WHERE docId = Doc.docId AND side = 0) AS lineCount,
  (SELECT coalesce(sum(amt), 0) FROM DocLine WHERE docId = Doc.docId AND side = 1) AS issuedAmt,
  (SELECT coalesce(sum(taxAmt), 0) FROM DocLine WHERE docId = Doc.docId AND side = 1) AS issuedTaxAmt,
  (SELECT total(round(count * ratio / 1e4)) FROM DocLine WHERE docId = Doc.docId AND side = 1) AS issuedCount,
  (SELECT coalesce(sum(abs(costAmt)), 0) FROM StockMove WHERE docId = Doc.docId AND count > 0) AS inCostAmt,
  (SELECT coalesce(sum(abs(costAmt)), 0) FROM StockMove WHERE docId = Doc.docId AND count < 0) AS outCostAmt
FROM Doc;

-- Spread by what the lines are worth, and evenly where all of them are gifts; to the cent, and the last line takes what
-- rounding leaves, so that the parts are always the whole.
CREATE VIEW LineShare AS
  WITH weighed AS (
    SELECT DocLine.docId, lineId, otherFee, Doc.discountAmt, iif(lineAmt, amt, 1) AS weight
    FROM DocLine JOIN Doc USING (docId)),
  placed AS (
    SELECT *, sum(weight) OVER (PARTITION BY docId ORDER BY lineId) AS upTo, sum(weight) OVER (PARTITION BY docId) AS whole
    FROM weighed)
  SELECT docId, lineId,
    iif(upTo = whole, otherFee, CAST(1.0 * otherFee * upTo / whole / 100 AS INTEGER) * 100)
      - iif(upTo - weight = whole, otherFee, CAST(1.0 * otherFee * (upTo - weight) / whole / 100 AS INTEGER) * 100) AS feeShare,
    iif(upTo = whole, discountAmt, CAST(1.0 * discountAmt * upTo / whole / 100 AS INTEGER) * 100)
      - iif(upTo - weight = whole, discountAmt, CAST(1.0 * discountAmt * (upTo - weight) / whole / 100 AS INTEGER) * 100)
      AS discountShare
  FROM placed;

-- How many documents there are of a kind, by what their lists are usually narrowed by. The columns are called as those of
-- Doc, so that a list's own condition counts here.
CREATE TABLE DocCount (
  companyId TEXT NOT NULL REFERENCES Company,
  type INTEGER NOT NULL,
  isWriteBack INTEGER NOT NULL,
  isDraft INTEGER NOT NULL,
  isStocked INTEGER NOT NULL,
  branchId TEXT NOT NULL,
  busiUserId TEXT NOT NULL,
  count INTEGER NOT NULL,
  PRIMARY KEY (companyId, type, isWriteBack, isDraft, isStocked, branchId, busiUserId)
) WITHOUT ROWID, STRICT;

-- One decision on a pre-order: by whom, how (1 approved, 2 rejected), and what he said to it.
CREATE TABLE AuditRecord (
  recordId INTEGER PRIMARY KEY,
  docId TEXT NOT NULL REFERENCES Doc ON DELETE CASCADE,
  auditUserId TEXT NOT NULL REFERENCES User,
  auditStatus INTEGER NOT NULL,  -- 1 approved, 2 rejected
  auditDesc TEXT NOT NULL DEFAULT '',
  auditTime TEXT NOT NULL
) STRICT;
CREATE INDEX AuditRecordOfDoc ON AuditRecord (docId);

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

-- What a customer paid ahead (a document of type 107) or left here (108).
CREATE TABLE StoredValue (
  docId TEXT PRIMARY KEY REFERENCES Doc ON DELETE CASCADE,
  projectName TEXT NOT NULL DEFAULT '',
  amount INTEGER NOT NULL,       -- the money that he can draw on, or the pieces that he left
  discountType INTEGER NOT NULL  -- 1: a part of what he paid came on top, 2: he got it back in cash
) WITHOUT ROWID, STRICT;

-- What a sale took of it. Those of a void sale count no more.
CREATE TABLE PickUp (
  pickUpId INTEGER PRIMARY KEY,
  saleDocId TEXT NOT NULL REFERENCES Doc ON DELETE CASCADE,
  storedDocId TEXT NOT NULL REFERENCES Doc ON DELETE CASCADE,
  lineId INTEGER REFERENCES DocLine ON DELETE CASCADE,  -- the goods that it is for; null: for any
  pieces INTEGER NOT NULL,                              -- … how many of them, in their main unit
  amount INTEGER NOT NULL,                              -- in money, or in the units that he left
  worth INTEGER NOT NULL DEFAULT 0                      -- of the money that was paid ahead
) STRICT;
CREATE INDEX PickUpOfSale ON PickUp (saleDocId);
CREATE INDEX PickUpOfStored ON PickUp (storedDocId);
CREATE INDEX PickUpOfLine ON PickUp (lineId) WHERE lineId IS NOT NULL;
