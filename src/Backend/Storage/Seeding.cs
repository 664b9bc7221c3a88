/*
 * Fills the database from a course or from a list of families, through the Db it is given and so
 * inside that transaction. A course is stored from the outside in: levels, subjects and labels
 * first, then each chapter with its exercises and questions, whose tags are resolved through the
 * shared labels dictionary. Families are checked as a whole before the first one is inserted; then
 * each parent is stored, followed by its pupils with sample progress. That progress is computed
 * from levels, exercises and rewards already in the database, so the course has to be stored
 * before the families.
 */
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Norvel.Backend.Storage;

/// <summary>Adds a course or the families of the accounts file to the database.</summary>
sealed class Seeding(Db db, string now)
{
    /// <summary>
    /// AddFirst sets the counter of the users table to one less, so that the first user gets this
    /// id.
    /// </summary>
    const int FirstUser = 1001;
    // The first ids for records that authors create. Lower ids are reserved for the course, which grows.
    static readonly (string Table, int Number)[] FirstOfStaff =
    [
        ("levels", Subjects.FirstOfAuthors), ("subjects", Subjects.FirstOfAuthors), ("chapters", 1000), ("exercises", 100_000),
        ("questions", 10_000_000), ("fields", 1_000_000_000), ("situations", 10_000_000), ("labels", 1000),
    ];

    /// <summary>
    /// Maps a label's id in the course to its id in the database, which differs if an author's
    /// label is reused or the id was taken. Add(Label) fills it and Add(Question) reads it; a tag
    /// whose label isn't in the course's list throws a KeyNotFoundException.
    /// </summary>
    readonly Dictionary<int, int> labels = [];

    /// <summary>
    /// Expects that the ids of the course are free: Insert gives a record whose id is taken another
    /// one and writes it back to the record.
    /// </summary>
    public void Add(Course inCourse, string inStamp)
    {
        db.Execute("INSERT INTO course (stamp, edition) VALUES (@inStamp, @edition)", new { inStamp, inCourse.edition });
        foreach (var level in inCourse.levels)
            db.Insert("levels", level);
        foreach (var subject in inCourse.subjects)
            Add(subject);
        foreach (var type in inCourse.chapterTypes)
            db.Insert("chapterTypes", type);
        // Labels come before chapters, because storing a question looks up its tags in the
        // dictionary that is filled here.
        foreach (var label in inCourse.labels)
            Add(label);
        foreach (var chapter in inCourse.chapters)
            Add(chapter);
        // An icon without a word is named after its picture, with spaces for hyphens: "red-car"
        // becomes "red car". The course's category text goes to family, and its iconCategoryId to
        // category.
        foreach (var icon in inCourse.icons)
            db.Insert("icons", new IconRow
            {
                id = icon.id, index = icon.index, name = icon.word != "" ? icon.word : icon.name.Replace('-', ' '), picture = icon.name,
                atlasReference = icon.atlasReference, family = icon.category,
                category = icon.iconCategoryId, requirementType = icon.requirementType, requiredAmount = icon.requiredAmount, addedAt = now,
            });
        foreach (var clip in inCourse.clips)
            db.Insert("clips", new ClipRow(clip));
        AddDocuments(inCourse);
        // SQLite keeps the highest id given so far in sqlite_sequence and continues after it. The
        // first statement adds a missing row, since the table itself wouldn't prevent a second one
        // of the same name. The second only ever raises the number: for chapters, 0 becomes 999
        // and the next id is 1000, but 1200 stays and the next is 1201.
        foreach (var (table, number) in FirstOfStaff)
            db.Execute("""
                INSERT INTO sqlite_sequence (name, seq) SELECT @table, 0 WHERE NOT EXISTS (SELECT 1 FROM sqlite_sequence WHERE name = @table);
                UPDATE sqlite_sequence SET seq = max(seq, @number - 1) WHERE name = @table
                """, new { table, number });
        // Comes last, when all rows of the course are in the database.
        Shipped.MarkAll(db);
    }

    /// <summary>Stores the chapter types in which the course has exams, in place of those of an earlier course. The course must still be complete.</summary>
    public void MarkExams(Course inCourse)
    {
        // Emptied first, so that a chapter type that has no exam in the new course doesn't keep
        // its old row.
        db.Execute("DELETE FROM examTypes");
        foreach (var exam in inCourse.chapters.Where(static chapter => chapter.chapterCategory == 2))
            db.Execute("INSERT OR REPLACE INTO examTypes VALUES (@chapterTypeId, @chapterTime)", exam);
    }

