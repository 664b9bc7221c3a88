using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Exercises;
using Norvel.Server;

namespace Norvel.Editor.Fields;

// New fields exist on the back-end first. Its answer may come when another question is shown: the field belongs to its own all the same.
partial class QuizFieldContainerSystem
{
    readonly HashSet<QuestionModel> beingMade = new(ReferenceEqualityComparer.Instance);
    /// <summary>The questions of all fields that the back-end is still making.</summary>
    readonly List<QuestionModel> underWay = [];
    readonly HashSet<QuestionModel> changing = new(ReferenceEqualityComparer.Instance);
    readonly List<(QuestionModel question, Action<Action> change)> waiting = [];
    /// <summary>What authors have added and is still to come, with the fields that it goes into.</summary>
    readonly List<(QuestionModel question, QuizFieldModel? parent)> awaited = [];
    /// <summary>Questions whose fields are about to go, because another template was chosen.</summary>
    readonly List<QuestionModel> givenUp = [];

    /// <summary>Gives the question another template once all of its fields that are being made are there: later they would belong to the new one.</summary>
    /// <param name="inChange">Gets what to call when the back-end has answered.</param>
    internal void WhenMade(QuestionModel inQuestion, Action<Action> inChange)
    {
        waiting.Add((inQuestion, inChange));
        ChangeNext(inQuestion);
    }

    /// <summary>The same for a change that is about several.</summary>
    internal void WhenMade(IEnumerable<QuestionModel> inQuestions, Action<Action> inChange)
    {
        foreach (var question in inQuestions)
        {
            var next = inChange;
            inChange = end => WhenMade(question, made => next(end + made));
        }
        inChange(static () => { });
    }

    void ChangeNext(QuestionModel inQuestion)
    {
        var next = waiting.FindIndex(entry => entry.question == inQuestion);
        if (next < 0 || underWay.Contains(inQuestion) || !changing.Add(inQuestion)) return;
        var change = waiting[next].change;
        waiting.RemoveAt(next);
        change(() =>
        {
            changing.Remove(inQuestion);
            ChangeNext(inQuestion);
        });
    }

    /// <summary>The question gets another template. Nobody writes in its present fields any more: it would go along. Whoever asks shows the question again.</summary>
    internal void GiveUp(QuestionModel inQuestion)
    {
        givenUp.Add(inQuestion);
        // The fields that are still being made come first.
        desk.Plan(inQuestion);
    }

    /// <summary>The back-end has answered. Whoever asked shows the question again.</summary>
    internal void EndGivingUp(QuestionModel inQuestion)
    {
        givenUp.Remove(inQuestion);
        desk.EndPlan(inQuestion);
    }

    void MakeFirstFields(QuestionModel inQuestion, TemplateModel inTemplate)
    {
        var missing = inTemplate.fieldsBoundaries.x - inQuestion.Fields.Count;
        if (missing <= 0)
        {
            if (question != inQuestion) return;
            var isTyping = view.Early is { Field.HasFocus: true };
            ShowFields();
            if (isTyping) view.GoTo(AllFields.First(static field => field.TakesText));
            return;
        }
        if (question == inQuestion) ShowFirst(inQuestion, inTemplate);
        if (!beingMade.Add(inQuestion)) return;
        Make(inQuestion, inTemplate, null, _ =>
        {
            beingMade.Remove(inQuestion);
            MakeFirstFields(inQuestion, inTemplate);
        }, () =>
        {
            beingMade.Remove(inQuestion);
            if (question == inQuestion) view.ShowFailure(() => MakeFirstFields(inQuestion, inTemplate));
        });
    }

    /// <summary>One more field at the end.</summary>
    public void AddNewField() => Add(null, () => CanAddField);

    /// <summary>One more field inside another.</summary>
    public void AddNewChildField(ComposedQuizFieldBase inParent) => Add(inParent, () => HasRoomIn(inParent));

    void Add(ComposedQuizFieldBase? inParent, Func<bool> inHasRoom)
    {
        if (question == null || template == null) return;
        if (!inHasRoom())
        {
            Need<EditorPopupsSystem>().QuickInfo("There is no room for more\n" + EditorPopUpText.MaxField);
            return;
        }
        Add(question, template, inParent?.model);
        EarlyIn(inParent?.model)?.Field.Focus();
    }

    /// <summary>Does what the button below this field does, where that adds one more of the same. A column begins with its first word.</summary>
    /// <returns>Whether it could.</returns>
    internal bool AddAfter(QuizFieldBase inField)
    {
        if (inField is ComposedQuizFieldBase { NeedsOthers: true, children.Count: 0 } column && FieldKinds.TakesText(template!.GetChildType(0).type)) AddNewChildField(column);
        else if (inField.parent is { } parent && HasRoomIn(parent) && HeadingAt(parent.children.Count, true).Title == inField.heading.Title) AddNewChildField(parent);
        else if (inField.parent == null && CanAddField && HeadingAt(NextIndex(question!, template!), false).Title == inField.heading.Title) AddNewField();
        else return false;
        return true;
    }

