-- What was created while its answer got lost was there twice.
CREATE TABLE IF NOT EXISTS creations (
    accountId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, number TEXT NOT NULL, recordId INTEGER NOT NULL, PRIMARY KEY (accountId, number)) WITHOUT ROWID;
PRAGMA user_version = 9;
