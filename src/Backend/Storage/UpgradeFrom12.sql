-- Italian mobile numbers with a 0 before them were others than those without.
UPDATE users SET fullPhone = fullPhone(substr(fullPhone, 4), '+39') WHERE role = 1 AND fullPhone LIKE '+3903%';
UPDATE OR REPLACE codes SET phone = fullPhone(substr(phone, 4), '+39') WHERE phone LIKE '+3903%';
UPDATE sms SET phone = fullPhone(substr(phone, 4), '+39') WHERE phone LIKE '+3903%';
UPDATE OR REPLACE attempts SET account = 'phone ' || fullPhone(substr(account, 10), '+39') WHERE account LIKE 'phone +3903%';
-- Nobody looks for digits alone any more.
DROP INDEX IF EXISTS parentDigits;
