PRAGMA foreign_keys = OFF;
BEGIN;
CREATE TABLE users (
    id INTEGER PRIMARY KEY AUTOINCREMENT, role INTEGER NOT NULL,
    fullName TEXT NOT NULL, firstName TEXT NOT NULL, lastName TEXT NOT NULL, username TEXT NOT NULL,
    phone TEXT NOT NULL, email TEXT NOT NULL, address TEXT NOT NULL, stateId INTEGER NOT NULL, countryId INTEGER NOT NULL,
    verified INTEGER NOT NULL, verifiedAt TEXT NOT NULL, fixStudents INTEGER NOT NULL,
    gender INTEGER NOT NULL, birthDate TEXT NOT NULL, school TEXT NOT NULL,
    parentId INTEGER NOT NULL, levelId INTEGER NOT NULL, avatarId INTEGER NOT NULL, tumboId INTEGER NOT NULL,
    yearChosenAt TEXT NOT NULL, relatedStudentId INTEGER NOT NULL,
    password TEXT NOT NULL DEFAULT '', createdAt TEXT NOT NULL DEFAULT '', fullPhone TEXT NOT NULL DEFAULT '');
INSERT INTO users VALUES(1001,1,'Salma Haddad','','','','20000001','salma@example.org','',0,1,1,'2027-01-02T02:48:34Z',0,2,'','',0,0,0,0,'',0,'100000.XhyTo453Dx0q+RUyCduN8A==.r2qr0wDFsbBSsPSZmde93nyzLbX1qdxX5yjy8ktozDw=','2027-01-02T02:48:34Z','+21620000001');
INSERT INTO users VALUES(1002,2,'Adam Haddad','','','','','','',0,0,0,'',0,1,'2016-03-09','Jasmine School',1001,5,1,3,'2027-01-02T02:48:34Z',0,'','2027-01-02T02:48:34Z','');
INSERT INTO users VALUES(1003,2,'Lina Haddad','','','','','','',0,0,0,'',0,2,'2018-11-20','Jasmine School',1001,3,2,1,'2027-01-02T02:48:34Z',0,'','2027-01-02T02:48:34Z','');
INSERT INTO users VALUES(1004,1,'Karim Mansour','','','','20000002','','',0,1,0,'',0,1,'','',0,0,0,0,'',0,'100000.XhyTo453Dx0q+RUyCduN8A==.r2qr0wDFsbBSsPSZmde93nyzLbX1qdxX5yjy8ktozDw=','2027-01-02T02:48:34Z','+21620000002');
INSERT INTO users VALUES(1005,2,'Yasmine Mansour','','','','','','',0,0,0,'',0,2,'2017-05-14','',1004,5,2,2,'2027-01-02T02:48:34Z',0,'','2027-01-02T02:48:34Z','');
INSERT INTO users VALUES(1006,1,'Nadia Trabelsi','','','','20000003','','',0,1,1,'2027-01-02T02:48:34Z',1,2,'','',0,0,0,0,'',0,'100000.XhyTo453Dx0q+RUyCduN8A==.r2qr0wDFsbBSsPSZmde93nyzLbX1qdxX5yjy8ktozDw=','2027-01-02T02:48:34Z','+21620000003');
INSERT INTO users VALUES(1007,2,'Omar Trabelsi','','','','','','',0,0,0,'',0,1,'2015-09-01','',1006,5,1,5,'2027-01-02T02:48:34Z',0,'','2027-01-02T02:48:34Z','');
INSERT INTO users VALUES(1008,2,'','','','','','','',0,0,0,'',0,2,'','',1006,3,2,0,'2027-01-02T02:48:34Z',0,'','2027-01-02T02:48:34Z','');
INSERT INTO users VALUES(1009,4,'Support','','','','','','',0,0,0,'',0,0,'','',0,0,0,0,'',0,'','2027-01-02T02:48:34Z','');
INSERT INTO users VALUES(1010,3,'Course Editor','','','editor','','','',0,0,0,'',0,0,'','',0,0,0,0,'',0,'100000.LURtEO9s+3gPgtDG4grkhQ==.HTPeE5eCau5ddGK3h2j1n9FwN/APiNcAglMwauaT1Mw=','','');
DELETE FROM sqlite_sequence;
INSERT INTO sqlite_sequence VALUES('levels',99);
INSERT INTO sqlite_sequence VALUES('subjects',99);
INSERT INTO sqlite_sequence VALUES('chapterTypes',2);
INSERT INTO sqlite_sequence VALUES('labels',999);
INSERT INTO sqlite_sequence VALUES('chapters',999);
INSERT INTO sqlite_sequence VALUES('exercises',99999);
INSERT INTO sqlite_sequence VALUES('questions',9999999);
INSERT INTO sqlite_sequence VALUES('fields',999999999);
INSERT INTO sqlite_sequence VALUES('situations',9999999);
INSERT INTO sqlite_sequence VALUES('icons',501);
INSERT INTO sqlite_sequence VALUES('clips',205);
INSERT INTO sqlite_sequence VALUES('users',1010);
INSERT INTO sqlite_sequence VALUES('scores',8);
INSERT INTO sqlite_sequence VALUES('spendings',1);
INSERT INTO sqlite_sequence VALUES('conversations',1);
INSERT INTO sqlite_sequence VALUES('messages',1);
CREATE TABLE tokens (
    hash TEXT PRIMARY KEY, userId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE,
    oneTime INTEGER NOT NULL, usedAt TEXT NOT NULL, currentPupil INTEGER NOT NULL DEFAULT 0, provenAt TEXT NOT NULL DEFAULT '') WITHOUT ROWID;
