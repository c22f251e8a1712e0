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
  storeStatus INTEGER NOT NULL DEFAULT 0,  -- 1: closed
  isDel INTEGER NOT NULL DEFAULT 0,
  createTime TEXT NOT NULL
) WITHOUT ROWID;
CREATE INDEX StoreInfoOfCompany ON StoreInfo (companyId);

-- Who signed in to the company's online shop, with a phone number once he has allowed the shop to know it.
CREATE TABLE Shopper (
  shopperId TEXT PRIMARY KEY,
  companyId TEXT NOT NULL REFERENCES Company,
  storeId TEXT NOT NULL REFERENCES StoreInfo,
  nickName TEXT,
  phone TEXT,
  headImage TEXT,
  createTime TEXT NOT NULL
) WITHOUT ROWID, STRICT;
CREATE INDEX ShopperOfStore ON Shopper (storeId, createTime);

-- The customers that a shopper buys for, the first one first.
CREATE TABLE ShopperCustom (
  bindId INTEGER PRIMARY KEY,
  shopperId TEXT NOT NULL REFERENCES Shopper ON DELETE CASCADE,
  customId TEXT NOT NULL REFERENCES Custom ON DELETE CASCADE,
  UNIQUE (shopperId, customId)
) STRICT;
CREATE INDEX ShopperCustomOfCustom ON ShopperCustom (customId);

-- What an order from the shop has beside the document that it is. Delivered is no state of its own: sales tell.
CREATE TABLE ShopOrder (
  docId TEXT PRIMARY KEY REFERENCES Doc ON DELETE CASCADE,
  shopperId TEXT NOT NULL REFERENCES Shopper,
  payType INTEGER NOT NULL,                 -- 1 on delivery, 2 outside of the shop, 3 by phone when it is placed
  payOrderStatus TEXT NOT NULL DEFAULT '',  -- 'PAID' once the phone's payment has come
  orderStatus INTEGER NOT NULL DEFAULT 0    -- 0 waits, 1 cancelled, 2 accepted, 4 done
) WITHOUT ROWID, STRICT;
CREATE INDEX ShopOrderOfShopper ON ShopOrder (shopperId);
