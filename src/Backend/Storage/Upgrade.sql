-- From version 2 or 3 to 5.
-- Nobody knows which device showed what, so each one of the parent's goes on from the pupil's own figures.
INSERT INTO holdings (token, pupilId, donutsTold, cakesTold, coinsTold, donutsAhead, cakesAhead, coinsAhead, reportedTime)
SELECT hash, pupilId, donuts + donutsAhead, cakes + cakesAhead, coins + coinsAhead, donutsAhead, cakesAhead, coinsAhead, reportedTime
FROM counters JOIN users ON users.id = pupilId JOIN tokens ON userId = parentId WHERE NOT oneTime;
ALTER TABLE counters DROP COLUMN donutsAhead;
ALTER TABLE counters DROP COLUMN cakesAhead;
ALTER TABLE counters DROP COLUMN coinsAhead;
ALTER TABLE counters DROP COLUMN reportedTime;
ALTER TABLE counters DROP COLUMN lastReport;
ALTER TABLE pets DROP COLUMN level;
ALTER TABLE seenNotifications ADD COLUMN token TEXT NOT NULL DEFAULT '';
-- One absurd result closed all subjects to its pupil.
UPDATE scores SET time = min(time, 86400), attemptTime = min(attemptTime, 86400), totalMistakes = min(totalMistakes, 10000),
    attemptMistakes = min(attemptMistakes, 10000);
-- Codes that were used have become passwords.
UPDATE codes SET code = '' WHERE usedAt <> '';
UPDATE sms SET code = '';