INSERT INTO tokens VALUES('9C9B0D150A4FECD6543FB69201EE928E4545458D96A7E0F5276683C23EECAF6A',1001,0,'2027-01-03T12:00:00Z',0,'');
INSERT INTO tokens VALUES('BB19FFA6B00597FC7FAD9A0191E9B2EA4764AB13837BA018C001D486F2D9DE94',1010,0,'2027-01-03T12:00:00Z',0,'');
CREATE TABLE attempts (account TEXT PRIMARY KEY, wrong INTEGER NOT NULL, since TEXT NOT NULL) WITHOUT ROWID;
CREATE TABLE knownDevices (
    userId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, device TEXT NOT NULL, wrong INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (userId, device));
CREATE TABLE codes (
    phone TEXT NOT NULL, purpose TEXT NOT NULL, code TEXT NOT NULL, sentAt TEXT NOT NULL,
    wrong INTEGER NOT NULL DEFAULT 0, usedAt TEXT NOT NULL DEFAULT '', isTold INTEGER NOT NULL DEFAULT 1, PRIMARY KEY (phone, purpose)) WITHOUT ROWID;
CREATE TABLE sms (id INTEGER PRIMARY KEY AUTOINCREMENT, phone TEXT NOT NULL, purpose TEXT NOT NULL, code TEXT NOT NULL, sentAt TEXT NOT NULL);
CREATE TABLE course (stamp TEXT NOT NULL, edition INTEGER NOT NULL);
INSERT INTO course VALUES('',0);
CREATE TABLE shipped (kind TEXT NOT NULL, id INTEGER NOT NULL, print TEXT NOT NULL, PRIMARY KEY (kind, id, print)) WITHOUT ROWID;
INSERT INTO shipped VALUES('chapters',301,'9b325b27104c');
INSERT INTO shipped VALUES('chapters',302,'e25678974586');
INSERT INTO shipped VALUES('chapters',303,'bb1a1427de5d');
INSERT INTO shipped VALUES('levels',3,'499cfd862e86');
INSERT INTO shipped VALUES('levels',5,'033e208c08f6');
INSERT INTO shipped VALUES('levels',9,'312250574bcb');
INSERT INTO shipped VALUES('subjects',1,'117d50423ec6');
INSERT INTO shipped VALUES('subjects',10,'6fe3b641d051');
CREATE TABLE levels (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT NOT NULL, [index] INTEGER NOT NULL, isDev INTEGER NOT NULL);
INSERT INTO levels VALUES(3,'Year 3',3,0);
INSERT INTO levels VALUES(5,'Year 5',5,0);
INSERT INTO levels VALUES(9,'Trial year',9,1);
CREATE TABLE subjects (
    id INTEGER PRIMARY KEY AUTOINCREMENT, [index] INTEGER NOT NULL, title TEXT NOT NULL, description TEXT NOT NULL, iconId INTEGER NOT NULL,
    language INTEGER NOT NULL, isLanguage INTEGER NOT NULL, isSpecial INTEGER NOT NULL, rewardType INTEGER NOT NULL);
INSERT INTO subjects VALUES(1,2,'العربية','',-1,1,1,0,2);
INSERT INTO subjects VALUES(10,1,'English','',301,10,1,0,2);
CREATE TABLE levelSubjects (
    levelId INTEGER NOT NULL REFERENCES levels, subjectId INTEGER NOT NULL REFERENCES subjects, PRIMARY KEY (levelId, subjectId)) WITHOUT ROWID;
INSERT INTO levelSubjects VALUES(3,10);
INSERT INTO levelSubjects VALUES(5,1);
INSERT INTO levelSubjects VALUES(5,10);
CREATE TABLE chapterTypes (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT NOT NULL, [index] INTEGER NOT NULL, description TEXT NOT NULL DEFAULT '');
INSERT INTO chapterTypes VALUES(1,'Lessons',1,'');
INSERT INTO chapterTypes VALUES(2,'Exams',2,'');
CREATE TABLE chapters (
    id INTEGER PRIMARY KEY AUTOINCREMENT, [index] INTEGER NOT NULL, subjectId INTEGER NOT NULL REFERENCES subjects, levelId INTEGER NOT NULL REFERENCES levels,
    chapterTypeId INTEGER NOT NULL REFERENCES chapterTypes, iconId INTEGER NOT NULL,
    title TEXT NOT NULL, longTitle TEXT NOT NULL, description TEXT NOT NULL, chapterCategory INTEGER NOT NULL, chapterTime INTEGER NOT NULL,
    isUnlocked INTEGER NOT NULL);
