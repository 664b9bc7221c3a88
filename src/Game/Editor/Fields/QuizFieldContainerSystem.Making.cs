using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Exercises;
using Norvel.Server;

namespace Norvel.Editor.Fields;

// Creates new fields at the back-end. The answer may arrive when another
// question is open: the field is then added to its own question all the same.
partial class QuizFieldContainerSystem
{
    /// <summary>The questions whose first fields are being created.</summary>
    readonly HashSet<QuestionModel> beingMade = new(ReferenceEqualityComparer.Instance);
    readonly Dictionary<QuestionModel, QuestionLock> locks = new(ReferenceEqualityComparer.Instance);
    /// <summary>
    /// The fields that the author has added and that don't exist yet. Each entry names the question, and the field that will contain the new one.
    /// </summary>
    readonly List<(QuestionModel question, QuizFieldModel? parent)> awaited = [];

    internal QuestionLock LockOf(QuestionModel inQuestion) => locks.TryGetValue(inQuestion, out var found) ? found : locks[inQuestion] = new();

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

    /// <summary>Adds a field at the end.</summary>
    public void AddNewField() => Add(null, () => CanAddField);

    /// <summary>Adds a field inside another one.</summary>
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

    /// <summary>
    /// Adds a field after this one, if the button below would add one with the same
    /// heading. A field that still needs inner fields gets its first one instead.
    /// </summary>
    /// <returns>True if a field is being added.</returns>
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
        if (!LockOf(inQuestion).IsChanging) Go();
        else
        {
            desk.Plan(inQuestion);
            LockOf(inQuestion).Change(end =>
            {
                Go();
                desk.EndPlan(inQuestion);
                end();
            });
        }

