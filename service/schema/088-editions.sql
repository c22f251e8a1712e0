-- Phones keep what their user may do, and how his company works. Its edition rises with every change of that, and each
-- reply names it: a phone that knows an older one asks anew.
ALTER TABLE Company ADD COLUMN edition INTEGER NOT NULL DEFAULT 0;

CREATE TRIGGER RoleGrants AFTER INSERT ON RoleMenu BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = (SELECT companyId FROM Role WHERE roleId = NEW.roleId);
END;
CREATE TRIGGER RoleTakesBack AFTER DELETE ON RoleMenu BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = (SELECT companyId FROM Role WHERE roleId = OLD.roleId);
END;
CREATE TRIGGER UserIsChanged AFTER UPDATE OF branchId, branchAdmin, pricePerm ON User BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = NEW.companyId;
END;
CREATE TRIGGER UserGetsRole AFTER INSERT ON UserRole BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = (SELECT companyId FROM User WHERE userId = NEW.userId);
END;
CREATE TRIGGER UserLosesRole AFTER DELETE ON UserRole BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = (SELECT companyId FROM User WHERE userId = OLD.userId);
END;
CREATE TRIGGER UserGetsWarehouse AFTER INSERT ON UserWarehouse BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = (SELECT companyId FROM User WHERE userId = NEW.userId);
END;
CREATE TRIGGER UserLosesWarehouse AFTER DELETE ON UserWarehouse BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = (SELECT companyId FROM User WHERE userId = OLD.userId);
END;
CREATE TRIGGER SettingIsMade AFTER INSERT ON AppParam BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = NEW.companyId;
END;
CREATE TRIGGER SettingIsChanged AFTER UPDATE ON AppParam BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = NEW.companyId;
END;
CREATE TRIGGER CompanyIsChanged AFTER UPDATE OF companyName, companyLogo, companyPhone, industry, productType ON Company BEGIN
  UPDATE Company SET edition = edition + 1 WHERE companyId = NEW.companyId;
END;