INSERT INTO chapters VALUES(301,1,10,5,1,302,'At home','At home','',1,0,1);
INSERT INTO chapters VALUES(302,1,10,5,2,-1,'Exam','Exam','',2,600,1);
INSERT INTO chapters VALUES(303,2,10,3,1,-1,'Locked','Locked','',1,0,0);
CREATE TABLE examTypes (chapterTypeId INTEGER PRIMARY KEY, chapterTime INTEGER NOT NULL);
INSERT INTO examTypes VALUES(2,600);
CREATE TABLE openings (
    chapterId INTEGER NOT NULL REFERENCES chapters ON DELETE CASCADE, userId INTEGER NOT NULL, heardAt TEXT NOT NULL,
    PRIMARY KEY (chapterId, userId)) WITHOUT ROWID;
CREATE TABLE exercises (
    id INTEGER PRIMARY KEY AUTOINCREMENT, chapterId INTEGER NOT NULL REFERENCES chapters ON DELETE CASCADE,
    title TEXT NOT NULL, [index] INTEGER NOT NULL, enabled INTEGER NOT NULL, scoreId INTEGER NOT NULL);
INSERT INTO exercises VALUES(601,301,'Words',0,1,0);
INSERT INTO exercises VALUES(602,301,'Order',1,1,0);
INSERT INTO exercises VALUES(603,301,'Still empty',2,1,0);
INSERT INTO exercises VALUES(604,301,'Switched off',3,0,0);
INSERT INTO exercises VALUES(611,302,'Paper',0,1,0);
CREATE TABLE deletedExercises (id INTEGER PRIMARY KEY);
CREATE TABLE questions (
    id INTEGER PRIMARY KEY AUTOINCREMENT, exerciseId INTEGER NOT NULL REFERENCES exercises ON DELETE CASCADE,
    [index] INTEGER NOT NULL, templateId INTEGER NOT NULL, languageId INTEGER NOT NULL,
    mainQuestion TEXT NOT NULL, subQuestion TEXT NOT NULL, hint TEXT NOT NULL, successMessage TEXT NOT NULL, fontFamily TEXT NOT NULL,
    mainQuestionVocalId INTEGER NOT NULL, subQuestionVocalId INTEGER NOT NULL, successVocalId INTEGER NOT NULL, successIconId INTEGER NOT NULL,
    time INTEGER NOT NULL, timerType INTEGER NOT NULL, points INTEGER NOT NULL,
    useMathExpressions INTEGER NOT NULL, isAutoPlay INTEGER NOT NULL, skipFixingData INTEGER NOT NULL,
    difficultyLevel TEXT NOT NULL, additionalData TEXT NOT NULL, srtUrl TEXT NOT NULL, pdfUrl TEXT NOT NULL,
    isComplete INTEGER NOT NULL DEFAULT 1);
INSERT INTO questions VALUES(701,601,1,1,10,'Which sentence is true?','','','','',205,0,0,0,20,2,0,0,0,0,'easy','','','',1);
INSERT INTO questions VALUES(702,602,1,6,10,'Who says what?','','Listen to them.','','',0,0,0,0,0,0,0,0,0,0,'medium','','','',0);
INSERT INTO questions VALUES(704,604,1,1,1,'','','','','',0,0,0,0,0,0,0,0,0,0,'medium','','','',1);
INSERT INTO questions VALUES(711,611,1,39,10,'','','','','',0,0,0,0,0,0,0,0,0,0,'medium','','{res}/story.srt','',1);
CREATE TABLE fields (
    id INTEGER PRIMARY KEY AUTOINCREMENT, questionId INTEGER NOT NULL REFERENCES questions ON DELETE CASCADE,
    parentId INTEGER NOT NULL, isParent INTEGER NOT NULL, isChild INTEGER NOT NULL,
    textA TEXT NOT NULL, textB TEXT NOT NULL, iconA INTEGER NOT NULL, iconB INTEGER NOT NULL, toggleA INTEGER NOT NULL, toggleB INTEGER NOT NULL,
    [index] INTEGER NOT NULL, type TEXT NOT NULL, xPos REAL NOT NULL, yPos REAL NOT NULL, groupId TEXT NOT NULL,
    textAVocal INTEGER NOT NULL, textBVocal INTEGER NOT NULL, fontFamily TEXT NOT NULL, audioData TEXT NOT NULL, additionalData TEXT NOT NULL);
INSERT INTO fields VALUES(801,701,-1,0,0,'A cat barks','',-1,-1,0,0,0,'textCheckBox',0.0,0.0,'',0,0,'','','');
INSERT INTO fields VALUES(802,701,-1,0,0,'A dog barks','',-1,-1,1,0,1,'textCheckBox',0.0,0.0,'',0,0,'','','');
INSERT INTO fields VALUES(803,702,-1,0,0,'cat','meows',101,-1,0,0,0,'textText',0.0,0.0,'',201,0,'','','');
INSERT INTO fields VALUES(811,711,-1,0,0,'{res}/exam.pdf','{res}/exam.pdf?download=1',-1,-1,0,0,0,'text',0.0,0.0,'',0,0,'','','');
CREATE TABLE situations (
    id INTEGER PRIMARY KEY AUTOINCREMENT, questionId INTEGER NOT NULL UNIQUE REFERENCES questions ON DELETE CASCADE,
    title TEXT NOT NULL, text TEXT NOT NULL, iconId INTEGER NOT NULL, vocalTitleId INTEGER NOT NULL, vocalNameId INTEGER NOT NULL, elements INTEGER NOT NULL,
    isText INTEGER NOT NULL, hasIcon INTEGER NOT NULL, hasText INTEGER NOT NULL, hasAudio INTEGER NOT NULL, isMathematical INTEGER NOT NULL);
