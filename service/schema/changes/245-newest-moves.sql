-- Whatever moves comes after all that is in the books.
CREATE INDEX StockMoveByTime ON StockMove (movedAt);
CREATE INDEX StockMoveBack ON StockMove (backAt) WHERE backAt IS NOT NULL;
CREATE INDEX DocLineByCount ON DocLine (countedAt) WHERE countedAt IS NOT NULL;
