using Norvel.App;
using Norvel.Editor.Situations;
using Norvel.Editor.Tree;
using Norvel.Editor.Trial;
using Norvel.Server;

namespace Norvel.Editor.Chapter;

/// <summary>A colleague was first in the same place, has deleted what is written here, or has given its question another template. The screen follows, and the author may take the own words along.</summary>
partial class EditModeSystem : IOffersWords
{
    /// <summary>Seconds in which several changes of a colleague become one message.</summary>
    const float Moment = 0.3f;

    /// <summary>What the author hasn't been told yet.</summary>
    /// <param name="Name">Of the exercise or question, where the sentence doesn't say itself what it is about.</param>
    sealed record News(string Sentence, string Name = "")
    {
        /// <summary>Asked at the last moment.</summary>
        public Func<bool> IsTrue = static () => true;
    }

    readonly List<News> news = [];
    /// <summary>The list as it stood before all of these.</summary>
    List<ExerciseModel> listBefore = [];
    /// <summary>What was put on the clipboard last.</summary>
    string copied = "";

    static List<ExerciseModel> Exercises => Application.GetEditorModel()!.selectedChapter!.Exercises;

    void LoadAgain(AppModel inRecord)
    {
        var outdated = from exercise in Exercises from question in exercise.Questions where exercise == inRecord || question == inRecord || question.Fields.Contains(inRecord) select question;
        if (outdated.FirstOrDefault() is not { } first) return;
        // The question may live on in another exercise.
        if (inRecord is ExerciseModel whole) Ask(whole, static _ => { }, () => Drop(whole));
        else LoadAgain(first);
    }

    /// <summary>Shows the question as the back-end has it by now.</summary>
    /// <param name="inIsTold">The author knows why.</param>
    /// <param name="inIsWhole">Also where nothing is in the way of what the author has written. Whoever isn't told why wanted to add something, and has no room for it.</param>
    public void LoadAgain(QuestionModel inQuestion, bool inIsTold = false, bool inIsWhole = false) => fields.WhenMade(inQuestion, done =>
    {
        var known = inQuestion.Fields.Prepend<AppModel>(inQuestion).ToDictionary(static record => record, StoredIn);
        Ask(inQuestion, reply =>
        {
            var newer = known.ToDictionary(static entry => entry.Key, static entry => StoredIn(entry.Key).Except(entry.Value).Select(static value => value.Key).ToList());
            if (ExerciseOf(inQuestion) != null) Show(inQuestion, Read(reply), newer, inIsTold ? null : NameOf(inQuestion), inIsWhole);
        }, () =>
        {
            if (Exercises.Find(exercise => exercise.Questions.Contains(inQuestion)) is not { } exercise) return;
            Ask(exercise, _ => Drop(inQuestion, inIsTold), () => Drop(exercise, inIsTold));
        }, done);

        static List<KeyValuePair<string, string>> StoredIn(AppModel inRecord) => [.. inRecord.Stored ?? []];
    });

    /// <param name="inNewer">Of each record, what was saved here since the question was asked for.</param>
    /// <param name="inName">By which its author hears of it; nothing for one who knows.</param>
    void Show(QuestionModel inQuestion, QuestionModel inStored, Dictionary<AppModel, List<string>> inNewer, string? inName, bool inIsWhole)
    {
        var isOther = inStored.templateId != inQuestion.templateId;
        var gone = inQuestion.Fields.FindAll(field => !Has(inStored, field));
        var isOvertaken = inQuestion.Fields.Except(gone).Prepend<AppModel>(inQuestion).Any(desk.IsOvertaken);
        if (!isOther && gone.Count == 0 && !isOvertaken && !inIsWhole) return;
        EndTrial(inKeepsLayout: !isOther && gone.Count == 0);
        LostWords.Add(gone.SelectMany(KeptChange.WordsOf));
        if (isOvertaken && inQuestion == SelectedQuestion) TakeKeyboard();
        Change(inQuestion, () =>
        {
            if (isOther || gone.Count > 0) Take(inQuestion, inStored);
            else TakeFields(inQuestion, inStored);
            Follow(inQuestion, inStored);
            // It follows from the time, and has no place in the form.
            if (inQuestion.time == inStored.time) inQuestion.timerType = inStored.timerType;
            foreach (var field in inStored.Fields) Follow(inQuestion.Fields.Find(own => own.id == field.id)!, field);
            Need<EditorSituationSystem>().Follow(inQuestion, inStored.situation);
        });
        var isOwn = isOther && Application.GetEditorModel()!.lateTemplates.Remove(inQuestion.id, out var late) && late == inStored.templateId;
        var told = isOwn ? EditorPopUpText.OwnTemplate : isOther ? EditorPopUpText.OtherTemplate : inIsWhole ? EditorPopUpText.Full : gone.Count > 0 ? EditorPopUpText.PartDeleted : EditorPopUpText.Overtaken;
        if (inName != null) Tell(new News(told, inName)
        {
            // Its author may delete it, or choose yet another template, before there is time to tell.
            IsTrue = () => !Need<MenuSystem>().IsLeaving(inQuestion) && !(isOther && (choices.ContainsKey(inQuestion) || inQuestion.templateId != inStored.templateId))
        });
        // Other changes were refused together with the layout, and are sent again.
        desk.TryAgain(inQuestion);

        void Follow(AppModel inRecord, AppModel inNow) => desk.Follow(inRecord, inNow, inNewer.GetValueOrDefault(inRecord) ?? []);
    }

