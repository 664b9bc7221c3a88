-- Adds up the stars that pupils have in competitions. The index makes this fast.
DROP INDEX finishesOfDay;
CREATE INDEX finishesOfDay ON finishes (pupilId, finishedAt, exerciseId, stars);
CREATE TABLE contestStars (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, contestId INTEGER NOT NULL, stars INTEGER NOT NULL,
    PRIMARY KEY (pupilId, contestId)) WITHOUT ROWID;
INSERT INTO contestStars SELECT users.id, contests.id,
    (SELECT sum(most) FROM (SELECT max(stars) AS most FROM finishes WHERE pupilId = users.id AND finishedAt BETWEEN firstDay AND lastDay GROUP BY exerciseId))
    FROM users JOIN (SELECT id, json ->> 'startDate' AS firstDay, json ->> 'endDate' || 'Z' AS lastDay FROM documents WHERE kind = 'competitions') AS contests
    WHERE EXISTS (SELECT 1 FROM finishes WHERE pupilId = users.id AND finishedAt BETWEEN firstDay AND lastDay);
