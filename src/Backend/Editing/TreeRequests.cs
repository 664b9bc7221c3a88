namespace Norvel.Backend.Editing;

/// <summary>Requests for levels, subjects and chapters in the authoring tool. Every change returns the whole stored record.</summary>
static class TreeRequests
{
    public static readonly string[] LevelKeys = ["name", "index"], SubjectKeys = ["index"], ChapterKeys = ["index", "iconId"];

    /// <summary>The authoring tool reports every minute that it has a chapter open. Without a report for this long, the chapter counts as closed.</summary>
    static readonly TimeSpan Silence = TimeSpan.FromMinutes(5);

    const string Seen = "seen[subjects]";

    public static void Map(Api inApi)
    {
        inApi.Post("/v3/levels", Rights.Staff, CreateLevel);
        inApi.Put("/v2/levels/{id}", Rights.Staff, UpdateLevel);
        inApi.Get("/v3/subjects", Rights.Staff, call => Subjects.All(call.Db));
        inApi.Post("/v3/subjects", Rights.Staff, CreateSubject);
        inApi.Put("/v2/subjects/{id}", Rights.Staff, UpdateSubject);
        inApi.Post("/v2/chapters", Rights.Staff, CreateChapter);
        inApi.Put("/v2/chapters/{id}", Rights.Staff, UpdateChapter);

        inApi.Get("/v2/chapter-types", Rights.Staff, call => call.Db.Query<Category>("SELECT * FROM chapterTypes ORDER BY [index], id"));
        inApi.Get("/v2/levels/{l}/subjects", Rights.Staff, call => Subjects.OfLevel(call, call.Id("l")));
        inApi.Get("/v2/levels/{l}/subjects/{id}/chapter-types", Rights.Staff, TypesOfSubject);
        inApi.Get("/v2/levels/{l}/subjects/{id}/chapter-types/{t}/chapters", Rights.Staff, ChaptersOfGroup);
        inApi.Get("/v2/levels/{l}/subjects/{id}/chapters/{c}", Rights.Staff, OpenChapter);
        inApi.Get("/v2/chapter/{c}/lock", Rights.Staff, call => Hold(call, call.Id("c")));
        inApi.Get("/v2/chapter/{c}/unlock", Rights.Staff, Release);
        inApi.Get("/v2/levels/{l}/templates/questionGroups/count", Rights.Staff, CountTemplates);
        inApi.Get("/v2/chapters/{c}/icon", Rights.Staff, call => new IconData(
            Icons.Query(call.Db, "id = (SELECT iconId FROM chapters WHERE id = @chapter)", new { chapter = call.Id("c") })));
    }

    static Level CreateLevel(Call inCall) => Levels.Find(inCall, inCall.Once(() =>
    {
        var level = new Level();
        inCall.Form.Fill(level, LevelKeys);
        level.index = NumberOf(inCall, "levels", level);
        inCall.Db.Insert("levels", level);
        // Pupils who were added before the first level existed start in that level.
        inCall.Db.Execute("UPDATE users SET levelId = @id WHERE role = @pupil AND levelId = 0", new { level.id, pupil = (int)Role.Pupil });
        return level.id;
    })) ?? throw Refused.NotFound();

    /// <summary>
    /// Adds and removes only the subjects that the author has added or removed, so that changes by colleagues stay. If the request doesn't list the
    /// subjects that the author saw, the sent ones replace all. The chapters of a removed subject aren't deleted.
    /// </summary>
    static Level UpdateLevel(Call inCall)
    {
        var id = inCall.Once(() =>
        {
            var level = Levels.Find(inCall, inCall.Id("id")) ?? throw Refused.NotFound();
            inCall.Form.Fill(level, LevelKeys);
            if (inCall.Form.Has("index"))
                level.index = NumberOf(inCall, "levels", level);
            inCall.Db.Update("levels", level);
            var subjects = inCall.Form.Numbers("subjects");
            var seen = inCall.Form.Has(Seen) ? inCall.Form.JoinedIds(Seen) : Subjects.OfLevel(inCall, level.id).ConvertAll(subject => subject.id);
            inCall.Db.Execute("DELETE FROM levelSubjects WHERE levelId = @id AND subjectId IN @gone", new { level.id, gone = seen.Except(subjects).ToList() });
            foreach (var subject in subjects.Except(seen))
                Link(inCall, level.id, subject);
            return level.id;
        });
        var stored = Levels.Find(inCall, id) ?? throw Refused.NotFound();
        stored.subjects = Subjects.OfLevel(inCall, id);
        return stored;
    }

