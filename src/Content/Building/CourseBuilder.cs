/*
 * Turns the JSON files of the content folder into one Course and collects what is wrong with them
 * in Faults instead of stopping at the first mistake. The constructor reads what chapters share,
 * such as templates, documents and the program settings. Build then adds years, groups, subjects
 * and tags, whose names AddSubjects maps to ids, and after them the chapters, which refer to those
 * names. Exercises and questions get their ids from their position, and each chapter has its own
 * QuestionBuilder. Program data, translations, pictures and clips follow, because they depend on
 * earlier steps.
 */
using System.Text.Json;
using Norvel.Content.Pictures;
using Norvel.Content.Sources;
using Norvel.Content.Templates;
using Norvel.Content.Voices;
using Norvel.Messages;

namespace Norvel.Content.Building;

/// <summary>Reads the content folder and builds the whole course from it. A check of the content does the same and discards the result.</summary>
sealed class CourseBuilder
{
    const string CourseFile = "course.json", ProgramFile = "program.json", TreasureFile = "treasures.json";
    /// <summary>
    /// The id travels from the subject to its chapters and, through ChapterDesk, to the voices: a
    /// subject in "fr" gets 14, so the clips of its chapters are requested with language 14.
    /// </summary>
    internal static readonly Dictionary<string, int> ContentLanguages = new() { ["ar"] = 1, ["en"] = 10, ["fr"] = 14 };
    static readonly Dictionary<string, int> rewards = new() { ["doughnuts"] = 1, ["cakes"] = 2, ["coins"] = 3 };

    readonly string folder;
    /// <summary>
    /// Ids by name. AddSubjects fills these maps, so an IdOf for a year, subject or group finds
    /// nothing before it has run.
    /// </summary>
    readonly Dictionary<string, int> years = [], subjects = [], groups = [];
    readonly Dictionary<TemplateName, KindSource> templates;
    /// <summary>
    /// Bare file names without folders, because ChapterDesk compares them with what follows
    /// "{res}/" in an address, up to a "?": "{res}/exam.pdf?page=2" is looked up as "exam.pdf".
    /// </summary>
    readonly HashSet<string> documents;
    readonly ProgramSource program;
    readonly PlayJudge judge;

    public CourseBuilder(string inContentFolder)
    {
        folder = inContentFolder;
        Library = new PictureLibrary(folder, Faults);
        Icons = new IconBook(folder, Library, Faults);
        Voices = new VoiceBook(folder, Faults);
        documents = [.. SourceFiles.List(folder, "documents", "*").Select(static file => Path.GetFileName(file))];
        templates = TemplateFile.ReadKinds(folder, Faults);
        // Empty settings stand in for a file that gives no result, so that the constructor can
        // finish and Build can decide whether to go on.
        program = Faults.Read<ProgramSource>(folder, ProgramFile) ?? new ProgramSource();
        judge = new PlayJudge(program.remoteConfig);
    }

    /// <summary>
    /// The initializer runs before the constructor's body, which already hands this list to the
    /// library, the icons and the voices.
    /// </summary>
    public Faults Faults { get; } = new();

    public PictureLibrary Library { get; }

    public IconBook Icons { get; }

    public VoiceBook Voices { get; }