INSERT INTO situations VALUES(51,702,'The farm','Every animal has its own voice.',111,0,202,21,0,1,1,1,0);
CREATE TABLE labels (
    id INTEGER PRIMARY KEY AUTOINCREMENT, levelId INTEGER NOT NULL, subjectId INTEGER NOT NULL, label TEXT NOT NULL, UNIQUE (levelId, subjectId, label));
INSERT INTO labels VALUES(41,5,10,'animals');
CREATE TABLE questionLabels (
    questionId INTEGER NOT NULL REFERENCES questions ON DELETE CASCADE, labelId INTEGER NOT NULL REFERENCES labels ON DELETE CASCADE,
    PRIMARY KEY (questionId, labelId)) WITHOUT ROWID;
INSERT INTO questionLabels VALUES(701,41);
CREATE TABLE icons (
    id INTEGER PRIMARY KEY AUTOINCREMENT, [index] INTEGER NOT NULL, name TEXT NOT NULL, atlasReference TEXT NOT NULL,
    family TEXT NOT NULL, category INTEGER NOT NULL, requirementType INTEGER NOT NULL, requiredAmount INTEGER NOT NULL, addedAt TEXT NOT NULL DEFAULT '', picture TEXT NOT NULL DEFAULT '');
INSERT INTO icons VALUES(1,0,'boy','icons_avatars','avatars',0,0,0,'2027-01-02T02:48:34Z','boy');
INSERT INTO icons VALUES(2,1,'girl','icons_avatars','avatars',0,0,0,'2027-01-02T02:48:34Z','girl');
INSERT INTO icons VALUES(7,2,'astronaut','icons_avatars','avatars',0,6,3,'2027-01-02T02:48:34Z','astronaut');
INSERT INTO icons VALUES(101,0,'cat','pictures_1','pictures',1,0,0,'2027-01-02T02:48:34Z','cat');
INSERT INTO icons VALUES(111,1,'farm','pictures_1','pictures',2,0,0,'2027-01-02T02:48:34Z','farm');
INSERT INTO icons VALUES(301,0,'English','icons_levels','levels',0,0,0,'2027-01-02T02:48:34Z','English');
INSERT INTO icons VALUES(302,1,'home','icons_levels','levels',0,0,0,'2027-01-02T02:48:34Z','home');
INSERT INTO icons VALUES(401,0,'first steps','icons_rewards','rewards',0,0,0,'2027-01-02T02:48:34Z','first steps');
INSERT INTO icons VALUES(451,0,'straw hat','icons_pet_items','pet_items',0,0,0,'2027-01-02T02:48:34Z','straw hat');
INSERT INTO icons VALUES(501,0,'book','icons_prizes','prizes',0,0,0,'2027-01-02T02:48:34Z','book');
CREATE TABLE clips (
    id INTEGER PRIMARY KEY AUTOINCREMENT, text TEXT NOT NULL, [index] INTEGER NOT NULL, name TEXT NOT NULL, reference TEXT NOT NULL,
    categoryId INTEGER NOT NULL, categoryName TEXT NOT NULL);