    /// <summary>
    /// Creates a subject. If other levels already have one with this name and language, that one is added instead, with its picture and chapter types.
    /// </summary>
    static Subject CreateSubject(Call inCall) => Subjects.Find(inCall.Db, inCall.Once(() =>
    {
        var subject = new Subject { title = inCall.Form.Text("name"), language = Language(inCall.Form.Text("language", "ar")) };
        var levels = inCall.Form.JoinedIds("levels[]");
        subject.id = inCall.Db.First<int>("""
            SELECT id FROM subjects WHERE plain(title) = plain(@title) AND language = @language
                AND id NOT IN (SELECT subjectId FROM levelSubjects WHERE levelId IN @levels) ORDER BY id
            """, new { subject.title, subject.language, levels });
        if (subject.id == 0)
        {
            subject.levelId = levels.FirstOrDefault();
            inCall.Form.Fill(subject, SubjectKeys);
            subject.index = NumberOf(inCall, "subjects", subject);
            // Authors can't choose the picture, so the same subject in another language provides it.
            subject.iconId = inCall.Db.First<int>("SELECT ifnull(max(iconId), -1) FROM subjects WHERE plain(title) = plain(@title)", subject);
            inCall.Db.Insert("subjects", subject);
        }
        foreach (var level in levels)
            Link(inCall, level, subject.id);
        return subject.id;
    })) ?? throw Refused.NotFound();

    static Subject UpdateSubject(Call inCall) => Subjects.Find(inCall.Db, inCall.Once(() =>
    {
        var subject = Subjects.Find(inCall.Db, inCall.Id("id")) ?? throw Refused.NotFound();
        inCall.Form.Fill(subject, SubjectKeys);
        if (inCall.Form.Has("index"))
        {
            // The level that the author has open. Earlier versions of the authoring tool don't send it.
            subject.levelId = inCall.Form.Number("levelId", subject.levelId);
            subject.index = NumberOf(inCall, "subjects", subject);
        }
        subject.title = inCall.Form.Text("name", subject.title);
        if (inCall.Form.Has("language"))
        {
            var before = subject.language;
            subject.language = Language(inCall.Form.Text("language"));
            // The authoring tool shows each question in the question's own language. Lessons of the course keep theirs: they would count as changed by authors.
            if (subject.id >= Subjects.FirstOfAuthors)
                inCall.Db.Execute("""
                    UPDATE questions SET languageId = @language WHERE languageId = @before
                        AND exerciseId IN (SELECT exercises.id FROM exercises JOIN chapters ON chapters.id = chapterId WHERE subjectId = @id)
                    """, new { subject.id, subject.language, before });
        }
        inCall.Db.Update("subjects", subject);
        return subject.id;
    })) ?? throw Refused.NotFound();

    /// <summary>
    /// Returns the number to store for the place that the author has typed. A record without a place comes last. Earlier versions of the
    /// authoring tool propose the number after the highest one, which is also the last place.
    /// </summary>
    static int NumberOf(Call inCall, string inTable, object inRecord) => Places.MakeRoom(inCall.Db, inTable, inRecord, inCall.Form.Number("index", int.MaxValue));

    static void Link(Call inCall, int inLevel, int inSubject)
    {
        inCall.RequireExisting("levels", inLevel);
        inCall.RequireExisting("subjects", inSubject);
        inCall.Db.Execute("INSERT OR IGNORE INTO levelSubjects (levelId, subjectId) VALUES (@inLevel, @inSubject)", new { inLevel, inSubject });
    }

    static int Language(string inCode) => inCode switch
    {
        "ar" => 1,
        "en" => 10,
        "fr" => 14,
        _ => throw Refused.Value(),
    };

    static Chapter CreateChapter(Call inCall) => Chapters.Find(inCall.Db, inCall.Once(() =>
    {
        var title = inCall.Form.Text("name");
        return Store(inCall, new CourseChapter { title = title, longTitle = title }).id;
    })) ?? throw Refused.NotFound();

    static Chapter UpdateChapter(Call inCall) => Chapters.Find(inCall.Db, inCall.Once(() =>
    {
        var chapter = inCall.Db.First<CourseChapter>("SELECT * FROM chapters WHERE id = @id", new { id = inCall.Id("id") }) ?? throw Refused.NotFound();
        var title = inCall.Form.Text("name", chapter.title);
        if (chapter.longTitle == chapter.title)
            chapter.longTitle = title;
        chapter.title = title;
        return Store(inCall, chapter).id;
    })) ?? throw Refused.NotFound();

