-- What a main unit is worth to the last fraction: the price is rounded, and thousands of small things are many roundings.
ALTER TABLE SkuCost ADD COLUMN worth REAL NOT NULL DEFAULT 0;
UPDATE SkuCost SET worth = coalesce(
  (SELECT iif(afterCount != 0, 1e4 * afterAmt / afterCount, NULL) FROM StockMove m
   WHERE m.skuId = SkuCost.skuId AND isWaiting = 0 AND isWriteBack = 0 ORDER BY busiDate DESC, moveId DESC LIMIT 1),
  costPrice);
