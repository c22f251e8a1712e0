-- Each store has its own default customer, whom every list of customers looks for.
CREATE INDEX DefaultCustom ON Custom (companyId) WHERE isDefault = 1;
