-- The company's online shop.

CREATE TABLE StoreInfo (
  storeId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  branchId TEXT NOT NULL REFERENCES Branch,
  storeName TEXT NOT NULL,
  storePhone TEXT NOT NULL,
  storeAddress TEXT NOT NULL,
  storeImage TEXT NOT NULL,
  shareImage TEXT NOT NULL DEFAULT '',
  storeInfo TEXT NOT NULL DEFAULT '',
  storeStatus INTEGER NOT NULL DEFAULT 0,
  isDel INTEGER NOT NULL DEFAULT 0,
  createTime TEXT NOT NULL
) WITHOUT ROWID;
CREATE INDEX StoreInfoOfCompany ON StoreInfo (companyId);
