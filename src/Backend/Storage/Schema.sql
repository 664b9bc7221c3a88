-- This script also runs after the upgrade scripts on a database of an earlier version. Tables and indexes that exist stay as they are.
-- Times are stored as texts like 2026-09-01T08:00:00Z, so that they sort in the right order; '' means no time.
-- All ids use AUTOINCREMENT, so that the id of a deleted row is never used again.

-- Parents, pupils, staff and support share one sequence of ids, because the chat identifies senders only by their id.
-- phone: the number as the family typed it. fullPhone: its international form, by which phones are compared, also in codes and attempts.
CREATE TABLE IF NOT EXISTS users (
    id INTEGER PRIMARY KEY AUTOINCREMENT, role INTEGER NOT NULL,
    fullName TEXT NOT NULL, firstName TEXT NOT NULL, lastName TEXT NOT NULL, username TEXT NOT NULL,
    phone TEXT NOT NULL, email TEXT NOT NULL, address TEXT NOT NULL, stateId INTEGER NOT NULL, countryId INTEGER NOT NULL,
    verified INTEGER NOT NULL, verifiedAt TEXT NOT NULL, fixStudents INTEGER NOT NULL,
    gender INTEGER NOT NULL, birthDate TEXT NOT NULL, school TEXT NOT NULL,
    parentId INTEGER NOT NULL, levelId INTEGER NOT NULL, avatarId INTEGER NOT NULL, tumboId INTEGER NOT NULL,
    yearChosenAt TEXT NOT NULL, relatedStudentId INTEGER NOT NULL,
    password TEXT NOT NULL DEFAULT '', createdAt TEXT NOT NULL DEFAULT '', fullPhone TEXT NOT NULL DEFAULT '');
CREATE UNIQUE INDEX IF NOT EXISTS parentPhones ON users (fullPhone) WHERE role = 1;
CREATE UNIQUE INDEX IF NOT EXISTS staffNames ON users (username) WHERE role = 3;
CREATE INDEX IF NOT EXISTS pupilsOfParent ON users (parentId);

-- Only the hash of a token is stored. A one-time token is deleted when it is used. provenAt: when a code for the account was typed on this sign-in.
CREATE TABLE IF NOT EXISTS tokens (
    hash TEXT PRIMARY KEY, userId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE,
    oneTime INTEGER NOT NULL, usedAt TEXT NOT NULL, currentPupil INTEGER NOT NULL DEFAULT 0, provenAt TEXT NOT NULL DEFAULT '') WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS tokensOfUser ON tokens (userId);

CREATE TABLE IF NOT EXISTS attempts (account TEXT PRIMARY KEY, wrong INTEGER NOT NULL, since TEXT NOT NULL) WITHOUT ROWID;
-- The devices on which each user signed in last, by the hash of their number, with the wrong passwords since. Their rowids have the order of the sign-ins.
CREATE TABLE IF NOT EXISTS knownDevices (
    userId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, device TEXT NOT NULL, wrong INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (userId, device));
