-- Goods are looked for by what they are called, with all their specifications, or by their codes.
ALTER TABLE Product ADD COLUMN searchCodes TEXT NOT NULL DEFAULT '';

UPDATE Product SET
  searchCodes = replace(substr(searchText, length(productName) + 2), ' ', ','),
  searchText = productName || ' ' || coalesce(
    (SELECT group_concat(specValName, ' ') FROM ProductSpecVal JOIN ProductSpec USING (specId) WHERE productId = Product.productId),
    (SELECT specification FROM ProductSku WHERE productId = Product.productId),
    '');
