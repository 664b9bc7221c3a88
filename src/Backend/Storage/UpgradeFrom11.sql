-- Parents were told apart by their digits alone, so that those of a family in one country were taken in all others.
DROP INDEX parentPhones;
ALTER TABLE users ADD COLUMN fullPhone TEXT NOT NULL DEFAULT '';
-- Whoever had not said a country counts as one of the first.
UPDATE users SET countryId = 1 WHERE role = 1 AND countryId = 0;
UPDATE users SET fullPhone = fullPhone(phone, ifnull((SELECT json ->> 'countryPhonePrefix' FROM documents WHERE kind = 'countries' AND documents.id = countryId), '')) WHERE role = 1;
-- Two spellings of one phone may both have had codes and attempts.
UPDATE OR REPLACE codes SET phone = parent.fullPhone FROM users AS parent WHERE role = 1 AND parent.phone = codes.phone;
UPDATE sms SET phone = parent.fullPhone FROM users AS parent WHERE role = 1 AND parent.phone = sms.phone;
UPDATE OR REPLACE attempts SET account = 'phone ' || fullPhone FROM users WHERE role = 1 AND 'phone ' || phone = account;