    /// <summary>Adds a label, unless an author has created the same one before.</summary>
    void Add(Label inLabel)
    {
        // First returns 0 if there is no such label, so 0 means that it must be inserted.
        var known = db.First<int>("SELECT id FROM labels WHERE levelId = @levelId AND subjectId = @subjectId AND label = @label", inLabel);
        // C# evaluates the index before the right side, so the key is still the course's id even
        // if Insert writes a new one to the label.
        labels[inLabel.id] = known != 0 ? known : db.Insert("labels", inLabel);
    }

    void Add(CourseSubject inSubject)
    {
        db.Insert("subjects", inSubject);
        // A subject without a list of levels belongs to its single levelId. Each level gets its
        // own row, so one subject can appear in several.
        foreach (var level in inSubject.levels.Count > 0 ? inSubject.levels : [inSubject.levelId])
            db.Execute("INSERT INTO levelSubjects (levelId, subjectId) VALUES (@level, @id)", new { level, inSubject.id });
    }

    /// <summary>
    /// The course nests its records, whereas the tables link them by id. Each record is therefore
    /// inserted before its id is copied to the records inside it: Insert may have changed that id.
    /// </summary>
    void Add(CourseChapter inChapter)
    {
        // A chapter without a long title gets the short one, and this must happen before the
        // insert to be stored.
        if (inChapter.longTitle == "")
            inChapter.longTitle = inChapter.title;
        db.Insert("chapters", inChapter);
        foreach (var exercise in inChapter.exercises)
        {
            exercise.chapterId = inChapter.id;
            db.Insert("exercises", exercise);
            foreach (var question in exercise.questions)
            {
                question.exerciseId = exercise.id;
                Add(question);
            }
        }
    }

    /// <summary>
    /// Needs the exerciseId, which the caller sets, and a filled labels dictionary.
    /// </summary>
    void Add(Question inQuestion)
    {
        db.Insert("questions", inQuestion);
        foreach (var field in inQuestion.fields)
        {
            field.questionId = inQuestion.id;
            db.Insert("fields", field);
        }
        // The situation is optional; a question without one gets no row.
        if (inQuestion.situation is { } situation)
        {
            situation.questionId = inQuestion.id;
            db.Insert("situations", situation);
        }
        // The tag holds the course's label id, so it is exchanged for the one in the database.
        foreach (var label in inQuestion.tags)
            db.Execute("INSERT INTO questionLabels (questionId, labelId) VALUES (@question, @label)", new { question = inQuestion.id, label = labels[label.id] });
    }

    void AddDocuments(Course inCourse)
    {
        Translations.Store(db, inCourse.translations);
        Keep(Documents.Countries, inCourse.countries, country => country.id, Json.Shared.Country);
        Keep(Documents.Languages, inCourse.languages, language => language.id, Json.Shared.Language);
        Keep(Documents.UiTexts, inCourse.languageContents, content => content.languageId, Json.Shared.LanguageContent);
        // Entries without a name are left out.
        Keep(Documents.IgnoredErrors, inCourse.ignoredErrors.Where(error => error.name != ""), error => error.id, Json.Shared.IgnoredError);
        Keep(Documents.IconCategories, inCourse.iconCategories, category => category.id, Json.Shared.Category);
        Keep(Documents.ClipCategories, inCourse.clipCategories, category => category.id, Json.Shared.ClipCategory);
        Keep(Documents.PetItems, inCourse.petItemCategories, category => category.id, Json.Shared.PetItemCategory);
        Keep(Documents.Rewards, inCourse.rewardCategories, category => category.id, Json.Shared.RewardCategory);
        Keep(Documents.Competitions, inCourse.competitions, competition => competition.id, Json.Shared.Competition);
        Keep(Documents.Notifications, inCourse.notifications, notification => notification.id, Json.Shared.Notification);
        // A missing configuration has the kind Undefined, for which GetRawText would throw. It is
        // skipped, and settings stored earlier stay. There is one settings record, so its id is
        // fixed at 0.
        if (inCourse.remoteConfig.ValueKind == JsonValueKind.Object)
            Documents.Set(db, Documents.Settings, 0, inCourse.remoteConfig.GetRawText());
    }

    /// <summary>
    /// Set replaces by kind and id, so of two records with the same id the later one stays. Stored
    /// records that inRecords no longer contains are not deleted here.
    /// </summary>
    void Keep<T>(string inKind, IEnumerable<T> inRecords, Func<T, int> inId, JsonTypeInfo<T> inType)
    {
        foreach (var record in inRecords)
            Documents.Set(db, inKind, inId(record), JsonSerializer.Serialize(record, inType));
    }

