-- A picture opens as long as a record shows it, and each is asked for by its key.
CREATE INDEX AnnexByPicture ON Annex (relativePath);
