-- Goods sold together at prices of their own; whoever takes enough of them gets gifts.

CREATE TABLE Combo (
  sort INTEGER PRIMARY KEY,
  comboId TEXT NOT NULL UNIQUE,
  companyId TEXT NOT NULL REFERENCES Company,
  branchId TEXT NOT NULL REFERENCES Branch,
  busiUserId TEXT NOT NULL REFERENCES User,
  code TEXT NOT NULL,
  name TEXT NOT NULL,
  imageUrl TEXT,
  giftStatus INTEGER NOT NULL,   -- 1: on sale
  giftType INTEGER NOT NULL,     -- a tier is reached 1 by count, 2 by amount
  giftRule INTEGER NOT NULL,     -- 1: only the tier that gives most, 2: every one that is reached
  channelType INTEGER NOT NULL,  -- 0 sales written in the app, 1 the online shop, 2 both
  beginDate TEXT,                -- NULL: always
  endDate TEXT,
  remark TEXT NOT NULL DEFAULT '',
  isWriteBack INTEGER NOT NULL DEFAULT 0
) STRICT;
CREATE UNIQUE INDEX ComboByCode ON Combo (companyId, code);

CREATE TABLE ComboTier (
  sort INTEGER PRIMARY KEY,
  giftId TEXT NOT NULL UNIQUE,
  comboId TEXT NOT NULL REFERENCES Combo (comboId) ON DELETE CASCADE,
  name TEXT NOT NULL DEFAULT '',
  giftCount INTEGER NOT NULL,  -- so many goods, or goods for so much, earn its gifts
  giftAmount INTEGER NOT NULL
) STRICT;
CREATE INDEX ComboTierOfCombo ON ComboTier (comboId);

-- The goods of a combo, and with a giftId the gifts of a tier. Of goods with specifications any SKU may be taken.
-- count: how many have to be taken at least, or how many are given.
CREATE TABLE ComboGoods (
  sort INTEGER PRIMARY KEY,
  comboId TEXT NOT NULL REFERENCES Combo (comboId) ON DELETE CASCADE,
  giftId TEXT REFERENCES ComboTier (giftId) ON DELETE CASCADE,
  skuId TEXT NOT NULL REFERENCES ProductSku (skuId) ON DELETE CASCADE,
  unitId TEXT NOT NULL REFERENCES Unit (unitId),
  count INTEGER NOT NULL,
  price INTEGER NOT NULL,
  remark TEXT NOT NULL DEFAULT ''
) STRICT;
CREATE INDEX ComboGoodsOfCombo ON ComboGoods (comboId);
CREATE INDEX ComboGoodsOfTier ON ComboGoods (giftId) WHERE giftId IS NOT NULL;
CREATE INDEX ComboGoodsOfSku ON ComboGoods (skuId);