-- isTold: 0 until the administrator of a common back-end has read the code out. Until then it is refused. 2: the code was sent by text message.
CREATE TABLE IF NOT EXISTS codes (
    phone TEXT NOT NULL, purpose TEXT NOT NULL, code TEXT NOT NULL, sentAt TEXT NOT NULL,
    wrong INTEGER NOT NULL DEFAULT 0, usedAt TEXT NOT NULL DEFAULT '', isTold INTEGER NOT NULL DEFAULT 1, PRIMARY KEY (phone, purpose)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS sms (id INTEGER PRIMARY KEY AUTOINCREMENT, phone TEXT NOT NULL, purpose TEXT NOT NULL, code TEXT NOT NULL, sentAt TEXT NOT NULL);
CREATE INDEX IF NOT EXISTS smsOfPhone ON sms (phone, sentAt);

-- One row that identifies the version of the course from which the lessons come.
CREATE TABLE IF NOT EXISTS course (stamp TEXT NOT NULL, edition INTEGER NOT NULL);
-- The hashes of the levels, subjects and chapters that came with the course. A record with another hash was changed by an author.
CREATE TABLE IF NOT EXISTS shipped (kind TEXT NOT NULL, id INTEGER NOT NULL, print TEXT NOT NULL, PRIMARY KEY (kind, id, print)) WITHOUT ROWID;

CREATE TABLE IF NOT EXISTS levels (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT NOT NULL, [index] INTEGER NOT NULL, isDev INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS subjects (
    id INTEGER PRIMARY KEY AUTOINCREMENT, [index] INTEGER NOT NULL, title TEXT NOT NULL, description TEXT NOT NULL, iconId INTEGER NOT NULL,
    language INTEGER NOT NULL, isLanguage INTEGER NOT NULL, isSpecial INTEGER NOT NULL, rewardType INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS levelSubjects (
    levelId INTEGER NOT NULL REFERENCES levels, subjectId INTEGER NOT NULL REFERENCES subjects, PRIMARY KEY (levelId, subjectId)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS chapterTypes (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT NOT NULL, [index] INTEGER NOT NULL, description TEXT NOT NULL DEFAULT '');
CREATE TABLE IF NOT EXISTS chapters (
    id INTEGER PRIMARY KEY AUTOINCREMENT, [index] INTEGER NOT NULL, subjectId INTEGER NOT NULL REFERENCES subjects, levelId INTEGER NOT NULL REFERENCES levels,
    chapterTypeId INTEGER NOT NULL REFERENCES chapterTypes, iconId INTEGER NOT NULL,
    title TEXT NOT NULL, longTitle TEXT NOT NULL, description TEXT NOT NULL, chapterCategory INTEGER NOT NULL, chapterTime INTEGER NOT NULL,
    isUnlocked INTEGER NOT NULL);
CREATE INDEX IF NOT EXISTS chaptersOfSubject ON chapters (subjectId, levelId);
-- The chapter types in which the course has exams, with the time of the last one. Chapters that are created there or moved there become exams.
CREATE TABLE IF NOT EXISTS examTypes (chapterTypeId INTEGER PRIMARY KEY, chapterTime INTEGER NOT NULL);
-- The authors who have a chapter open in the authoring tool.
CREATE TABLE IF NOT EXISTS openings (
    chapterId INTEGER NOT NULL REFERENCES chapters ON DELETE CASCADE, userId INTEGER NOT NULL, heardAt TEXT NOT NULL,
    PRIMARY KEY (chapterId, userId)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS exercises (
    id INTEGER PRIMARY KEY AUTOINCREMENT, chapterId INTEGER NOT NULL REFERENCES chapters ON DELETE CASCADE,
    title TEXT NOT NULL, [index] INTEGER NOT NULL, enabled INTEGER NOT NULL, scoreId INTEGER NOT NULL);
CREATE INDEX IF NOT EXISTS exercisesOfChapter ON exercises (chapterId);
-- Results of a deleted exercise may still arrive, and count.
CREATE TABLE IF NOT EXISTS deletedExercises (id INTEGER PRIMARY KEY);
CREATE TRIGGER IF NOT EXISTS exerciseDeleted AFTER DELETE ON exercises BEGIN
    INSERT OR IGNORE INTO deletedExercises VALUES (OLD.id);
END;
-- isComplete: whether pupils can play and solve the question. Judge.cs updates it after each change.
CREATE TABLE IF NOT EXISTS questions (
    id INTEGER PRIMARY KEY AUTOINCREMENT, exerciseId INTEGER NOT NULL REFERENCES exercises ON DELETE CASCADE,
    [index] INTEGER NOT NULL, templateId INTEGER NOT NULL, languageId INTEGER NOT NULL,
    mainQuestion TEXT NOT NULL, subQuestion TEXT NOT NULL, hint TEXT NOT NULL, successMessage TEXT NOT NULL, fontFamily TEXT NOT NULL,
    mainQuestionVocalId INTEGER NOT NULL, subQuestionVocalId INTEGER NOT NULL, successVocalId INTEGER NOT NULL, successIconId INTEGER NOT NULL,
    time INTEGER NOT NULL, timerType INTEGER NOT NULL, points INTEGER NOT NULL,
    useMathExpressions INTEGER NOT NULL, isAutoPlay INTEGER NOT NULL, skipFixingData INTEGER NOT NULL,
    difficultyLevel TEXT NOT NULL, additionalData TEXT NOT NULL, srtUrl TEXT NOT NULL, pdfUrl TEXT NOT NULL,
    isComplete INTEGER NOT NULL DEFAULT 1);
CREATE INDEX IF NOT EXISTS questionsOfExercise ON questions (exerciseId);
CREATE TABLE IF NOT EXISTS fields (
    id INTEGER PRIMARY KEY AUTOINCREMENT, questionId INTEGER NOT NULL REFERENCES questions ON DELETE CASCADE,
    parentId INTEGER NOT NULL, isParent INTEGER NOT NULL, isChild INTEGER NOT NULL,
    textA TEXT NOT NULL, textB TEXT NOT NULL, iconA INTEGER NOT NULL, iconB INTEGER NOT NULL, toggleA INTEGER NOT NULL, toggleB INTEGER NOT NULL,
    [index] INTEGER NOT NULL, type TEXT NOT NULL, xPos REAL NOT NULL, yPos REAL NOT NULL, groupId TEXT NOT NULL,
    textAVocal INTEGER NOT NULL, textBVocal INTEGER NOT NULL, fontFamily TEXT NOT NULL, audioData TEXT NOT NULL, additionalData TEXT NOT NULL);
CREATE INDEX IF NOT EXISTS fieldsOfQuestion ON fields (questionId);
CREATE TABLE IF NOT EXISTS situations (
    id INTEGER PRIMARY KEY AUTOINCREMENT, questionId INTEGER NOT NULL UNIQUE REFERENCES questions ON DELETE CASCADE,
    title TEXT NOT NULL, text TEXT NOT NULL, iconId INTEGER NOT NULL, vocalTitleId INTEGER NOT NULL, vocalNameId INTEGER NOT NULL, elements INTEGER NOT NULL,
    isText INTEGER NOT NULL, hasIcon INTEGER NOT NULL, hasText INTEGER NOT NULL, hasAudio INTEGER NOT NULL, isMathematical INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS labels (
    id INTEGER PRIMARY KEY AUTOINCREMENT, levelId INTEGER NOT NULL, subjectId INTEGER NOT NULL, label TEXT NOT NULL, UNIQUE (levelId, subjectId, label));
CREATE TABLE IF NOT EXISTS questionLabels (
    questionId INTEGER NOT NULL REFERENCES questions ON DELETE CASCADE, labelId INTEGER NOT NULL REFERENCES labels ON DELETE CASCADE,
    PRIMARY KEY (questionId, labelId)) WITHOUT ROWID;

CREATE TABLE IF NOT EXISTS icons (
    id INTEGER PRIMARY KEY AUTOINCREMENT, [index] INTEGER NOT NULL, name TEXT NOT NULL, atlasReference TEXT NOT NULL,
    family TEXT NOT NULL, category INTEGER NOT NULL, requirementType INTEGER NOT NULL, requiredAmount INTEGER NOT NULL, addedAt TEXT NOT NULL DEFAULT '', picture TEXT NOT NULL DEFAULT '');
CREATE TABLE IF NOT EXISTS clips (
    id INTEGER PRIMARY KEY AUTOINCREMENT, text TEXT NOT NULL, [index] INTEGER NOT NULL, name TEXT NOT NULL, reference TEXT NOT NULL,
    categoryId INTEGER NOT NULL, categoryName TEXT NOT NULL);

-- Records that are stored whole, as JSON: countries, languages, rewards, pet items, competitions, notifications, settings.
CREATE TABLE IF NOT EXISTS documents (kind TEXT NOT NULL, id INTEGER NOT NULL, json TEXT NOT NULL, PRIMARY KEY (kind, id)) WITHOUT ROWID;

-- Names that pupils read outside the lessons, in the languages of the program.
CREATE TABLE IF NOT EXISTS translations (text TEXT PRIMARY KEY, ar TEXT NOT NULL, fr TEXT NOT NULL, en TEXT NOT NULL) WITHOUT ROWID;

-- Results stay when their exercise is deleted, so exerciseId is no foreign key.
CREATE TABLE IF NOT EXISTS scores (
    id INTEGER PRIMARY KEY AUTOINCREMENT, pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, exerciseId INTEGER NOT NULL,
    time INTEGER NOT NULL, isDone INTEGER NOT NULL, totalMistakes INTEGER NOT NULL, stars INTEGER NOT NULL, canUpdate INTEGER NOT NULL,
    attemptTime INTEGER NOT NULL, attemptMistakes INTEGER NOT NULL, initialStatus INTEGER NOT NULL,
    UNIQUE (pupilId, exerciseId));
CREATE INDEX IF NOT EXISTS scoresOfExercise ON scores (exerciseId);

-- Every result that finished an exercise: see Finishes.cs. These rows stay when an exam is restarted or an exercise is deleted, so they
-- show what a pupil has ever reached. payment: the number of the gain that was paid for the result (in reports),
-- or "read" and the exercise if it was only read.
-- round: the chapter's round, from 1, or 0 for a sample result. questions: the number of questions in the exercise.
CREATE TABLE IF NOT EXISTS finishes (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, payment TEXT NOT NULL,
    exerciseId INTEGER NOT NULL, round INTEGER NOT NULL, finishedAt TEXT NOT NULL,
    stars INTEGER NOT NULL, questions INTEGER NOT NULL, PRIMARY KEY (pupilId, payment)) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS finishesOfRound ON finishes (pupilId, exerciseId, round, finishedAt);
CREATE INDEX IF NOT EXISTS finishesByStars ON finishes (pupilId, exerciseId, stars, finishedAt, questions);
CREATE INDEX IF NOT EXISTS finishesOfDay ON finishes (pupilId, finishedAt, exerciseId, stars);
-- The times at which exercises were restarted together with their chapter.
CREATE TABLE IF NOT EXISTS rounds (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, exerciseId INTEGER NOT NULL, begunAt TEXT NOT NULL,
    PRIMARY KEY (pupilId, exerciseId, begunAt)) WITHOUT ROWID;

CREATE TABLE IF NOT EXISTS finishedChapters (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, chapterId INTEGER NOT NULL, PRIMARY KEY (pupilId, chapterId)) WITHOUT ROWID;
-- The stars of each pupil in each competition: the best result of each exercise that the pupil finished on its days. Adding them up for all
-- pupils takes seconds, so the sums are stored, and the triggers below update them. No trigger is needed when results are deleted, because
-- that happens only together with their pupil.
CREATE TABLE IF NOT EXISTS contestStars (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, contestId INTEGER NOT NULL, stars INTEGER NOT NULL,
    PRIMARY KEY (pupilId, contestId)) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS starsOfContest ON contestStars (contestId, stars);
-- Views and triggers don't use the operator ->>, because the sqlite3 of some servers couldn't open the database then.
CREATE VIEW IF NOT EXISTS contestDays AS SELECT id, json_extract(json, '$.startDate') AS firstDay, json_extract(json, '$.endDate') || 'Z' AS lastDay
    FROM documents WHERE kind = 'competitions';
-- Computes the rows of contestStars. It is fast only for a single pupil.
CREATE VIEW IF NOT EXISTS countedStars AS SELECT users.id AS pupilId, contestDays.id AS contestId,
    (SELECT sum(most) FROM (SELECT max(stars) AS most FROM finishes WHERE pupilId = users.id AND finishedAt BETWEEN firstDay AND lastDay GROUP BY exerciseId)) AS stars
    FROM users JOIN contestDays WHERE EXISTS (SELECT 1 FROM finishes WHERE pupilId = users.id AND finishedAt BETWEEN firstDay AND lastDay);
-- Adds the stars by which the new result is better than all others of its exercise. The row is inserted with 0 stars and then updated, because
-- INSERT OR IGNORE, with which results are stored, also applies to the statements of this trigger.
CREATE TRIGGER IF NOT EXISTS resultStored AFTER INSERT ON finishes BEGIN
    INSERT OR IGNORE INTO contestStars SELECT NEW.pupilId, id, 0 FROM contestDays WHERE NEW.finishedAt BETWEEN firstDay AND lastDay;
    UPDATE contestStars SET stars = stars + max(0, NEW.stars - best) FROM (SELECT id, (SELECT ifnull(max(value), 0) FROM json_each('[1,2,3]')
        WHERE EXISTS (SELECT 1 FROM finishes WHERE pupilId = NEW.pupilId AND exerciseId = NEW.exerciseId AND stars = value
            AND finishedAt BETWEEN firstDay AND lastDay AND payment <> NEW.payment)) AS best
        FROM contestDays WHERE NEW.finishedAt BETWEEN firstDay AND lastDay) AS counted WHERE pupilId = NEW.pupilId AND contestId = counted.id;
END;
CREATE TRIGGER IF NOT EXISTS resultMoved AFTER UPDATE OF finishedAt ON finishes BEGIN
    DELETE FROM contestStars WHERE pupilId = NEW.pupilId;
    INSERT INTO contestStars SELECT * FROM countedStars WHERE pupilId = NEW.pupilId;
END;
CREATE TRIGGER IF NOT EXISTS contestStored AFTER INSERT ON documents WHEN NEW.kind = 'competitions' BEGIN
    DELETE FROM contestStars WHERE contestId = NEW.id;
    INSERT INTO contestStars SELECT * FROM countedStars WHERE contestId = NEW.id;
END;
-- A pupil's result in a competition that has ended, as JSON.
CREATE TABLE IF NOT EXISTS contestResults (
    contestId INTEGER NOT NULL, pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, result TEXT NOT NULL,
    PRIMARY KEY (contestId, pupilId)) WITHOUT ROWID;

CREATE TABLE IF NOT EXISTS counters (
    pupilId INTEGER PRIMARY KEY REFERENCES users ON DELETE CASCADE,
    totalTime INTEGER NOT NULL DEFAULT 0, longestSessionTime INTEGER NOT NULL DEFAULT 0,
    bestExerciseCombo INTEGER NOT NULL DEFAULT 0, bestQuestionCombo INTEGER NOT NULL DEFAULT 0,
    donuts INTEGER NOT NULL DEFAULT 0, cakes INTEGER NOT NULL DEFAULT 0, coins INTEGER NOT NULL DEFAULT 0);
-- What pupils have earned on their devices. Each gain has a unique number.
CREATE TABLE IF NOT EXISTS reports (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, number TEXT NOT NULL,
    donuts INTEGER NOT NULL, cakes INTEGER NOT NULL, coins INTEGER NOT NULL,
    PRIMARY KEY (pupilId, number)) WITHOUT ROWID;
-- What pupils have spent on their devices. Each row is a running total with a unique number; only a device's latest total still grows.
CREATE TABLE IF NOT EXISTS spendings (
    id INTEGER PRIMARY KEY AUTOINCREMENT, pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, number TEXT NOT NULL,
    token TEXT NOT NULL, donuts INTEGER NOT NULL, cakes INTEGER NOT NULL, UNIQUE (pupilId, number));
CREATE INDEX IF NOT EXISTS spendingsOfDevice ON spendings (pupilId, token);
CREATE TABLE IF NOT EXISTS pets (
    pupilId INTEGER PRIMARY KEY REFERENCES users ON DELETE CASCADE,
    happiness REAL NOT NULL DEFAULT 80, energy REAL NOT NULL DEFAULT 80);
-- place: the order in which worn items were put on, 0 if not worn. decidedAt: the time of this choice, in ticks, because two devices may send
-- changes shortly after each other. token: the device on which the pupil made the choice.
CREATE TABLE IF NOT EXISTS ownedItems (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, itemId INTEGER NOT NULL,
    place INTEGER NOT NULL DEFAULT 0, decidedAt INTEGER NOT NULL DEFAULT 0, token TEXT NOT NULL DEFAULT '', PRIMARY KEY (pupilId, itemId)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS pupilRewards (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, rewardId INTEGER NOT NULL,
    isCollected INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (pupilId, rewardId)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS seenNotifications (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, notificationId INTEGER NOT NULL,
    device TEXT NOT NULL, PRIMARY KEY (pupilId, notificationId)) WITHOUT ROWID; -- device: the one that reported the notification first

CREATE TABLE IF NOT EXISTS logs (
    id INTEGER PRIMARY KEY AUTOINCREMENT, userId INTEGER NOT NULL, studentId INTEGER NOT NULL, record TEXT NOT NULL, UNIQUE (userId, studentId, record));
CREATE INDEX IF NOT EXISTS logsOfUser ON logs (userId);
CREATE TABLE IF NOT EXISTS outages (id INTEGER PRIMARY KEY AUTOINCREMENT, userId INTEGER NOT NULL, reportedAt TEXT NOT NULL);
-- The tokens under which devices receive push messages.
CREATE TABLE IF NOT EXISTS pushTokens (token TEXT PRIMARY KEY, userId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE) WITHOUT ROWID;

-- A conversation belongs to a user or, before the sign-in, to a device.
CREATE TABLE IF NOT EXISTS conversations (
    id INTEGER PRIMARY KEY AUTOINCREMENT, userId INTEGER UNIQUE REFERENCES users ON DELETE CASCADE, deviceId TEXT UNIQUE, roomId INTEGER NOT NULL);
CREATE INDEX IF NOT EXISTS conversationsOfRoom ON conversations (roomId);
-- author: the username of the teacher who wrote this answer. It is a text, because the accounts of former teachers are deleted.
CREATE TABLE IF NOT EXISTS messages (
    id INTEGER PRIMARY KEY AUTOINCREMENT, conversationId INTEGER NOT NULL REFERENCES conversations ON DELETE CASCADE,
    fromSupport INTEGER NOT NULL, message TEXT NOT NULL, sentAt TEXT NOT NULL, seenAt TEXT NOT NULL, author TEXT NOT NULL DEFAULT '');
CREATE INDEX IF NOT EXISTS messagesOfConversation ON messages (conversationId);
-- A family's message waits for an answer while its seenAt is empty.
CREATE INDEX IF NOT EXISTS waitingMessages ON messages (conversationId) WHERE NOT fromSupport AND seenAt = '';
-- The numbers that devices give to their messages, so that a message that is sent twice is stored once.
CREATE TABLE IF NOT EXISTS arrivals (
    conversationId INTEGER NOT NULL REFERENCES conversations ON DELETE CASCADE, number TEXT NOT NULL, PRIMARY KEY (conversationId, number)) WITHOUT ROWID;

-- The numbers that devices give to new records. If a response gets lost and the request is repeated, the record isn't created again.
CREATE TABLE IF NOT EXISTS creations (
    accountId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, number TEXT NOT NULL, recordId INTEGER NOT NULL, PRIMARY KEY (accountId, number)) WITHOUT ROWID;

-- The exercises that pupils can see.
CREATE VIEW IF NOT EXISTS playable AS SELECT * FROM exercises
    WHERE enabled AND EXISTS (SELECT 1 FROM questions WHERE exerciseId = exercises.id AND isComplete);