    static Chapter Store(Call inCall, CourseChapter inChapter)
    {
        var (level, subject, type) = (inChapter.levelId, inChapter.subjectId, inChapter.chapterTypeId);
        inCall.Form.Fill(inChapter, ChapterKeys);
        // An authoring tool that doesn't know the chapter's level, subject or type sends 0: that must not move the chapter.
        foreach (var place in new[] { "levelId", "subjectId", "chapterTypeId" })
            if (inCall.Form.Number(place, 0) != 0)
                inCall.Form.Fill(inChapter, place);
        inCall.RequireExisting("levels", inChapter.levelId);
        inCall.RequireExisting("subjects", inChapter.subjectId);
        inCall.RequireExisting("chapterTypes", inChapter.chapterTypeId);
        if (inChapter.chapterTypeId != type)
        {
            var exam = inCall.Db.First<CourseChapter>("SELECT 2 AS chapterCategory, chapterTime FROM examTypes WHERE chapterTypeId = @chapterTypeId", inChapter) ?? new();
            (inChapter.chapterCategory, inChapter.chapterTime) = (exam.chapterCategory, exam.chapterTime);
        }
        // A chapter that is moved without a new position comes last.
        if (inChapter.id == 0 || inCall.Form.Has("index") || (level, subject, type) != (inChapter.levelId, inChapter.subjectId, inChapter.chapterTypeId))
            inChapter.index = NumberOf(inCall, "chapters", inChapter);
        if (inChapter.id == 0)
            inCall.Db.Insert("chapters", inChapter);
        else
            inCall.Db.Update("chapters", inChapter);
        return Chapters.Find(inCall.Db, inChapter.id)!;
    }

    /// <summary>
    /// Returns the chapter types: first those with chapters in this subject and level, then those that the subject has in other levels. Each gets a
    /// new "index", by which the authoring tool sorts them.
    /// </summary>
    static List<ChapterType> TypesOfSubject(Call inCall)
    {
        var subject = inCall.Id("id");
        var used = inCall.Db.Query<int>("SELECT DISTINCT chapterTypeId FROM chapters WHERE subjectId = @subject", new { subject });
        List<ChapterType> types = [.. Subjects.Groups(inCall, inCall.Id("l"), subject).OrderBy(static type => type.chapters.Count == 0).ThenBy(type => !used.Contains(type.id))];
        foreach (var (place, type) in types.Index())
            type.index = place;
        return types;
    }

    static List<Chapter> ChaptersOfGroup(Call inCall)
    {
        var chapters = Subjects.ChaptersOfGroup(inCall.Db, inCall.Id("l"), inCall.Id("id"), inCall.Id("t"));
        var busy = InUse(inCall);
        foreach (var chapter in chapters)
            chapter.isAvailableToEdit = !busy.Contains(chapter.id);
        return chapters;
    }

    static Chapter OpenChapter(Call inCall)
    {
        var chapter = Chapters.ForEditing(inCall, inCall.Id("c"));
        chapter.isAvailableToEdit = !InUse(inCall).Contains(chapter.id);
        Hold(inCall, chapter.id);
        return chapter;
    }

    /// <summary>The chapters that colleagues have open.</summary>
    static List<int> InUse(Call inCall) => inCall.Db.Query<int>("SELECT chapterId FROM openings WHERE userId <> @id AND heardAt BETWEEN @oldest AND @latest",
        new { inCall.User.id, oldest = Clock.Text(inCall.Time - Silence), latest = Clock.Text(inCall.Time + Silence) });

    static object? Hold(Call inCall, int inChapter)
    {
        inCall.RequireExisting("chapters", inChapter);
        inCall.Db.Execute("INSERT OR REPLACE INTO openings (chapterId, userId, heardAt) VALUES (@inChapter, @id, @Now)", new { inChapter, inCall.User.id, inCall.Now });
        return null;
    }

    /// <summary>Marks the chapter as closed by the caller. Colleagues may still have it open.</summary>
    static object? Release(Call inCall)
    {
        inCall.Db.Execute("DELETE FROM openings WHERE chapterId = @chapter AND userId = @id", new { chapter = inCall.Id("c"), inCall.User.id });
        return null;
    }

    static List<TemplateCount> CountTemplates(Call inCall)
    {
        var uses = inCall.Db.Query<TemplateUse>("""
            SELECT templateId, levelId, subjectId, count(*) AS count FROM questions
            JOIN exercises ON exercises.id = exerciseId JOIN chapters ON chapters.id = chapterId
            GROUP BY templateId, levelId, subjectId
            """);
        var level = inCall.Id("l");
        return [.. uses.GroupBy(use => use.templateId).Select(template => new TemplateCount
        {
            templateId = template.Key,
            totalCount = template.Sum(use => use.count),
            totalInLevel = template.Where(use => use.levelId == level).Sum(use => use.count),
            perSubject = [.. template.Where(use => use.levelId == level).Select(use => new SubjectCount { subject = use.subjectId, count = use.count })],
        })];
    }

    sealed class TemplateUse
    {
        public int templateId = 0, levelId = 0, subjectId = 0, count = 0;
    }
}