    /// <summary>
    /// Returns a course even when there are faults, and an empty one when a basic file can't be
    /// read. The caller has to look at Faults to know whether the result is usable.
    /// </summary>
    public Course Build()
    {
        var course = new Course();
        // All chapters need this file and those that the constructor has read. If one can't be read, every chapter would seem to have faults.
        if (Faults.Read<CourseSource>(folder, CourseFile) is not { } source || Faults.Found.Any(static fault => fault.Line > 0))
            return course;
        AddSubjects(course, source);
        AddChapters(course);
        AddProgram(course);
        new TreasureBuilder(Icons, Faults, TreasureFile).Add(course, Faults.Read<TreasureSource>(folder, TreasureFile) ?? new TreasureSource());
        // Must come after AddProgram, which sets the translations: without them, every name would
        // be reported as missing. The texts in the next step need the languages from there too.
        CheckTranslations(course);
        course.languageContents = new TextBuilder(folder, Faults).Build(course.languages);
        course.iconCategories = Icons.Categories;
        // Taken after the chapters are built, because their questions request clips from Voices
        // through ChapterDesk.
        course.clips = Voices.Clips;
        course.clipCategories = VoiceBook.Categories.ToList();
        course.icons = Icons.All.ToList();
        foreach (var icon in course.icons.GroupBy(icon => icon.id).Where(group => group.Count() > 1))
            Faults.Add(IconBook.PictureFile, $"the pictures {string.Join(" and ", icon.Select(icon => $"\"{icon.name}\""))} have the same number, {icon.Key}");
        return course;
    }

    void AddSubjects(Course inCourse, CourseSource inSource)
    {
        // Years come before subjects, and both before tags, because the later ones look up the ids
        // of the earlier ones by name. The index follows the order in the file, from 1.
        foreach (var year in inSource.years)
        {
            years[year.name] = year.id;
            inCourse.levels.Add(new Level { id = year.id, name = year.name, index = inCourse.levels.Count + 1, isDev = year.workshop });
        }

        foreach (var group in inSource.groups)
        {
            groups[group.name] = group.id;
            inCourse.chapterTypes.Add(new ChapterType { id = group.id, name = group.name, index = inCourse.chapterTypes.Count + 1 });
        }

        foreach (var subject in inSource.subjects)
        {
            subjects[subject.name] = subject.id;
            // An unknown year is reported and stays in the list as 0. The first year also becomes
            // the subject's levelId, which is 0 for a subject without years.
            var levels = subject.years.Select(year => IdOf("year", year, years, CourseFile)).ToList();
            inCourse.subjects.Add(new CourseSubject
            {
                id = subject.id, levelId = levels.FirstOrDefault(), index = inCourse.subjects.Count + 1, title = subject.title, description = subject.about,
                iconId = Icons.GetId(IconBook.Levels, subject.picture, CourseFile), language = IdOf("language", subject.language, ContentLanguages, CourseFile),
                isLanguage = subject.languageSubject,
                rewardType = IdOf("reward", subject.reward, rewards, CourseFile), levels = levels,
            });
        }

        foreach (var tag in inSource.tags)
            inCourse.labels.Add(new Label { id = tag.id, label = tag.name, levelId = IdOf("year", tag.year, years, CourseFile), subjectId = IdOf("subject", tag.subject, subjects, CourseFile) });
        CheckNumbers("years", inCourse.levels.Select(level => level.id), inMost: 99);
        CheckNumbers("subjects", inCourse.subjects.Select(subject => subject.id), inMost: 99);
        CheckNumbers("groups", inCourse.chapterTypes.Select(type => type.id));
        CheckNumbers("tags", inCourse.labels.Select(label => label.id), inMost: 999);
    }

    /// <param name="inMost">The highest allowed id. Records created in the authoring tool get higher ones.</param>
    void CheckNumbers(string inWhat, IEnumerable<int> inIds, int inMost = int.MaxValue)
    {
        // Ids 3, 3 and 0 give two faults: one for the repeated 3 and one for 0, which is out of
        // range. An id that is both repeated and out of range is reported only as repeated.
        foreach (var id in inIds.CountBy(id => id))
            if (id.Value > 1)
                Faults.Add(CourseFile, $"two {inWhat} have the number {id.Key}");
            else if (id.Key < 1 || id.Key > inMost)
                Faults.Add(CourseFile, $"{inWhat} have numbers from 1 to {inMost}, not {id.Key}");
    }

    /// <returns>The id, or 0 for a name that doesn't exist, which is a fault.</returns>
    int IdOf(string inWhat, string inName, Dictionary<string, int> inIds, string inFile)
    {
        // A failed lookup sets id to 0, so callers can go on and report further faults.
        if (!inIds.TryGetValue(inName, out var id))
            Faults.Add(inFile, $"the {inWhat} \"{inName}\" doesn't exist");
        return id;
    }

    /// <summary>
    /// Only the first problem with a file's name or number is reported, and such a file isn't read.
    /// Afterwards the chapters of each year and subject are numbered from 1: those with exercises
    /// before empty ones, then unlocked before locked, then by id. With 301 locked, 302 empty and
    /// 305 open, the order is 305, 301, 302.
    /// </summary>
    void AddChapters(Course inCourse)
    {
        foreach (var file in SourceFiles.List(folder, "course", "*"))
            // Chapters created in the authoring tool get the ids from 1000 on.
            if (!int.TryParse(Path.GetFileName(file).Split('-')[0], out var id) || id is < 1 or >= 1000)
                Faults.Add(file, "the name must begin with the chapter's number, 1 to 999, such as \"301-at-home.json\"");
            else if (inCourse.chapters.Exists(chapter => chapter.id == id))
                Faults.Add(file, "another chapter has the same number");
            else if (Faults.Read<ChapterSource>(folder, file) is { } chapter)
                AddChapter(inCourse, chapter, id, file);

        // Chapters that can be played come first, even if they were written later.
        foreach (var shelf in inCourse.chapters.GroupBy(chapter => (chapter.levelId, chapter.subjectId)))
            foreach (var (place, chapter) in shelf.OrderBy(chapter => chapter.exercises.Count == 0).ThenBy(chapter => !chapter.isUnlocked).ThenBy(chapter => chapter.id).Index())
                chapter.index = place + 1;
    }

    void AddChapter(Course inCourse, ChapterSource inChapter, int inId, string inFile)
    {
        // All three names are looked up before the first return, so that one run reports each
        // unknown one. Without a subject there is no language and no choice of tags, so the
        // chapter is left out; an unknown year or group only leaves a 0.
        var (yearId, subjectId, groupId) = (IdOf("year", inChapter.year, years, inFile), IdOf("subject", inChapter.subject, subjects, inFile), IdOf("group", inChapter.group, groups, inFile));
        if (inCourse.subjects.Find(subject => subject.id == subjectId) is not { } subject)
            return;
        // An unknown year was already reported by IdOf, so 0 is skipped here.
        if (yearId > 0 && !subject.levels.Contains(yearId))
            Faults.Add(inFile, $"{inChapter.year} does not learn {inChapter.subject}");
        // The time for an exam decides the category: 3600 seconds give category 2 and chapterTime
        // 3600, while 0 gives category 1.
        var chapter = new CourseChapter
        {
            id = inId, subjectId = subject.id, levelId = yearId, chapterTypeId = groupId, iconId = Icons.GetId(IconBook.Levels, inChapter.picture, inFile),
            title = inChapter.title, description = inChapter.about,
            longTitle = inChapter.longTitle == "" ? inChapter.title : inChapter.longTitle,
            chapterCategory = inChapter.examSeconds > 0 ? 2 : 1, chapterTime = inChapter.examSeconds, language = subject.language,
            isUnlocked = !inChapter.locked,
        };
        // Added before its exercises are built, so the chapter stays in the course, and its number
        // stays taken, whatever faults they have.
        inCourse.chapters.Add(chapter);

        // ChapterDesk finds tags by name in this list alone, so a tag of another year or subject
        // counts as a fault.
        var tags = inCourse.labels.Where(label => label.levelId == yearId && label.subjectId == subject.id).ToList();
        var builder = new QuestionBuilder(new ChapterDesk(inFile, chapter, tags, Icons, Voices, documents, Faults), templates, judge);
        foreach (var source in inChapter.exercises)
            AddExercise(chapter, source, builder, inFile);
    }

    // Ids follow from the position in the file: chapter 301, exercise 30102, question 3010204.
    void AddExercise(Chapter inChapter, ExerciseSource? inSource, QuestionBuilder inBuilder, string inFile)
    {
        // Counted before the exercise is added: the second one of chapter 301 has index 1,
        // displayIndex 2 and id 301 * 100 + 1 + 1 = 30102. Ids can't clash between chapters as
        // long as each has at most 99 exercises.
        var index = inChapter.exercises.Count;
        var exercise = new Exercise { id = inChapter.id * 100 + index + 1, chapterId = inChapter.id, index = index, displayIndex = index + 1 };
        // Added before the check for null, so that a broken exercise keeps its place and the ids
        // of those after it don't shift.
        inChapter.exercises.Add(exercise);
        if (inSource is null || inSource.questions.Contains(null!))
        {
            Faults.Add(inFile, "it is null, or one of its questions", $"exercise {index + 1}");
            return;
        }

        exercise.title = inSource.title;
        // The place counts questions that Build rejects too. The fourth question of exercise 30102
        // is 30102 * 100 + 3 + 1 = 3010204, even if the third one is missing from the result.
        foreach (var (place, source) in inSource.questions.Index())
        {
            // A question's own situation wins over that of its exercise. This has to be settled
            // before Build receives the question.
            source.situation ??= inSource.situation;
            if (inBuilder.Build(source, exercise.id * 100 + place + 1, exercise.id, place + 1) is { } question)
                exercise.questions.Add(question);
        }
    }

    void AddProgram(Course inCourse)
    {
        inCourse.countries = program.countries;
        inCourse.languages = program.languages;
        inCourse.remoteConfig = JsonSerializer.SerializeToElement(program.remoteConfig, Json.Output);
        inCourse.ignoredErrors = program.ignoredErrors;
        inCourse.translations = program.translations;
        // No default is as much a fault as two.
        if (program.languages.Count(language => language.isDefault) != 1)
            Faults.Add(ProgramFile, "exactly one language must be the default");
        foreach (var country in program.countries.Where(country => country.states.Count == 0))
            Faults.Add(ProgramFile, $"\"{country.name}\" has no states");
        if (program.ignoredErrors.Any(error => error.name == ""))
            Faults.Add(ProgramFile, "an ignored error without a name would hide every error");
        // The first three parts of the version of the assembly that contains LumoraGame. If it is
        // 2.3.0 and a minimum is 2.4.0, the loop below adds a fault; Android and iOS are checked
        // separately.
        var (own, versions) = (typeof(LumoraGame).Assembly.GetName().Version!.ToString(3), program.remoteConfig.versionParams);
        foreach (var oldest in new[] { versions.minSupportedAndroidVersion, versions.minSupportedIosVersion }.Where(oldest => VersionComparerSystem.IsOutDated(own, oldest)))
            Faults.Add(ProgramFile, $"only programs from {oldest} on would be served, and this one is {own}: it would turn everybody away");
    }

    /// <summary>Adds a fault for each name that isn't translated: every family reads these names in its own language.</summary>
    void CheckTranslations(Course inCourse)
    {
        // A text counts as known only with all three languages filled in. Translations would
        // silently show the untranslated text for an empty one, so the gap has to be found here.
        var known = inCourse.translations.Where(static text => text.ar != "" && text.fr != "" && text.en != "").Select(static text => text.text).ToHashSet();
        IEnumerable<string> names =
        [
            .. inCourse.countries.SelectMany(static country => country.states.Select(static state => state.name).Prepend(country.name)),
            .. inCourse.levels.Where(static level => !level.isDev).Select(static level => level.name),
            .. inCourse.subjects.Where(static subject => !subject.isLanguage).SelectMany(static subject => new[] { subject.title, subject.description }),
            .. inCourse.rewardCategories.SelectMany(static category => new[] { category.title, category.description }),
            .. inCourse.rewardCategories.SelectMany(static category => category.rewards).SelectMany(static reward => new[] { reward.title, reward.description, reward.secondDescription }),
            .. inCourse.petItemCategories.Select(static category => category.title),
            .. inCourse.competitions.SelectMany(static contest => new[] { contest.displayedTitle, contest.description }),
            .. inCourse.competitions.SelectMany(static contest => contest.gifts).SelectMany(static gift => new[] { gift.giftName, gift.giftOrder }),
            .. inCourse.notifications.SelectMany(static message => new[] { message.title, message.body, message.actionLabel }),
        ];
        // Empty names are optional texts and need no translation. Others must match the text of an
        // entry exactly, including case and spaces.
        foreach (var name in names.Where(name => name != "" && !known.Contains(name)))
            Faults.Add(ProgramFile, $"\"{name}\" is missing in \"translations\", or one of its languages");
    }
}