INSERT INTO clips VALUES(201,'cat',0,'cat','clip_201',1,'Words');
INSERT INTO clips VALUES(202,'dog',1,'dog','clip_202',1,'Words');
INSERT INTO clips VALUES(205,'Which sentence is true?',2,'question','clip_205',2,'Questions');
CREATE TABLE documents (kind TEXT NOT NULL, id INTEGER NOT NULL, json TEXT NOT NULL, PRIMARY KEY (kind, id)) WITHOUT ROWID;
INSERT INTO documents VALUES('clipCategories',1,'{"id":1,"name":"Words"}');
INSERT INTO documents VALUES('clipCategories',2,'{"id":2,"name":"Questions"}');
INSERT INTO documents VALUES('competitions',5,'{"id":5,"startDate":"2020-01-01","endDate":"2020-03-31","displayedTitle":"Spring","description":"","winners":[],"gifts":[{"giftIconId":501,"giftAtlasRef":"","giftName":"Book","giftOrder":"1st place","index":1}],"isOngoing":false,"eventDuration":"","url":""}');
INSERT INTO documents VALUES('competitions',7,'{"id":7,"startDate":"2020-01-01","endDate":"2999-12-31","displayedTitle":"Long run","description":"","winners":[{"id":31,"studentId":0,"displayedTitle":"","level":"Year 5","score":15,"gift":{"giftIconId":0,"giftAtlasRef":"","giftName":"","giftOrder":"","index":0},"endDate":"","studentRank":0,"studentName":"Guest","avatarId":1,"avatarAtlasRef":0,"certificateUrl":"","decidedOn":""}],"gifts":[{"giftIconId":501,"giftAtlasRef":"","giftName":"Book","giftOrder":"1st place","index":1},{"giftIconId":501,"giftAtlasRef":"","giftName":"Pen","giftOrder":"2nd place","index":2}],"isOngoing":false,"eventDuration":"","url":""}');
INSERT INTO documents VALUES('countries',1,'{"id":1,"name":"Tunisia","countryCode":"TN","countryPhonePrefix":"+216","states":[{"id":1,"name":"Tunis"}]}');
INSERT INTO documents VALUES('countries',2,'{"id":2,"name":"France","countryCode":"FR","countryPhonePrefix":"+33","states":[]}');
INSERT INTO documents VALUES('countries',4,'{"id":4,"name":"Algeria","countryCode":"DZ","countryPhonePrefix":"+213","states":[]}');
INSERT INTO documents VALUES('countries',16,'{"id":16,"name":"Italy","countryCode":"IT","countryPhonePrefix":"+39","states":[]}');
INSERT INTO documents VALUES('iconCategories',1,'{"id":1,"name":"Animals","description":""}');
INSERT INTO documents VALUES('iconCategories',2,'{"id":2,"name":"Plants","description":""}');
INSERT INTO documents VALUES('ignoredErrors',1,'{"id":1,"name":"Cursor not supported"}');
INSERT INTO documents VALUES('languages',1,'{"id":1,"isoCode":"ar","name":"العربية","isDefault":true,"isoCountry":"ar-TN"}');
INSERT INTO documents VALUES('languages',2,'{"id":2,"isoCode":"fr","name":"Français","isDefault":false,"isoCountry":"fr-FR"}');
INSERT INTO documents VALUES('notifications',1,'{"id":1,"title":"Welcome","body":"","action":4,"actionParam":0,"actionLabel":"","isAuto":true,"isSeen":false,"redirectTo":"","type":3,"amount":5}');
INSERT INTO documents VALUES('notifications',2,'{"id":2,"title":"News","body":"","action":0,"actionParam":0,"actionLabel":"","isAuto":false,"isSeen":false,"redirectTo":"10","type":0,"amount":0}');
INSERT INTO documents VALUES('petItems',1,'{"id":1,"categoryType":0,"title":"Hats","index":1,"iconId":0,"items":[{"id":71,"name":"Straw hat","index":0,"categoryItem":0,"iconId":451,"price":20,"isUnlocked":false,"isEquipped":false,"tumboCharactersPositionY":0,"tumboScale":1,"atlasReference":"icons_pet_items","equipments":[{"id":81,"iconId":451,"name":"hat","section":2,"orderLayer":0,"axisX":0,"axisY":0,"scaleX":1,"scaleY":1,"rotation":0,"iconIndex":0}]},{"id":72,"name":"Crown","index":0,"categoryItem":0,"iconId":451,"price":500,"isUnlocked":false,"isEquipped":false,"tumboCharactersPositionY":0,"tumboScale":1,"atlasReference":"","equipments":[]}]}');
INSERT INTO documents VALUES('petItems',2,'{"id":2,"categoryType":1,"title":"Glasses","index":2,"iconId":0,"items":[{"id":73,"name":"Glasses","index":0,"categoryItem":1,"iconId":451,"price":5,"isUnlocked":false,"isEquipped":false,"tumboCharactersPositionY":0,"tumboScale":1,"atlasReference":"","equipments":[]}]}');
INSERT INTO documents VALUES('petItems',3,'{"id":3,"categoryType":2,"title":"Outfits","index":3,"iconId":0,"items":[{"id":74,"name":"Pirate","index":0,"categoryItem":2,"iconId":451,"price":5,"isUnlocked":false,"isEquipped":false,"tumboCharactersPositionY":0,"tumboScale":1,"atlasReference":"","equipments":[]}]}');
INSERT INTO documents VALUES('rewards',1,'{"id":1,"title":"Diligence","description":"","index":1,"iconId":401,"finishedAchievements":0,"allAchievements":0,"rewards":[{"id":11,"title":"First steps","description":"","secondDescription":"","iconId":0,"rewardType":3,"rewardTypeName":"","rewardValue":10,"category":1,"requirementType":1,"requiredAmount":600,"isUnlocked":false,"isCollected":false,"index":1,"progress":0},{"id":12,"title":"Explorer","description":"","secondDescription":"","iconId":0,"rewardType":1,"rewardTypeName":"","rewardValue":5,"category":1,"requirementType":4,"requiredAmount":300,"isUnlocked":false,"isCollected":false,"index":2,"progress":0},{"id":13,"title":"More than this year has","description":"","secondDescription":"","iconId":0,"rewardType":1,"rewardTypeName":"","rewardValue":5,"category":1,"requirementType":6,"requiredAmount":3,"isUnlocked":false,"isCollected":false,"index":3,"progress":0}]}');
INSERT INTO documents VALUES('settings',0,'{ "fixData": true, "smsTimeDown": 50, "feedTumboMessage": "Feed me" }');
INSERT INTO documents VALUES('staff',0,'639344549148863921');
INSERT INTO documents VALUES('uiTexts',2,'{"languageId":2,"languageName":"Français","languageLayout":"LTR","content":[{"textId":"SkipIntroText","text":"Passer","textSize":0}]}');
CREATE TABLE translations (text TEXT PRIMARY KEY, ar TEXT NOT NULL, fr TEXT NOT NULL, en TEXT NOT NULL) WITHOUT ROWID;
INSERT INTO translations VALUES('Diligence','المثابرة','Assiduité','Diligence');
INSERT INTO translations VALUES('English','','Anglais','English');
INSERT INTO translations VALUES('Feed me','أطعمني','Nourris-moi','Feed me');
INSERT INTO translations VALUES('Lessons','','Leçons','Lessons');
INSERT INTO translations VALUES('Year 3','السنة الثالثة','3e année','Year 3');
CREATE TABLE scores (
    id INTEGER PRIMARY KEY AUTOINCREMENT, pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, exerciseId INTEGER NOT NULL,
    time INTEGER NOT NULL, isDone INTEGER NOT NULL, totalMistakes INTEGER NOT NULL, stars INTEGER NOT NULL, canUpdate INTEGER NOT NULL,
    attemptTime INTEGER NOT NULL, attemptMistakes INTEGER NOT NULL, initialStatus INTEGER NOT NULL,
    UNIQUE (pupilId, exerciseId));
