-- A price that goods had in a combo is nobody's last price. Lines that cost just that, in orders and what was turned from
-- them, came from one.
ALTER TABLE DocLine ADD COLUMN comboId TEXT;
UPDATE DocLine SET comboId = (
  SELECT comboId FROM ComboGoods g JOIN ProductSku USING (skuId)
  WHERE giftId IS NULL AND productId = DocLine.productId AND g.unitId = DocLine.unitId AND g.price = DocLine.price
    AND DocLine.count >= g.count)
WHERE giftFlag = 0 AND docId IN (SELECT docId FROM Doc WHERE type = 200 OR type = 201 AND sourceId IS NOT NULL);

-- Goods that come back take the points that they gave. Of kept documents only the sum is known: each line has its part.
ALTER TABLE DocLine ADD COLUMN points INTEGER NOT NULL DEFAULT 0;
UPDATE DocLine SET points = CAST(round(1.0 * whole.points * amt / lineAmt) AS INTEGER)
FROM (SELECT docId, lineAmt, abs(PointMove.points) AS points FROM PointMove JOIN Doc USING (docId) WHERE lineAmt > 0) whole
WHERE whole.docId = DocLine.docId;