        void Go()
        {
            // A colleague may have deleted the field that was to contain the new one, or changed the exercise kind.
            if (this.IsAlive() && TemplatesSystem.KindOf(inQuestion) == inTemplate && (inParent == null || inQuestion.Fields.Contains(inParent))) Make(inQuestion, inTemplate, inParent, field =>
            {
                // The new field only gets the focus if the author hasn't gone on elsewhere.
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

    /// <summary>Shows where fields are being created. Nothing more can be added there meanwhile.</summary>
    void ShowAwaited()
    {
        view.ShowMaking(AllFields.Count(static field => field.parent == null), AwaitedIn(null), EarlyText(question!, null, template!.GetType(NextIndex(question!, template)).type));
        view.CanAdd = AwaitedIn(null) == 0;
        foreach (var parent in ParentsFields) parent.ShowMaking(AwaitedIn(parent.model) > 0, EarlyText(question!, parent.model, template.GetChildType(0).type));
    }

    /// <summary>
    /// Returns the highest index of the question's fields. After a deletion, counting the fields would give an index that is in use.
    /// </summary>
    static int LastIndex(QuestionModel inQuestion) => inQuestion.Fields.Select(static field => field.index).DefaultIfEmpty(-1).Max();

    /// <summary>Returns the index for a new field. If an optional field was removed, its index is used first.</summary>
    static int NextIndex(QuestionModel inQuestion, TemplateModel inTemplate)
    {
        var next = LastIndex(inQuestion) + 1;
        return Enumerable.Range(0, next).Where(place => inTemplate.IsOptional(place) && !inQuestion.Fields.Exists(field => !field.isChild && field.index == place)).FirstOrDefault(next);
    }

    void Make(QuestionModel inQuestion, TemplateModel inTemplate, QuizFieldModel? inParent, Action<QuizFieldModel> inMade, Action inFailed)
    {
        var field = NewField(inQuestion, inTemplate, inParent);
        var isFirst = beingMade.Contains(inQuestion);
        var isOnly = isFirst || (inParent == null ? inTemplate.IsOptional(field.index) : inTemplate.HasPlacesInside);
        LockOf(inQuestion).BeginField();
        Records.Create(field, stored =>
        {
            // The author has left the chapter. Fields that are still missing are created when the question is opened again.
            if (!this.IsAlive()) return;
            (field.id, field.index, field.textB) = (stored.id, stored.index, stored.textB);
            field.MarkStored(field.ToForm());
            inQuestion.Fields.Add(field);
            // A colleague has already created this field and written in it.
            if (isOnly && EditModeSystem.HoldsSomething(stored) && !EditModeSystem.HoldsSomething(field)) Need<EditModeSystem>().OpenAnew();
            // With its first field, the question becomes visible to pupils, and its exercise gets a number.
            if (inQuestion.Fields.Count == 1) Need<MenuSystem>().Number();
            inMade(field);
            // A new question gets its typed text only after the last of its first fields.
            if (!beingMade.Contains(inQuestion))
            {
                var typed = TakeEarly(inQuestion, inParent);
                FillPlaces(inQuestion, inTemplate, inParent ?? field);
                WriteEarly(typed, isFirst ? inQuestion.Fields.Find(first => FieldKinds.TakesText(SlotOf(first, inQuestion, inTemplate).type)) : field);
            }
            // This comes last: the next field may be under way by now, and a change of the question has to wait for it, too.
            LockOf(inQuestion).EndField();
        }, error =>
        {
            if (!this.IsAlive()) return;
            inFailed();
            LockOf(inQuestion).EndField();
            // An author who has deleted the question needs no message. If even the first
            // fields have no room, opening the chapter again would end in the same error.
            if (IsLate(error) && !(isFirst && DataBaseManager.IsTaken(error)) && !Need<MenuSystem>().IsLeaving(inQuestion)) Need<EditModeSystem>().OpenAnew(DataBaseManager.IsTaken(error) ? EditorPopUpText.Full : EditorPopUpText.Changed);
        }, isFirst, IsLate, isOnly);

        // True if the question was deleted or has another exercise kind, or if a colleague has taken the last free place.
        static bool IsLate(string inError) => DataBaseManager.IsOutdated(inError) || DataBaseManager.IsGone(inError) || DataBaseManager.IsTaken(inError);
    }

    /// <summary>Returns the next field of the question, or the next one inside its parent, as it is sent to the back-end.</summary>
    static QuizFieldModel NewField(QuestionModel inQuestion, TemplateModel inTemplate, QuizFieldModel? inParent)
    {
        var index = inParent == null ? NextIndex(inQuestion, inTemplate) : LastIndex(inQuestion) + 1;
        var kind = (inParent == null ? inTemplate.GetType(index) : inTemplate.GetChildType(0)).type;
        return new(inQuestion.id, inTemplate.id, index)
        {
            type = QuizFieldHelper.GetQuizFieldType(kind),
            isParent = QuizFieldHelper.IsParent(kind),
            isChild = inParent != null,
            parentId = inParent?.id ?? -1,
            groupId = "0",
            // A new picture belongs to the first of the two columns until the author chooses the other one.
            textA = kind == QuizFieldsType.Tab_C1 ? "1" : "",
        };
    }

    /// <summary>Creates the inner fields that a field has from the start, such as the numbers, the sign and the result of a calculation.</summary>
    void FillPlaces(QuestionModel inQuestion, TemplateModel inTemplate, QuizFieldModel inHolder)
    {
        if (inTemplate.HasPlacesInside && inHolder.isParent && inQuestion.Fields.Count(field => field.isChild && field.parentId == inHolder.id) < inTemplate.childrenFieldsBoundaries.x)
            Add(inQuestion, inTemplate, inHolder);
    }

    void ShowFields()
    {
        // A field must be shown before the fields inside it.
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
        // The game recognises the type of a field by this text. It is sent to the back-end with the next save.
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

    /// <summary>Returns what the exercise kind defines for the position of this field.</summary>
    static TemplateQuizField SlotOf(QuizFieldModel inField, QuestionModel inQuestion, TemplateModel inTemplate)
    {
        if (inField.isChild) return inTemplate.GetChildType(0);
        var slot = inTemplate.GetType(inField.isParent ? inQuestion.Fields.IndexOf(inField) : inField.index);
        // If an earlier field is missing, the position may belong to another type. Fields
        // with inner ones come last in every exercise kind, so the last definition fits them.
        return QuizFieldHelper.IsParent(slot.type) == inField.isParent ? slot : inTemplate.GetType(int.MaxValue);
    }

    void Arrange()
    {
        var fields = AllFields.Where(static field => field.parent == null).OrderBy(static field => field.model.index).ToList();
        // If some fields contain others, the limit only counts these. The fields before them are added to it.
        var others = template!.fieldCategory == FieldCategory.Composed ? fields.Count - ParentsFields.Count() : 0;
        view.Arrange(fields, template.fieldsBoundaries.y + others, HeadingAt(NextIndex(question!, template), false));
    }
}
