-- Who copies a bill that was made void is asked about its place, also where nobody had counted its goods by then.
UPDATE Doc SET placeOpen = 0 WHERE isWriteBack = 1 AND placeOpen IS NULL
  AND NOT EXISTS (SELECT 1 FROM StockMove WHERE docId = Doc.docId AND backAt IS NOT NULL)
  AND NOT EXISTS (SELECT 1 FROM Doc copy WHERE copy.copiedId = Doc.docId AND copy.isWriteBack = 0);
