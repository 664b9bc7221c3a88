-- Schema.sql creates this index again in its new form. After an upgrade from version 15 or 16, it doesn't exist yet.
DROP INDEX IF EXISTS finishesByStars;