INSERT INTO scores VALUES(3,1002,611,100,1,1,2,0,100,1,0);
INSERT INTO scores VALUES(4,1005,601,95,1,0,3,0,95,0,0);
INSERT INTO scores VALUES(5,1005,602,100,1,2,1,0,100,2,0);
INSERT INTO scores VALUES(6,1005,611,100,1,1,2,0,100,1,0);
INSERT INTO scores VALUES(7,1002,601,0,1,0,3,0,0,0,0);
INSERT INTO scores VALUES(8,1002,602,0,1,0,3,0,0,0,0);
CREATE TABLE finishes (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, payment TEXT NOT NULL,
    exerciseId INTEGER NOT NULL, round INTEGER NOT NULL, finishedAt TEXT NOT NULL,
    stars INTEGER NOT NULL, questions INTEGER NOT NULL, PRIMARY KEY (pupilId, payment)) WITHOUT ROWID;
INSERT INTO finishes VALUES(1002,'601',601,2,'2027-01-03T12:00:00.0835177Z',3,1);
INSERT INTO finishes VALUES(1002,'602',602,2,'2027-01-03T12:00:00.0859478Z',3,1);
INSERT INTO finishes VALUES(1002,'sample 0',601,0,'2020-03-31',3,1);
INSERT INTO finishes VALUES(1002,'sample 1',611,0,'2020-03-31',2,1);
INSERT INTO finishes VALUES(1002,'sample 2',602,0,'2020-03-31',1,1);
INSERT INTO finishes VALUES(1005,'sample 0',601,0,'2020-03-31',3,1);
INSERT INTO finishes VALUES(1005,'sample 1',611,0,'2020-03-31',2,1);
INSERT INTO finishes VALUES(1005,'sample 2',602,0,'2020-03-31',1,1);
CREATE TABLE rounds (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, exerciseId INTEGER NOT NULL, begunAt TEXT NOT NULL,
    PRIMARY KEY (pupilId, exerciseId, begunAt)) WITHOUT ROWID;
INSERT INTO rounds VALUES(1002,601,'2027-01-03T12:00:00.0764011Z');
INSERT INTO rounds VALUES(1002,602,'2027-01-03T12:00:00.0764011Z');
INSERT INTO rounds VALUES(1002,603,'2027-01-03T12:00:00.0764011Z');
INSERT INTO rounds VALUES(1002,604,'2027-01-03T12:00:00.0764011Z');
CREATE TABLE finishedChapters (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, chapterId INTEGER NOT NULL, PRIMARY KEY (pupilId, chapterId)) WITHOUT ROWID;
INSERT INTO finishedChapters VALUES(1002,301);
INSERT INTO finishedChapters VALUES(1002,302);
INSERT INTO finishedChapters VALUES(1005,301);
INSERT INTO finishedChapters VALUES(1005,302);
CREATE TABLE contestStars (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, contestId INTEGER NOT NULL, stars INTEGER NOT NULL,
    PRIMARY KEY (pupilId, contestId)) WITHOUT ROWID;
INSERT INTO contestStars VALUES(1002,5,6);
INSERT INTO contestStars VALUES(1005,5,6);
INSERT INTO contestStars VALUES(1005,7,6);
INSERT INTO contestStars VALUES(1002,7,8);
CREATE TABLE contestResults (
    contestId INTEGER NOT NULL, pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, result TEXT NOT NULL,
    PRIMARY KEY (contestId, pupilId)) WITHOUT ROWID;
