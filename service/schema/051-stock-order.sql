-- The list of the stock reads its goods in order and counts them without reading them.
CREATE INDEX ProductInOrder ON Product (companyId, sort, productId, isDel);
DROP INDEX ProductSkuOfProduct;
CREATE INDEX ProductSkuOfProduct ON ProductSku (productId, sort, upStatus, skuId);