    /// <summary>What is played there is no longer what there is.</summary>
    static void EndTrial(bool inKeepsLayout)
    {
        if (!inKeepsLayout) Need<DesignModePanel>().settings.DropChanges();
        Need<DesignModeSystem>().CloseDesignMode();
    }

    /// <summary>A message may be about another question than the one on the screen, or have to say several things.</summary>
    string NameOf(AppModel inWhole)
    {
        if (news.Count == 0) listBefore = Exercises.ConvertAll(static exercise => new ExerciseModel(exercise.id) { displayIndex = exercise.displayIndex, buttonType = exercise.buttonType, questions = [.. exercise.Questions] });
        var question = inWhole as QuestionModel;
        return NameInList.Of(listBefore.Find(exercise => question == null ? exercise.id == inWhole.GetId() : exercise.Questions.Contains(question)) ?? ExerciseOf(inWhole)!, question);
    }

    /// <summary>Where the list shows it; nothing when it no longer does. An exercise stands in itself.</summary>
    static ExerciseModel? ExerciseOf(AppModel inWhole) => Exercises.Find(exercise => exercise == inWhole || inWhole is QuestionModel question && exercise.Questions.Contains(question));

    static List<QuestionModel> QuestionsOf(AppModel inWhole) => inWhole is ExerciseModel exercise ? exercise.Questions : [(QuestionModel)inWhole];

    /// <summary>A question or an exercise is no longer part of the chapter.</summary>
    internal void Drop(AppModel inWhole, bool inIsTold = false)
    {
        // It may have gone from the list since it was asked for.
        if (ExerciseOf(inWhole) == null) return;
        var questions = QuestionsOf(inWhole);
        LostWords.Add(questions.SelectMany(static question => question.Fields.Prepend<AppModel>(question)).SelectMany(KeptChange.WordsOf));
        questions.ForEach(Need<EditorSituationSystem>().GiveUp);
        if (!inIsTold) Tell(EditorPopUpText.Deleted, NameOf(inWhole));
        if (inWhole is ExerciseModel whole) Need<MenuSystem>().Drop(whole);
        else Need<MenuSystem>().Drop(questions[0]);
    }

    /// <summary>Asks what there is of the record.</summary>
    /// <param name="inEnd">Called last, also when there is no answer.</param>
    /// <param name="inFailed">Called when nobody can say.</param>
    internal void Ask(AppModel inRecord, Action<string> inFound, Action inGone, Action? inEnd = null, Action? inFailed = null)
    {
        var request = Records.SaveRequest(inRecord, static () => []);
        (request.isSilent, request.repeats) = (true, Records.Repeats);
        DataBaseManager.SendRequest(request, reply =>
        {
            if (this.IsAlive()) inFound(reply);
            inEnd?.Invoke();
        }, error =>
        {
            if (this.IsAlive()) (DataBaseManager.IsGone(error) ? inGone : inFailed)?.Invoke();
            inEnd?.Invoke();
        }, true);
    }

    internal void Tell(string inSentence, string inName = "") => Tell(new News(inSentence, inName));

    void Tell(News inNews)
    {
        news.Add(inNews);
        OfferWords();
    }

    /// <summary>Together with the news.</summary>
    public void OfferWords()
    {
        CancelCall(nameof(TellAll));
        CallLater(nameof(TellAll), TellAll, Moment);
    }

    void TellAll()
    {
        // What the author is reading or asked at this moment comes first.
        if (Need<EditorPopupsView>().IsOpen)
        {
            OfferWords();
            return;
        }
        // However much has happened, each kind of news is one sentence. Names may read from the other side: each has a line of its own.
        var sentences = news.FindAll(static piece => piece.Sentence.Length > 0 && piece.IsTrue()).GroupBy(static piece => piece.Sentence, static piece => piece.Name)
            .Select(static kind => KeptWork.Some(kind.Where(static name => name.Length > 0), "\n") is { Length: > 0 } names ? $"{kind.Key}:\n{names}" : kind.Key);
        var (told, own) = (string.Join("\n\n", sentences), LostWords.Waiting);
        news.Clear();
        if (own.Count > 0) Offer(told, own);
        else if (told.Length > 0) Need<EditorPopupsSystem>().QuickInfo(told);
    }

    void Offer(string inNews, List<string> inWords)
    {
        Need<EditorPopupsSystem>().YesOrNoInfo($"{inNews}\nCopy what was left out ({KeptWork.Some(inWords.Select(Quotation.Of))}), to use it elsewhere?".Trim(), () =>
        {
            // The last words that were copied may still be waiting there for their place. Some systems have line ends of their own.
            var isThere = copied.Length > 0 && Host.ReadClipboard().ReplaceLineEndings() == copied.ReplaceLineEndings();
            copied = string.Join('\n', isThere ? inWords.Prepend(copied) : inWords);
            Host.WriteClipboard(copied);
            Answered();
        }, Answered, inYesIsHarmless: true);

        void Answered()
        {
            LostWords.Drop(inWords);
            if (LostWords.Waiting.Count > 0) OfferWords();
        }
    }
}
