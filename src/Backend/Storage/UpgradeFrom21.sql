ALTER TABLE tokens ADD COLUMN provenAt TEXT NOT NULL DEFAULT '';
-- Control characters in names are replaced by spaces now.
UPDATE users SET fullName = pupilName(fullName) WHERE role IN (1, 2);