INSERT INTO contestResults VALUES(5,1002,'{"id":1002,"studentId":1002,"displayedTitle":"Spring","level":"Year 5","score":60,"gift":{"giftIconId":501,"giftAtlasRef":"","giftName":"Book","giftOrder":"1st place","index":1},"endDate":"2020-03-31","studentRank":1,"studentName":"Adam","avatarId":1,"avatarAtlasRef":0,"certificateUrl":"","decidedOn":""}');
INSERT INTO contestResults VALUES(5,1005,'{"id":1005,"studentId":1005,"displayedTitle":"Spring","level":"Year 5","score":60,"gift":{"giftIconId":0,"giftAtlasRef":"","giftName":"","giftOrder":"","index":0},"endDate":"2020-03-31","studentRank":2,"studentName":"Yasmine","avatarId":2,"avatarAtlasRef":0,"certificateUrl":"","decidedOn":""}');
CREATE TABLE counters (
    pupilId INTEGER PRIMARY KEY REFERENCES users ON DELETE CASCADE,
    totalTime INTEGER NOT NULL DEFAULT 0, longestSessionTime INTEGER NOT NULL DEFAULT 0,
    bestExerciseCombo INTEGER NOT NULL DEFAULT 0, bestQuestionCombo INTEGER NOT NULL DEFAULT 0,
    donuts INTEGER NOT NULL DEFAULT 0, cakes INTEGER NOT NULL DEFAULT 0, coins INTEGER NOT NULL DEFAULT 0);
INSERT INTO counters VALUES(1002,1560,500,0,0,6,10,35);
INSERT INTO counters VALUES(1003,420,140,0,0,3,4,20);
INSERT INTO counters VALUES(1005,600,200,0,0,2,3,15);
INSERT INTO counters VALUES(1007,0,0,0,0,2,2,10);
INSERT INTO counters VALUES(1008,0,0,0,0,0,0,0);
CREATE TABLE reports (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, number TEXT NOT NULL,
    donuts INTEGER NOT NULL, cakes INTEGER NOT NULL, coins INTEGER NOT NULL,
    PRIMARY KEY (pupilId, number)) WITHOUT ROWID;
INSERT INTO reports VALUES(1002,'601',0,3,0);
CREATE TABLE spendings (
    id INTEGER PRIMARY KEY AUTOINCREMENT, pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, number TEXT NOT NULL,
    token TEXT NOT NULL, donuts INTEGER NOT NULL, cakes INTEGER NOT NULL, UNIQUE (pupilId, number));
INSERT INTO spendings VALUES(1,1002,'a','9C9B0D150A4FECD6543FB69201EE928E4545458D96A7E0F5276683C23EECAF6A',0,1);
CREATE TABLE pets (
    pupilId INTEGER PRIMARY KEY REFERENCES users ON DELETE CASCADE,
    happiness REAL NOT NULL DEFAULT 80, energy REAL NOT NULL DEFAULT 80);
INSERT INTO pets VALUES(1002,90.0,85.5);
INSERT INTO pets VALUES(1003,80.0,80.0);
INSERT INTO pets VALUES(1005,80.0,80.0);
INSERT INTO pets VALUES(1007,80.0,80.0);
INSERT INTO pets VALUES(1008,80.0,80.0);
CREATE TABLE ownedItems (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, itemId INTEGER NOT NULL,
    place INTEGER NOT NULL DEFAULT 0, decidedAt INTEGER NOT NULL DEFAULT 0, token TEXT NOT NULL DEFAULT '', PRIMARY KEY (pupilId, itemId)) WITHOUT ROWID;
INSERT INTO ownedItems VALUES(1002,71,1,639345744001170319,'9C9B0D150A4FECD6543FB69201EE928E4545458D96A7E0F5276683C23EECAF6A');
CREATE TABLE pupilRewards (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, rewardId INTEGER NOT NULL,
    isCollected INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (pupilId, rewardId)) WITHOUT ROWID;
INSERT INTO pupilRewards VALUES(1002,11,1);
INSERT INTO pupilRewards VALUES(1005,11,0);
CREATE TABLE seenNotifications (
    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, notificationId INTEGER NOT NULL,
    device TEXT NOT NULL, PRIMARY KEY (pupilId, notificationId)) WITHOUT ROWID;
INSERT INTO seenNotifications VALUES(1002,1,'CA978112CA1BBDCAFAC231B39A23DC4DA786EFF8147C4E72B9807785AFEE48BB');
CREATE TABLE logs (
    id INTEGER PRIMARY KEY AUTOINCREMENT, userId INTEGER NOT NULL, studentId INTEGER NOT NULL, record TEXT NOT NULL, UNIQUE (userId, studentId, record));
CREATE TABLE outages (id INTEGER PRIMARY KEY AUTOINCREMENT, userId INTEGER NOT NULL, reportedAt TEXT NOT NULL);
CREATE TABLE pushTokens (token TEXT PRIMARY KEY, userId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE) WITHOUT ROWID;
CREATE TABLE conversations (
    id INTEGER PRIMARY KEY AUTOINCREMENT, userId INTEGER UNIQUE REFERENCES users ON DELETE CASCADE, deviceId TEXT UNIQUE, roomId INTEGER NOT NULL);
