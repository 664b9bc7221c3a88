ALTER TABLE messages ADD COLUMN author TEXT NOT NULL DEFAULT '';
-- SQLite drops a column only while all views and triggers are valid. After an upgrade from version 15, these triggers use a view that doesn't exist
-- yet. Schema.sql creates them again, and the view "playable" in its new form.
DROP TRIGGER IF EXISTS resultMoved;
DROP TRIGGER IF EXISTS contestStored;
DROP VIEW IF EXISTS playable;
DROP VIEW IF EXISTS written;
ALTER TABLE chapters DROP COLUMN isComingSoon;
ALTER TABLE subjects DROP COLUMN isComingSoon;
-- Store.Upgrade then finds out which questions are complete.
ALTER TABLE questions ADD COLUMN isComplete INTEGER NOT NULL DEFAULT 1;
-- The authoring tool disabled exercises that it took for incomplete. Nobody else has ever disabled one.
UPDATE exercises SET enabled = 1;
