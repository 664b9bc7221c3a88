-- What was created while its answer got lost was there twice.
CREATE TABLE IF NOT EXISTS creations (
    accountId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, number TEXT NOT NULL, recordId INTEGER NOT NULL, PRIMARY KEY (accountId, number)) WITHOUT ROWID;
-- What pupils had reached was counted anew from their results each time.
INSERT OR IGNORE INTO reached (pupilId) SELECT pupilId FROM counters;
UPDATE scores SET id = id;
UPDATE reached SET olderChapters = (SELECT finishedChapters FROM counters WHERE counters.pupilId = reached.pupilId)
    - (SELECT count(*) FROM finishedChapters WHERE finishedChapters.pupilId = reached.pupilId);
-- The numbers of payments stood among those of reports, and what was taken back before it had come left less than nothing.
INSERT INTO payments (pupilId, number, isVoid) SELECT pupilId, number, 0 FROM reports WHERE donuts + cakes + coins + addedTime = 0;
UPDATE counters SET donuts = max(0, donuts), cakes = max(0, cakes), coins = max(0, coins);
PRAGMA user_version = 9;
