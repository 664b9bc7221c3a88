-- Each chapter knew only the last one who had opened it.
CREATE TABLE IF NOT EXISTS openings (
    chapterId INTEGER NOT NULL REFERENCES chapters ON DELETE CASCADE, userId INTEGER NOT NULL, PRIMARY KEY (chapterId, userId)) WITHOUT ROWID;
INSERT INTO openings (chapterId, userId) SELECT id, openedBy FROM chapters WHERE openedBy <> 0;
ALTER TABLE chapters DROP COLUMN openedBy;
