-- Goods that move back only now lay there, or were gone, while somebody counted.
ALTER TABLE StockMove ADD COLUMN backAt TEXT;
