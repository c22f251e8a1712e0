-- A count says what lay there: it knows what had moved before it. Of what was kept so far, documents moved their goods
-- when they were written, and goods were counted when the stocktaking was saved. Drafts keep what the books said.
ALTER TABLE StockMove ADD COLUMN movedAt TEXT NOT NULL DEFAULT '';
ALTER TABLE DocLine ADD COLUMN countedAt TEXT;
CREATE INDEX DocLineCounted ON DocLine (skuId, countedAt) WHERE countedAt IS NOT NULL;

UPDATE DocLine SET countedAt = coalesce(sentTime, createTime)
FROM Doc WHERE Doc.docId = DocLine.docId AND type = 400 AND isDraft = 0;
UPDATE StockMove SET movedAt = iif(Doc.type = 400, coalesce(sentTime, createTime), createTime)
FROM Doc WHERE Doc.docId = StockMove.docId;

-- Nobody counts a warehouse that is deleted.
UPDATE Warehouse SET isLock = 0 WHERE isDel = 1;