    void Add(QuestionModel inQuestion, TemplateModel inTemplate, QuizFieldModel? inParent)
    {
        awaited.Add((inQuestion, inParent));
        if (question == inQuestion) ShowAwaited();
        // While the question is loaded again, what is asked for comes after that.
        if (!changing.Contains(inQuestion)) Go();
        else
        {
            desk.Plan(inQuestion);
            WhenMade(inQuestion, done =>
            {
                Go();
                desk.EndPlan(inQuestion);
                done();
            });
        }

        void Go()
        {
            // A colleague may have deleted its place, or chosen another template.
            if (this.IsAlive() && TemplatesSystem.KindOf(inQuestion) == inTemplate && (inParent == null || inQuestion.Fields.Contains(inParent))) Make(inQuestion, inTemplate, inParent, field =>
            {
                // Whoever went elsewhere meanwhile isn't led back.
                var isAwaited = EarlyIn(inParent)?.Field.HasFocus ?? true;
                Finish();
                if (question != inQuestion) return;
                Show(field);
                Arrange();
                UpdateQuestionStatusMark();
                if (isAwaited) view.GoTo(AllFields[^1]);
            }, Fail);
            else Fail();
        }

        void Fail()
        {
            Finish();
            OfferEarly(inQuestion, inParent);
        }

        void Finish()
        {
            awaited.Remove((inQuestion, inParent));
            if (question == inQuestion) ShowAwaited();
        }
    }

    int AwaitedIn(QuizFieldModel? inParent) => awaited.Count(entry => entry == (question, inParent));

    /// <summary>Where something is still to come, nothing more can be added.</summary>
    void ShowAwaited()
    {
        view.ShowMaking(AllFields.Count(static field => field.parent == null), AwaitedIn(null), EarlyText(question!, null, template!.GetType(NextIndex(question!, template)).type));
        view.CanAdd = AwaitedIn(null) == 0;
        foreach (var parent in ParentsFields) parent.ShowMaking(AwaitedIn(parent.model) > 0, EarlyText(question!, parent.model, template.GetChildType(0).type));
    }

    /// <summary>After a removal the number of fields would name an index twice.</summary>
    static int LastIndex(QuestionModel inQuestion) => inQuestion.Fields.Select(static field => field.index).DefaultIfEmpty(-1).Max();

    /// <summary>What was removed before the fields that can be added again and again comes back first.</summary>
    static int NextIndex(QuestionModel inQuestion, TemplateModel inTemplate)
    {
        var next = LastIndex(inQuestion) + 1;
        return Enumerable.Range(0, next).Where(place => inTemplate.IsOptional(place) && !inQuestion.Fields.Exists(field => !field.isChild && field.index == place)).FirstOrDefault(next);
    }

    void Make(QuestionModel inQuestion, TemplateModel inTemplate, QuizFieldModel? inParent, Action<QuizFieldModel> inMade, Action inFailed)
    {
        var index = inParent == null ? NextIndex(inQuestion, inTemplate) : LastIndex(inQuestion) + 1;
        var kind = (inParent == null ? inTemplate.GetType(index) : inTemplate.GetChildType(0)).type;
        var field = new QuizFieldModel(inQuestion.id, inTemplate.id, index)
        {
            type = QuizFieldHelper.GetQuizFieldType(kind),
            isParent = QuizFieldHelper.IsParent(kind),
            isChild = inParent != null,
            parentId = inParent?.id ?? -1,
            groupId = "0",
            // Of two columns the first, until the author says otherwise.
            textA = kind == QuizFieldsType.Tab_C1 ? "1" : "",
        };
        var isFirst = beingMade.Contains(inQuestion);
        var isOnly = isFirst || (inParent == null ? inTemplate.IsOptional(index) : inTemplate.HasPlacesInside);
        underWay.Add(inQuestion);
        Records.Create(field, stored =>
        {
            // Whoever opens the chapter again has the others made.
            if (!this.IsAlive()) return;
            (field.id, field.index, field.textB) = (stored.id, stored.index, stored.textB);
            field.KnowStored(field.ToForm());
            inQuestion.Fields.Add(field);
            // A colleague has made it, and written in it.
            if (isOnly && EditModeSystem.HoldsSomething(stored) && !EditModeSystem.HoldsSomething(field)) Need<EditModeSystem>().OpenAnew();
            // From now on pupils see the question, and its exercise counts.
            if (inQuestion.Fields.Count == 1) Need<MenuSystem>().Number();
            Finish(() =>
            {
                inMade(field);
                // Until the last of the first ones is there.
                if (beingMade.Contains(inQuestion)) return;
                var typed = TakeEarly(inQuestion, inParent);
                FillPlaces(inQuestion, inTemplate, inParent ?? field);
                WriteEarly(typed, isFirst ? inQuestion.Fields.Find(first => FieldKinds.TakesText(SlotOf(first, inQuestion, inTemplate).type)) : field);
            });
        }, error =>
        {
            if (!this.IsAlive()) return;
            Finish(inFailed);
            // Whoever has deleted the question knows. And where even the first fields have no room, the next try would end here as well.
            if (IsLate(error) && !(isFirst && DataBaseManager.IsTaken(error)) && !Need<MenuSystem>().IsLeaving(inQuestion)) Need<EditModeSystem>().OpenAnew(DataBaseManager.IsTaken(error) ? EditorPopUpText.Full : EditorPopUpText.Changed);
        }, isFirst, IsLate, isOnly);

        // A colleague has deleted the question, given it another template or filled its last place, or its author has deleted it.
        static bool IsLate(string inError) => DataBaseManager.IsOutdated(inError) || DataBaseManager.IsGone(inError) || DataBaseManager.IsTaken(inError);

        void Finish(Action inTell)
        {
            // First, for the next one may follow at once.
            inTell();
            underWay.Remove(inQuestion);
            ChangeNext(inQuestion);
        }
    }

