-- What arrived last was worn, however long ago it had been put on.
ALTER TABLE ownedItems ADD COLUMN decidedAt INTEGER NOT NULL DEFAULT 0;
ALTER TABLE ownedItems ADD COLUMN token TEXT NOT NULL DEFAULT '';
