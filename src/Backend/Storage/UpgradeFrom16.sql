-- Schema.sql creates these again in their new form. After an upgrade from version 15, some don't exist yet.
DROP VIEW IF EXISTS countedStars;
DROP TRIGGER IF EXISTS resultStored;
DROP INDEX IF EXISTS finishesOfExercise;
ALTER TABLE codes ADD COLUMN isTold INTEGER NOT NULL DEFAULT 1;
CREATE TABLE examTypes (chapterTypeId INTEGER PRIMARY KEY, chapterTime INTEGER NOT NULL);
INSERT OR REPLACE INTO examTypes SELECT chapterTypeId, chapterTime FROM chapters WHERE chapterCategory = 2 ORDER BY id;
CREATE TABLE deletedExercises (id INTEGER PRIMARY KEY);
INSERT OR IGNORE INTO deletedExercises SELECT exerciseId FROM (SELECT exerciseId FROM finishes UNION SELECT exerciseId FROM scores) WHERE exerciseId NOT IN (SELECT id FROM exercises);
-- Other families see the names and avatars of pupils in competitions, so both follow the rules for new ones. The gender is also the id of its avatar.
UPDATE users SET fullName = pupilName(fullName) WHERE role = 2;
UPDATE users SET avatarId = gender WHERE role = 2 AND avatarId NOT IN (SELECT id FROM icons WHERE family = 'avatars');
