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

    /// <summary>Each says at the last moment what is true then; nothing when it no longer is.</summary>
    readonly List<Func<string>> news = [];
    readonly List<string> copied = [];

    static List<ExerciseModel> Exercises => Application.GetEditorModel()!.selectedChapter!.Exercises;

    void LoadAgain(AppModel inRecord)
    {
        var outdated = from exercise in Exercises from question in exercise.Questions where exercise == inRecord || question == inRecord || question.Fields.Contains(inRecord) select question;
        if (outdated.FirstOrDefault() is not { } first) return;
        // The question may live on in another exercise.
        if (inRecord is ExerciseModel whole) Ask(whole, reply =>
        {
            if (IsElsewhere(whole, reply)) return;
            if (!desk.IsOvertaken(whole)) LoadAgain(first);
            else
            {
                Need<MenuSystem>().TakeOrder(whole, Json.Read<ExerciseModel>(reply).Questions);
                Tell((whole == Need<MenuSystem>().SelectedGroupQuestion?.Model ? "" : NameOf(whole)) + EditorPopUpText.Reordered);
            }
        }, () => Drop(whole));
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
            if (!IsElsewhere(inQuestion, reply) || PlaceOf(inQuestion) != null) Show(inQuestion, Read(reply), newer, inIsTold, inIsWhole);
        }, () =>
        {
            if (Exercises.Find(exercise => exercise.Questions.Contains(inQuestion)) is not { } exercise) return;
            Ask(exercise, _ => Drop(inQuestion, inIsTold), () => Drop(exercise, inIsTold));
        }, done);

        static List<KeyValuePair<string, string>> StoredIn(AppModel inRecord) => [.. inRecord.Stored ?? []];
    });

    /// <param name="inNewer">Of each record, what was saved here since the question was asked for.</param>
    void Show(QuestionModel inQuestion, QuestionModel inStored, Dictionary<AppModel, List<string>> inNewer, bool inIsTold, bool inIsWhole)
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
        var told = isOwn ? EditorPopUpText.OwnTemplate : isOther ? EditorPopUpText.OtherTemplate : inIsWhole ? EditorPopUpText.Full : gone.Count > 0 ? EditorPopUpText.Deleted : EditorPopUpText.Overtaken;
        // Its author may choose yet another template before there is time to tell.
        if (!inIsTold) Tell(() => isOther && (choices.ContainsKey(inQuestion) || inQuestion.templateId != inStored.templateId) ? "" : Named(inQuestion) + told);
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

    /// <summary>A message may be about another question than the one on the screen.</summary>
    string Named(QuestionModel inQuestion) => inQuestion == SelectedQuestion ? "" : Quotation.Of(inQuestion.mainQuestion) + ": ";

    /// <summary>What leaves the list is always named: by then another question may be on the screen.</summary>
    static string NameOfGone(AppModel inWhole)
    {
        // The number of an exercise is the next one's by then.
        var text = QuestionsOf(inWhole).Find(static question => !string.IsNullOrWhiteSpace(question.mainQuestion))?.mainQuestion;
        return (inWhole is ExerciseModel, text) switch
        {
            (true, null) => "An exercise: ",
            (true, _) => $"The exercise with {Quotation.Of(text)}: ",
            (false, null) => "A question without a text: ",
            _ => Quotation.Of(text) + ": "
        };
    }

    static List<QuestionModel> QuestionsOf(AppModel inWhole) => inWhole is ExerciseModel exercise ? exercise.Questions : [(QuestionModel)inWhole];

    /// <summary>A question or an exercise is no longer part of the chapter.</summary>
    internal void Drop(AppModel inWhole, bool inIsTold = false)
    {
        var questions = QuestionsOf(inWhole);
        LostWords.Add(questions.SelectMany(static question => question.Fields.Prepend<AppModel>(question)).SelectMany(KeptChange.WordsOf));
        questions.ForEach(Need<EditorSituationSystem>().GiveUp);
        if (!inIsTold) Tell(NameOfGone(inWhole) + EditorPopUpText.Deleted);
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

    internal void Tell(string inNews) => Tell(() => inNews);

    void Tell(Func<string> inNews)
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
        var (told, own, theirs) = (string.Join('\n', news.Select(static tell => tell()).Where(static text => text.Length > 0).Distinct()), LostWords.Waiting, LostWords.Replaced);
        news.Clear();
        if (own.Count > 0) Offer(told, "what was left out", own, LostWords.Drop);
        else if (theirs.Count > 0) Offer(told, "what your colleague had written", theirs, LostWords.DropReplaced);
        else if (told.Length > 0) Need<EditorPopupsSystem>().QuickInfo(told);
    }

    void Offer(string inNews, string inWhat, List<string> inWords, Action<List<string>> inDrop)
    {
        Need<EditorPopupsSystem>().YesOrNoInfo($"{inNews}\nCopy {inWhat} ({KeptWork.Some(inWords.Select(static words => Quotation.Of(words)))}), to use it elsewhere?".Trim(), () =>
        {
            // Where the next question follows at once, nobody could use these before.
            copied.AddRange(inWords);
            Host.WriteClipboard(string.Join('\n', copied));
            Answered();
        }, Answered, inYesIsHarmless: true);

        void Answered()
        {
            inDrop(inWords);
            if (LostWords.Waiting.Count + LostWords.Replaced.Count > 0) OfferWords();
            else copied.Clear();
        }
    }
}
