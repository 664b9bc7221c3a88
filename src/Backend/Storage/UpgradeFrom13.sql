-- When exercises were finished, or began anew, stood among the payments as "exercise 601 2026-09-01T08:00:00Z".
CREATE TABLE finishes (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, payment TEXT NOT NULL,
    exerciseId INTEGER NOT NULL, round INTEGER NOT NULL, finishedAt TEXT NOT NULL, PRIMARY KEY (pupilId, payment)) WITHOUT ROWID;
CREATE TABLE rounds (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, exerciseId INTEGER NOT NULL, begunAt TEXT NOT NULL,
    PRIMARY KEY (pupilId, exerciseId, begunAt)) WITHOUT ROWID;
-- Before that only the time was known at which one opens again, and of a deleted one that it had paid.
UPDATE payments SET number = number || ' ' || strftime('%Y-%m-%dT%H:%M:%SZ') WHERE number LIKE 'exercise %' AND number NOT LIKE 'exercise % %';
INSERT INTO payments (pupilId, number, isVoid) SELECT pupilId, 'exercise ' || exerciseId || ' ' || strftime('%Y-%m-%dT%H:%M:%SZ', nextTimeResetAt, '-1 day'), 0 FROM scores
    WHERE nextTimeResetAt <> '' AND NOT EXISTS (SELECT 1 FROM payments WHERE payments.pupilId = scores.pupilId AND number LIKE 'exercise ' || exerciseId || ' %');
CREATE TEMP TABLE notes AS SELECT pupilId, number, isVoid, CAST(substr(number, 10) AS INTEGER) AS exerciseId, '' AS time FROM payments WHERE number LIKE 'exercise %';
UPDATE notes SET time = substr(number, 11 + length(exerciseId));
INSERT INTO rounds SELECT pupilId, exerciseId, time FROM notes WHERE isVoid;
INSERT INTO finishes SELECT pupilId, number, exerciseId,
    1 + (SELECT count(*) FROM rounds WHERE rounds.pupilId = notes.pupilId AND rounds.exerciseId = notes.exerciseId AND begunAt <= time), time FROM notes WHERE NOT isVoid;
-- For which exercise a gain was paid nobody knew: each counts by itself. Its result is known when it comes again.
INSERT INTO finishes SELECT pupilId, number, -row_number() OVER (), 0, '' FROM payments WHERE number NOT LIKE 'exercise %';
-- What had paid, or was void, brings nothing more: it counts as if it had brought all that there is.
INSERT OR IGNORE INTO reports SELECT pupilId, number, 3, 3, 3, 0 FROM payments WHERE isVoid <> (number LIKE 'exercise %');
DROP TABLE notes;
DROP TABLE payments;
-- When an exercise opens again follows from these.
DROP TRIGGER IF EXISTS newScore;
DROP TRIGGER IF EXISTS changedScore;
ALTER TABLE scores DROP COLUMN nextTimeResetAt;
