using System.Text.Json;
using System.Text.RegularExpressions;
using Norvel.Content.Pictures;
using Norvel.Content.Sources;
using Norvel.Content.Templates;
using Norvel.Content.Voices;
using Norvel.Exercises;

namespace Norvel.Content.Building;

/// <summary>Reads the content folder and makes the whole course of it. Checking is the same work with the result thrown away.</summary>
sealed partial class CourseBuilder
{
    const string CourseFile = "course.json", ProgramFile = "program.json", TreasureFile = "treasures.json";
    /// <summary>In a number, the place of an exercise or a question has two digits.</summary>
    const int MostPlaces = 99;
    internal static readonly Dictionary<string, int> ContentLanguages = new() { ["ar"] = 1, ["en"] = 10, ["fr"] = 14 };
    static readonly Dictionary<string, int> Rewards = new() { ["doughnuts"] = 1, ["cakes"] = 2, ["coins"] = 3 };

    readonly string folder;
    readonly LayoutBook layouts;
    readonly Dictionary<TemplateName, KindSource> templates;
    readonly HashSet<string> documents;
    readonly ProgramSource? program;
    readonly PlayJudge? judge;

    public CourseBuilder(string inContentFolder)
    {
        folder = inContentFolder;
        Library = new PictureLibrary(folder, Faults);
        Icons = new IconBook(folder, Library, Faults);
        Voices = new VoiceBook(folder, Faults);
        layouts = new LayoutBook(Faults);
        documents = [.. DocumentWriter.Names(folder)];
        DocumentWriter.Check(folder, Faults);
        templates = TemplateFile.ReadKinds(folder, Faults);
        program = Faults.Read<ProgramSource>(folder, ProgramFile);
        judge = program is null ? null : new PlayJudge(program.remoteConfig);
    }

    [GeneratedRegex(@"/(\d{1,9})-.+\.json$")]
    private static partial Regex ChapterName();

    public Faults Faults { get; } = new();

    public PictureLibrary Library { get; }

    public IconBook Icons { get; }

    public VoiceBook Voices { get; }

    public Course Build()
    {
        Library.CheckDrawings(Faults);
        var course = new Course();
        var source = Faults.Read<CourseSource>(folder, CourseFile) ?? new CourseSource();
        AddSubjects(course, source);
        AddChapters(course, source);
        CheckKinds(course);
        AddProgram(course, program ?? new ProgramSource());
        new TreasureBuilder(Icons, Faults, TreasureFile).Add(course, Faults.Read<TreasureSource>(folder, TreasureFile) ?? new TreasureSource());
        CheckTranslations(course);
        course.languageContents = new TextBuilder(folder, Faults).Build(course.languages);
        course.iconCategories = Icons.Categories;
        course.clips = Voices.Clips;
        course.clipCategories = VoiceBook.Categories.ToList();
        course.icons = Icons.All.ToList();
        return course;
    }

    void AddSubjects(Course inCourse, CourseSource inSource)
    {
        // Said once, and not for every chapter.
        foreach (var (things, count) in new[] { ("years", inSource.years.Count), ("subjects", inSource.subjects.Count), ("groups", inSource.groups.Count) })
            if (count == 0)
                Faults.Add(CourseFile, $"there are no {things}: every chapter belongs to one", inAbout: things);
        foreach (var year in inSource.years)
            inCourse.levels.Add(new Level { id = year.id, name = year.name, index = inCourse.levels.Count + 1, isDev = year.workshop });
        foreach (var group in inSource.groups)
            inCourse.chapterTypes.Add(new ChapterType { id = group.id, name = group.name, index = inCourse.chapterTypes.Count + 1 });
        foreach (var subject in inSource.subjects)
        {
            var place = $"subject {inCourse.subjects.Count + 1}";
            var levels = subject.years.Select(year => FindYear(inSource, year, CourseFile, place, "years")?.id ?? 0).ToList();
            if (!ContentLanguages.ContainsKey(subject.language))
                Faults.Add(CourseFile, Unknown("language", subject.language, ContentLanguages.Keys), place, "language");
            if (!Rewards.ContainsKey(subject.reward))
                Faults.Add(CourseFile, Unknown("reward", subject.reward, Rewards.Keys), place, "reward");
            inCourse.subjects.Add(new CourseSubject
            {
                id = subject.id, levelId = levels.FirstOrDefault(), index = inCourse.subjects.Count + 1, title = subject.title, description = subject.about,
                iconId = Icons.GetId(IconBook.Levels, subject.picture, CourseFile), language = ContentLanguages.GetValueOrDefault(subject.language, 1),
                isLanguage = subject.languageSubject, isSpecial = subject.special, isComingSoon = subject.comingSoon,
                rewardType = Rewards.GetValueOrDefault(subject.reward, 2), levels = levels,
            });
        }

        foreach (var (place, tag) in inSource.tags.Index())
            inCourse.labels.Add(new Label
            {
                id = tag.id, label = tag.name, levelId = FindYear(inSource, tag.year, CourseFile, $"tag {place + 1}")?.id ?? 0,
                subjectId = FindSubject(inSource, tag.subject, CourseFile, $"tag {place + 1}")?.id ?? 0,
            });
        CheckNumbers("years", inCourse.levels.Select(level => level.id), inMost: 99);
        CheckNumbers("subjects", inCourse.subjects.Select(subject => subject.id), inMost: 99);
        CheckNumbers("groups", inCourse.chapterTypes.Select(type => type.id));
        CheckNumbers("tags", inCourse.labels.Select(label => label.id), inMost: 999);
    }

