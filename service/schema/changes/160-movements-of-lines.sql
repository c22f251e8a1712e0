-- Whoever takes a line out, or asks what it moved, finds its movements without reading all of them.
CREATE INDEX StockMoveOfLine ON StockMove (lineId) WHERE lineId IS NOT NULL;
CREATE INDEX SerialFlowOfLine ON SerialFlow (lineId) WHERE lineId IS NOT NULL;