    /// <summary>Adds the first users of a new database: these families and the support.</summary>
    public void AddFirst(AccountsFile inAccounts, string inFile)
    {
        // The row is added without looking for an existing one, so this must run before the first
        // insert into users. A family with two pupils then gets 1001 to 1003, and the support,
        // added last, 1004.
        db.Execute("INSERT INTO sqlite_sequence (name, seq) VALUES ('users', @user)", new { user = FirstUser - 1 });
        Add(inAccounts, inFile);
        Add(new User { role = Role.Support, fullName = "Support" }, "");
    }

    /// <param name="inFile">The path of the accounts file, which an error message names.</param>
    /// <exception cref="JsonException">A family could not sign in, or a pupil has no name or a school year that doesn't exist.</exception>
    public void Add(AccountsFile inAccounts, string inFile)
    {
        var parents = inAccounts.parents;
        // The order matters: a pupil whose level is unknown gets the first level of this list.
        var levels = db.Query<Level>("SELECT * FROM levels WHERE NOT isDev ORDER BY [index]");
        // The owner corrects a long list at once, so all its faults are named.
        if (!inAccounts.IsSample && string.Join('\n', FaultsOf(parents, levels).Select(fault => $"{inFile}: {fault}.")) is { Length: > 0 } faults)
            throw new JsonException(faults);
        var rewards = db.Query<string>("SELECT json FROM documents WHERE kind = @Rewards", new { Documents.Rewards })
            .SelectMany(static json => JsonSerializer.Deserialize(json, Json.Shared.RewardCategory)!.rewards).ToList();
        // Hashing is slow by design, so all passwords are hashed in parallel.
        var hashes = parents.Select(parent => parent.password).Distinct().AsParallel().ToDictionary(password => password, Passwords.Hash);
        foreach (var sample in parents)
        {
            var phone = PhoneOf(db, sample);
            var parent = Add(new User
            {
                role = Role.Parent, phone = phone.Digits, fullName = sample.fullName, email = sample.email, address = sample.address,
                gender = sample.gender, stateId = sample.stateId, countryId = sample.countryId, fullPhone = phone.Full,
                verified = sample.verified, verifiedAt = sample.verified ? now : "", fixStudents = sample.fixStudents,
            }, hashes[sample.password]);
            // The pupils come after their parent, because they store the id that the parent's
            // insert returned.
            foreach (var pupil in sample.pupils)
                Add(pupil, parent, levels.ConvertAll(static level => level.id), rewards);
        }
    }

    /// <summary>
    /// Yields one text per fault, and none if all families can be stored. A family can have
    /// several, but at most one about its phone number.
    /// </summary>
    IEnumerable<string> FaultsOf(List<SampleParent> inParents, List<Level> inLevels)
    {
        // Holds the full numbers of this list only; users already in the database are not
        // compared.
        HashSet<string> phones = [];
        foreach (var parent in inParents)
        {
            var family = $"""family "{parent.fullName}", phone "{parent.phone}": """;
            // PhoneOf drops everything but digits, so 2.00001E+07 would turn into 20000107 and
            // could pass as a number. That is why the original text is searched for letters before
            // the result is validated.
            var phone = PhoneOf(db, parent);
            if (parent.password.Length != 4 || !parent.password.All(char.IsAsciiDigit))
                yield return family + "the password must have four digits";
            // Spreadsheets may shorten a number to 2.00001E+07.
            if (parent.phone.Any(static sign => char.IsLetterOrDigit(sign) && !char.IsAsciiDigit(sign)))
                yield return family + "the phone number may only contain the digits 0 to 9";
            else if (!Phones.IsValid(phone))
                yield return family + $"its country (countryId {parent.countryId}) has no such phone numbers. Count the digits";
            else if (!phones.Add(phone.Full))
                yield return family + "another family has the same phone number";
            // Reported once per family, however many names are missing, whereas a wrong level is
            // reported for each pupil.
            if (parent.pupils.Exists(static pupil => string.IsNullOrWhiteSpace(pupil.fullName)))
                yield return family + "a pupil has no name";
            // Authors may create the school years later.
            foreach (var pupil in parent.pupils.Where(pupil => inLevels.Count > 0 && !inLevels.Exists(level => level.id == pupil.levelId)))
                yield return family + $"levelId {pupil.levelId} of the pupil \"{pupil.fullName}\" isn't a school year of the course, "
                    + $"which has {string.Join(", ", inLevels.Select(static level => $"{level.id} ({level.name})"))}";
        }
    }

    /// <summary>
    /// Separators are dropped, so "12 34-56" is looked up as 123456. The check and the insert both
    /// use this method and so agree on the number.
    /// </summary>
    public static Phone PhoneOf(Db inDb, SampleParent inFamily) => Phones.Get(inDb, string.Concat(inFamily.phone.Where(char.IsAsciiDigit)), inFamily.countryId);