    /// <param name="inMost">The authoring tool numbers what is made there from the next one on.</param>
    void CheckNumbers(string inWhat, IEnumerable<int> inIds, int inMost = int.MaxValue)
    {
        foreach (var id in inIds.CountBy(id => id))
            if (id.Value > 1)
                Faults.Add(CourseFile, $"two {inWhat} have the number {id.Key}");
            else if (id.Key < 1 || id.Key > inMost)
                Faults.Add(CourseFile, $"{inWhat} have numbers from 1 to {inMost}, not {id.Key}");
    }

    /// <summary>A mistyped name is a fault, but whatever needs it can be checked all the same.</summary>
    YearSource? FindYear(CourseSource inSource, string inName, string inFile, string inPlace = "", string inKey = "year") =>
        Find(inSource.years, static year => year.name, "year", inName, inFile, inPlace, inKey);

    SubjectSource? FindSubject(CourseSource inSource, string inName, string inFile, string inPlace = "") =>
        Find(inSource.subjects, static subject => subject.name, "subject", inName, inFile, inPlace, "subject");

    T? Find<T>(List<T> inAll, Func<T, string> inNameOf, string inWhat, string inName, string inFile, string inPlace, string inKey) where T : class
    {
        var found = inAll.Find(one => inNameOf(one) == inName);
        if (found is not null || inAll.Count == 0)
            return found;
        var names = inAll.Select(inNameOf).ToList();
        Faults.Add(inFile, Unknown(inWhat, inName, names), inPlace, inKey);
        return inAll.Find(one => inNameOf(one) == Guess.Nearest(inName, names));
    }

    static string Unknown(string inWhat, string inName, IEnumerable<string> inNames) => inName == ""
        ? $"\"{inWhat}\" is missing: write one of {Listed(inNames)}"
        : $"the {inWhat} \"{inName}\" doesn't exist{Guess.Ask(inName, inNames, $": write one of {Listed(inNames)}")}";

    static string Listed(IEnumerable<string> inNames) => string.Join(", ", inNames.Select(static name => $"\"{name}\""));

    void AddChapters(Course inCourse, CourseSource inSource)
    {
        var chapters = new SortedDictionary<int, string>();
        foreach (var file in SourceFiles.List(folder, "course", "*").Where(file => Path.GetExtension(file).ToUpperInvariant() is ".JSON" or ".TXT"))
        {
            var number = ChapterName().Match(file) is { Success: true } match ? int.Parse(match.Groups[1].Value) : 0;
            // The authoring tool numbers its own chapters from 1000 on.
            if (number is < 1 or >= 1000)
                Faults.Add(file, "the name must begin with the chapter's number, 1 to 999, and end with .json: \"301-at-home.json\"");
            else if (!chapters.TryAdd(number, file))
                Faults.Add(file, $"has the same number as {chapters[number]}");
        }

        foreach (var (id, file) in chapters)
            if (Faults.Read<ChapterSource>(folder, file) is { } chapter)
                AddChapter(inCourse, inSource, chapter, id, file);

        // What can be played stands first, however late it was written.
        foreach (var shelf in inCourse.chapters.GroupBy(chapter => (chapter.levelId, chapter.subjectId)))
            foreach (var (place, chapter) in shelf.OrderBy(chapter => chapter.isComingSoon).ThenBy(chapter => !chapter.isUnlocked).ThenBy(chapter => chapter.id).Index())
                chapter.index = place + 1;
    }

    void AddChapter(Course inCourse, CourseSource inSource, ChapterSource inChapter, int inId, string inFile)
    {
        var year = FindYear(inSource, inChapter.year, inFile);
        var subjectId = FindSubject(inSource, inChapter.subject, inFile)?.id;
        var group = Find(inCourse.chapterTypes, static type => type.name, "group", inChapter.group, inFile, "", "group");
        if (year is null || subjectId is null || group is null)
            return;

        var subject = inCourse.subjects.First(subject => subject.id == subjectId);
        if (!subject.levels.Contains(year.id))
            Faults.Add(inFile, $"{year.name} does not learn {inChapter.subject}: that subject is for {string.Join(", ", inSource.subjects.Find(known => known.id == subject.id)!.years)}", inAbout: "subject");
        var chapter = new CourseChapter
        {
            id = inId, subjectId = subject.id, levelId = year.id, chapterTypeId = group.id, iconId = Icons.GetId(IconBook.Levels, inChapter.picture, inFile),
            title = Typography.Write(inChapter.title, subject.language), description = Typography.Write(inChapter.about, subject.language),
            longTitle = Typography.Write(inChapter.longTitle == "" ? inChapter.title : inChapter.longTitle, subject.language),
            chapterCategory = inChapter.examSeconds > 0 ? 2 : 1, chapterTime = inChapter.examSeconds, language = subject.language,
            isUnlocked = !inChapter.locked, isComingSoon = inChapter.comingSoon,
        };
        if (string.IsNullOrWhiteSpace(chapter.title))
            Faults.Add(inFile, "\"title\" is missing: write the chapter's name, such as \"title\": \"In our house\"", inAbout: "title");
        inCourse.chapters.Add(chapter);

        var tags = inCourse.labels.Where(label => label.levelId == year.id && label.subjectId == subject.id).ToList();
        var builder = new QuestionBuilder(new ChapterDesk(inFile, chapter, tags, Icons, Voices, documents, Faults), templates, layouts, judge);
        foreach (var source in inChapter.exercises)
            AddExercise(chapter, source, builder, inFile);
    }