INSERT INTO conversations VALUES(1,1001,NULL,0);
CREATE TABLE messages (
    id INTEGER PRIMARY KEY AUTOINCREMENT, conversationId INTEGER NOT NULL REFERENCES conversations ON DELETE CASCADE,
    fromSupport INTEGER NOT NULL, message TEXT NOT NULL, sentAt TEXT NOT NULL, seenAt TEXT NOT NULL, author TEXT NOT NULL DEFAULT '');
INSERT INTO messages VALUES(1,1,0,'Is there a second exam?','2027-01-03T12:00:00Z','','');
CREATE TABLE arrivals (
    conversationId INTEGER NOT NULL REFERENCES conversations ON DELETE CASCADE, number TEXT NOT NULL, PRIMARY KEY (conversationId, number)) WITHOUT ROWID;
INSERT INTO arrivals VALUES(1,'first');
CREATE TABLE creations (
    accountId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, number TEXT NOT NULL, recordId INTEGER NOT NULL, PRIMARY KEY (accountId, number)) WITHOUT ROWID;
CREATE TRIGGER exerciseDeleted AFTER DELETE ON exercises BEGIN
    INSERT OR IGNORE INTO deletedExercises VALUES (OLD.id);
END;
CREATE VIEW contestDays AS SELECT id, json_extract(json, '$.startDate') AS firstDay, json_extract(json, '$.endDate') || 'Z' AS lastDay
    FROM documents WHERE kind = 'competitions';
CREATE VIEW countedStars AS SELECT users.id AS pupilId, contestDays.id AS contestId,
    (SELECT sum(most) FROM (SELECT max(stars) AS most FROM finishes WHERE pupilId = users.id AND finishedAt BETWEEN firstDay AND lastDay GROUP BY exerciseId)) AS stars
    FROM users JOIN contestDays WHERE EXISTS (SELECT 1 FROM finishes WHERE pupilId = users.id AND finishedAt BETWEEN firstDay AND lastDay);
CREATE TRIGGER resultStored AFTER INSERT ON finishes BEGIN
    INSERT OR IGNORE INTO contestStars SELECT NEW.pupilId, id, 0 FROM contestDays WHERE NEW.finishedAt BETWEEN firstDay AND lastDay;
    UPDATE contestStars SET stars = stars + max(0, NEW.stars - best) FROM (SELECT id, (SELECT ifnull(max(value), 0) FROM json_each('[1,2,3]')
        WHERE EXISTS (SELECT 1 FROM finishes WHERE pupilId = NEW.pupilId AND exerciseId = NEW.exerciseId AND stars = value
            AND finishedAt BETWEEN firstDay AND lastDay AND payment <> NEW.payment)) AS best
        FROM contestDays WHERE NEW.finishedAt BETWEEN firstDay AND lastDay) AS counted WHERE pupilId = NEW.pupilId AND contestId = counted.id;
END;
CREATE TRIGGER resultMoved AFTER UPDATE OF finishedAt ON finishes BEGIN
    DELETE FROM contestStars WHERE pupilId = NEW.pupilId;
    INSERT INTO contestStars SELECT * FROM countedStars WHERE pupilId = NEW.pupilId;
END;
CREATE TRIGGER contestStored AFTER INSERT ON documents WHEN NEW.kind = 'competitions' BEGIN
    DELETE FROM contestStars WHERE contestId = NEW.id;
    INSERT INTO contestStars SELECT * FROM countedStars WHERE contestId = NEW.id;
END;
CREATE VIEW playable AS SELECT * FROM exercises
    WHERE enabled AND EXISTS (SELECT 1 FROM questions WHERE exerciseId = exercises.id AND isComplete);
CREATE UNIQUE INDEX parentPhones ON users (fullPhone) WHERE role = 1;
CREATE UNIQUE INDEX staffNames ON users (username) WHERE role = 3;
CREATE INDEX pupilsOfParent ON users (parentId);
CREATE INDEX tokensOfUser ON tokens (userId);
CREATE INDEX smsOfPhone ON sms (phone, sentAt);
CREATE INDEX chaptersOfSubject ON chapters (subjectId, levelId);
CREATE INDEX exercisesOfChapter ON exercises (chapterId);
CREATE INDEX questionsOfExercise ON questions (exerciseId);
CREATE INDEX fieldsOfQuestion ON fields (questionId);
CREATE INDEX scoresOfExercise ON scores (exerciseId);
CREATE INDEX finishesOfRound ON finishes (pupilId, exerciseId, round, finishedAt);
CREATE INDEX finishesByStars ON finishes (pupilId, exerciseId, stars, finishedAt, questions);
CREATE INDEX finishesOfDay ON finishes (pupilId, finishedAt, exerciseId, stars);
CREATE INDEX starsOfContest ON contestStars (contestId, stars);
CREATE INDEX spendingsOfDevice ON spendings (pupilId, token);
CREATE INDEX logsOfUser ON logs (userId);
CREATE INDEX conversationsOfRoom ON conversations (roomId);
CREATE INDEX messagesOfConversation ON messages (conversationId);
CREATE INDEX waitingMessages ON messages (conversationId) WHERE NOT fromSupport AND seenAt = '';
PRAGMA user_version = 22;
COMMIT;
