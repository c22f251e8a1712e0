-- A void bill is mostly written anew, and its goods moved when they did. A copy tells of which one it is.
ALTER TABLE Doc ADD COLUMN copiedId TEXT;
CREATE INDEX DocOfCopied ON Doc (copiedId) WHERE copiedId IS NOT NULL;
-- Of the bills kept so far, copies of those that left a count as it was are asked about; the till is not.
ALTER TABLE Doc ADD COLUMN placeOpen INTEGER;
CREATE INDEX DocWithOpenPlace ON Doc (companyId, type) WHERE placeOpen > 0;
UPDATE Doc SET placeOpen = 0 WHERE isWriteBack = 1 AND type != 400 AND EXISTS (
  SELECT 1 FROM StockMove m JOIN DocLine l ON l.skuId = m.skuId AND l.countedAt > m.movedAt AND l.countedAt < Doc.voidTime
    JOIN Doc taking ON taking.docId = l.docId AND taking.warehouseId = m.warehouseId
  WHERE m.docId = Doc.docId AND m.isWaiting = 0 AND m.backAt IS NULL AND taking.isDraft = 0 AND taking.isWriteBack = 0);

-- What waits has not moved yet, unless it takes the place of what had.
UPDATE StockMove SET movedAt = '' WHERE isWaiting = 1;