    // Numbers follow the place in the file (chapter 301, exercise 30102, question 3010204).
    void AddExercise(Chapter inChapter, ExerciseSource inSource, QuestionBuilder inBuilder, string inFile)
    {
        var index = inChapter.exercises.Count;
        var exercise = new Exercise { id = inChapter.id * 100 + index + 1, chapterId = inChapter.id, title = inSource.title, index = index, displayIndex = index + 1 };
        inChapter.exercises.Add(exercise);
        if (inSource.questions.Count == 0)
            Faults.Add(inFile, "it has no questions yet: write them between [ and ] after \"questions\":", $"exercise {index + 1}", "questions");
        if (index >= MostPlaces || inSource.questions.Count > MostPlaces)
            Faults.Add(inFile, $"a chapter has room for {MostPlaces} exercises, and an exercise for {MostPlaces} questions");
        for (var i = 0; i < inSource.questions.Count; i++)
        {
            inSource.questions[i].situation ??= inSource.situation;
            if (inBuilder.Build(inSource.questions[i], exercise.id * 100 + i + 1, exercise.id, i + 1) is { } question)
                exercise.questions.Add(question);
        }
    }

    /// <summary>Said once, and not for every question.</summary>
    void CheckKinds(Course inCourse)
    {
        var used = inCourse.chapters.SelectMany(static chapter => chapter.exercises).SelectMany(static exercise => exercise.questions).Select(static question => question.templateId).ToHashSet();
        foreach (var (name, kind) in templates.Where(kind => kind.Value.isDone && used.Contains(kind.Value.id)))
            if (ExerciseAssets.WhyUnknown(kind.reference, templates.Values.Select(static known => known.reference)) is { } reason)
                Faults.Add(TemplateFile.Name, $"lessons use {name}, but nobody can play it yet: {reason}");
    }

    void AddProgram(Course inCourse, ProgramSource inSource)
    {
        inCourse.countries = inSource.countries;
        inCourse.languages = inSource.languages;
        inCourse.remoteConfig = JsonSerializer.SerializeToElement(inSource.remoteConfig, Json.Output);
        inCourse.ignoredErrors = inSource.ignoredErrors;
        inCourse.translations = inSource.translations;
        if (inSource.languages.Count(language => language.isDefault) != 1)
            Faults.Add(ProgramFile, "exactly one language must be the default");
        foreach (var country in inSource.countries.Where(country => country.states.Count == 0))
            Faults.Add(ProgramFile, $"\"{country.name}\" has no states");
        if (inSource.ignoredErrors.Any(error => error.name == ""))
            Faults.Add(ProgramFile, "an ignored error without a name would hide every error");
    }

    /// <summary>Each family reads these in its own language.</summary>
    void CheckTranslations(Course inCourse)
    {
        var known = inCourse.translations.Where(static text => text.ar != "" && text.fr != "" && text.en != "").Select(static text => text.text).ToHashSet();
        IEnumerable<string> names =
        [
            .. inCourse.countries.SelectMany(static country => country.states.Select(static state => state.name).Prepend(country.name)),
            .. inCourse.levels.Where(static level => !level.isDev).Select(static level => level.name),
            .. inCourse.rewardCategories.SelectMany(static category => new[] { category.title, category.description }),
            .. inCourse.rewardCategories.SelectMany(static category => category.rewards).SelectMany(static reward => new[] { reward.title, reward.description, reward.secondDescription }),
            .. inCourse.petItemCategories.Select(static category => category.title),
            .. inCourse.competitions.SelectMany(static contest => new[] { contest.displayedTitle, contest.description }),
            .. inCourse.competitions.SelectMany(static contest => contest.gifts).SelectMany(static gift => new[] { gift.giftName, gift.giftOrder }),
            .. inCourse.notifications.SelectMany(static message => new[] { message.title, message.body, message.actionLabel }),
        ];
        foreach (var name in names.Where(name => name != "" && !known.Contains(name)))
            Faults.Add(ProgramFile, $"\"{name}\" is missing in \"translations\", or one of its languages");
    }
}
