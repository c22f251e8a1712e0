-- Labels have the numbers of goods without the letters S, P and M; a scan looks for them.
CREATE INDEX ProductByLabel ON Product (companyId, replace(replace(replace(productCode, 'S', ''), 'P', ''), 'M', ''))
  WHERE isDel = 0;
UPDATE Product SET searchCodes = replace(replace(replace(productCode, 'S', ''), 'P', ''), 'M', '') || ',' || searchCodes
WHERE productCode GLOB '*[SPM]*';
