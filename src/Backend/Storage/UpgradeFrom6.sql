-- What was spent could only be seen from a lower count.
CREATE TABLE IF NOT EXISTS spendings (
    id INTEGER PRIMARY KEY AUTOINCREMENT, pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, number TEXT NOT NULL,
    token TEXT NOT NULL, donuts INTEGER NOT NULL, cakes INTEGER NOT NULL, UNIQUE (pupilId, number));