    int Add(User inUser, string inHash)
    {
        db.Insert("users", inUser);
        // Runs after the insert, which has written the new id to inUser.
        db.Execute("UPDATE users SET password = @inHash, createdAt = @now WHERE id = @id", new { inHash, now, inUser.id });
        return inUser.id;
    }

    /// <summary>
    /// Besides the user, creates results for the first finishedExercises open exercises of the
    /// level, by chapter, subject and exercise order. Places count from 0 and stars are 3 - place %
    /// 3, so four exercises get 3, 2, 1 and 3 stars. The scores are derived from these finishes and
    /// must follow them: mistakes are 3 - stars, and exercise 20 gets the time 60 + 5 * 2 = 70. A
    /// chapter counts as finished only if each of its playable exercises is done, as one without a
    /// score counts as 0 in the minimum.
    /// </summary>
    void Add(SamplePupil inSample, int inParent, List<int> inLevels, List<Reward> inRewards)
    {
        // An unknown level falls back to the first one, or to 0 if the course has no levels.
        var level = inLevels.Contains(inSample.levelId) ? inSample.levelId : inLevels.FirstOrDefault();
        // Without a chosen avatar, the number of the gender serves as the avatar's id.
        var pupil = Add(new User
        {
            role = Role.Pupil, parentId = inParent, fullName = Pupils.NameOf(inSample.fullName.Trim()), gender = inSample.gender, birthDate = inSample.birthDate,
            school = inSample.school, levelId = level, avatarId = inSample.avatarId > 0 ? inSample.avatarId : inSample.gender, tumboId = inSample.tumboId,
            yearChosenAt = now,
        }, "");
        db.Execute("INSERT INTO pets (pupilId) VALUES (@pupil)", new { pupil });
        // The longest session is set to a third of the total time; whole numbers are divided
        // without a remainder, so 100 gives 33.
        db.Execute("""
            INSERT INTO counters (pupilId, totalTime, longestSessionTime, coins, donuts, cakes)
            VALUES (@pupil, @totalTime, @totalTime / 3, @coins, @donuts, @cakes)
            """, new { pupil, inSample.totalTime, inSample.coins, inSample.donuts, inSample.cakes });
        // The results alternate between three stars, two and one. They date from the last day of the previous competition: in the current one, only
        // children who have played have points. An exercise is closed only by a result of the current round: with round 0, all stay open.
        db.Execute($"""
            WITH last AS (SELECT max(json ->> 'endDate') AS day FROM documents WHERE kind = 'competitions' AND json ->> 'endDate' < @now)
            INSERT INTO finishes (pupilId, payment, exerciseId, round, finishedAt, stars, questions)
            SELECT @pupil, 'sample ' || place, id, 0, ifnull(day, @now), 3 - place % 3,
                (SELECT count(*) FROM questions WHERE exerciseId = sample.id)
            FROM last, (SELECT exercises.id, row_number() OVER (ORDER BY chapters.[index], subjectId, exercises.[index]) - 1 AS place
                FROM playable AS exercises JOIN chapters ON chapters.id = chapterId WHERE levelId = @level AND {Chapters.AreOpen}) AS sample
            WHERE place < @finishedExercises;
            INSERT INTO scores (pupilId, exerciseId, time, isDone, totalMistakes, stars, canUpdate, attemptTime, attemptMistakes, initialStatus)
            SELECT pupilId, exerciseId, 60 + 5 * (exerciseId % 9), 1, 3 - stars, stars, 0, 60 + 5 * (exerciseId % 9), 3 - stars, 0 FROM finishes WHERE pupilId = @pupil;
            INSERT INTO finishedChapters (pupilId, chapterId) SELECT @pupil, chapterId FROM playable LEFT JOIN scores ON exerciseId = playable.id AND pupilId = @pupil
                GROUP BY chapterId HAVING min(ifnull(isDone, 0))
            """, new { pupil, level, now, inSample.finishedExercises });
        // The rewards that the pupil has earned so far are unlocked and can be collected.
        var counters = Counters.Read(db, pupil);
        // A progress of 1 or more means that the requirement is met. The counters were read after
        // the results above were stored, so those can count.
        foreach (var reward in inRewards.Where(reward => Requirements.Progress(counters, reward.requirementType, reward.requiredAmount) >= 1))
            db.Execute("INSERT INTO pupilRewards (pupilId, rewardId) VALUES (@pupil, @id)", new { pupil, reward.id });
    }
}