    /// <summary>A calculation has its numbers, their sign and the result from the start.</summary>
    void FillPlaces(QuestionModel inQuestion, TemplateModel inTemplate, QuizFieldModel inHolder)
    {
        if (inTemplate.HasPlacesInside && inHolder.isParent && inQuestion.Fields.Count(field => field.isChild && field.parentId == inHolder.id) < inTemplate.childrenFieldsBoundaries.x)
            Add(inQuestion, inTemplate, inHolder);
    }

    void ShowFields()
    {
        // Parents must stand before what belongs into them.
        foreach (var field in question!.Fields.OrderBy(static field => field.isChild).ThenBy(static field => field.index)) Show(field);
        ShowAwaited();
        Arrange();
        UpdateQuestionStatusMark();
    }

    void Show(QuizFieldModel inField)
    {
        var parent = inField.isChild ? ParentsFields.FirstOrDefault(field => field.model.id == inField.parentId) : null;
        if (inField.isChild && parent == null)
        {
            Host.Log.Error($"Field {inField.id} belongs into field {inField.parentId}, which is not there");
            return;
        }
        var slot = SlotOf(inField, question!, template!);
        // Play tells fields apart by this text. It goes to the back-end with the next save.
        inField.type = slot.type == QuizFieldsType.Tab_C1 ? "checkBox" : QuizFieldHelper.GetQuizFieldType(slot.type);
        var row = (parent?.AttachField() ?? view.AttachField()).Object;
        var editor = row.Add(FieldKinds.Make(slot.type));
        editor.MasterInitialize(question!, template!, inField, this, parent == null ? slot.isPermanent : template!.IsPermanentInside(parent.children.Count), parent);
        editor.SpecificInitialize(slot.validation, HeadingAt(parent?.children.Count ?? inField.index, parent != null));
        AllFields.Add(editor);
        parent?.GetChild(editor);

        var look = row.Get<CanvasGroup>() ?? row.Add<CanvasGroup>();
        look.Alpha = 0;
        look.FadeTo(1, Application.Parameters.editor.fieldsContainer.duration);
    }

    /// <summary>What the template wants at the place of this field.</summary>
    static TemplateQuizField SlotOf(QuizFieldModel inField, QuestionModel inQuestion, TemplateModel inTemplate)
    {
        if (inField.isChild) return inTemplate.GetChildType(0);
        var slot = inTemplate.GetType(inField.isParent ? inQuestion.Fields.IndexOf(inField) : inField.index);
        // A field that is missing before it must not make a parent lose what it holds. In all templates parents come last.
        return QuizFieldHelper.IsParent(slot.type) == inField.isParent ? slot : inTemplate.GetType(int.MaxValue);
    }

    void Arrange()
    {
        var fields = AllFields.Where(static field => field.parent == null).OrderBy(static field => field.model.index).ToList();
        // Only parents are counted where there are some; what stands before them comes on top.
        var others = template!.fieldCategory == FieldCategory.Composed ? fields.Count - ParentsFields.Count() : 0;
        view.Arrange(fields, template.fieldsBoundaries.y + others, HeadingAt(NextIndex(question!, template), false));
    }
}
