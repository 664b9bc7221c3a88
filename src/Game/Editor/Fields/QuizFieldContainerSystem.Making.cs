using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Exercises;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Editor.Fields;

// Adds fields. The author can write in a new field at once, while the back-end is still creating it.
partial class QuizFieldContainerSystem
{
    readonly Dictionary<QuestionModel, QuestionLock> locks = new(ReferenceEqualityComparer.Instance);
    /// <summary>The questions whose new fields are being created.</summary>
    readonly HashSet<QuestionModel> beingMade = new(ReferenceEqualityComparer.Instance);
    /// <summary>The fields that this tool has added without a click, because the exercise kind begins with them.</summary>
    readonly HashSet<QuizFieldModel> first = new(ReferenceEqualityComparer.Instance);
    int lastTemporary = -1;
    /// <summary>Until this time, clicks are ignored, because the second half of a double click would add another field.</summary>
    double ignoresClicksUntil;

    /// <summary>Returns an id for a new record, until the back-end has created it. It is below -1, because -1 stands for no record.</summary>
    internal int TemporaryId() => --lastTemporary;

    internal QuestionLock LockOf(QuestionModel inQuestion) => locks.TryGetValue(inQuestion, out var found) ? found : locks[inQuestion] = new(locks.Count);

    internal bool IsMaking(QuestionModel inQuestion) => beingMade.Contains(inQuestion);

    public void AddNewField() => Click(null, CanAddField);

    /// <summary>Adds a field inside another one.</summary>
    public void AddNewChildField(ComposedQuizFieldBase inParent) => Click(inParent, HasRoomIn(inParent));

    void Click(ComposedQuizFieldBase? inParent, bool inHasRoom)
    {
        if (Host.Clock.Seconds < ignoresClicksUntil) return;
        ignoresClicksUntil = Host.Clock.Seconds + Pressing.DoubleClick;
        if (inHasRoom) Add(inParent);
        else Need<EditorPopupsSystem>().QuickInfo("There is no room for more\n" + EditorPopUpText.MaxField);
    }

    /// <summary>
    /// Adds a field after this one, such as another answer, if the author can write in the new field.
    /// A field that still needs inner fields gets its first one instead. After an inner field, another one with the same heading
    /// is added, such as a word of a column. After the last of all inner fields, a new calculation or column is added.
    /// </summary>
    /// <returns>True if a field was added.</returns>
    internal bool AddAfter(QuizFieldBase inField)
    {
        if (inField is ComposedQuizFieldBase { NeedsOthers: true, children.Count: 0 } column && FieldKinds.TakesText(template!.GetChildType(0).type)) Add(column);
        else if (inField.parent is { } parent && HasRoomIn(parent) && HeadingAt(parent.children.Count, true).Title == inField.heading.Title) Add(parent);
        else if ((inField.parent == null || inField.parent == ParentsFields.Last()) && CanAddField
            && FieldKinds.TakesText(template!.GetType(LastIndex(question!) + 1).type)) Add(null, LastIndex(question!) + 1);
        else return false;
        return true;
    }

    void Add(ComposedQuizFieldBase? inParent, int? inIndex = null)
    {
        var count = question!.Fields.Count;
        // The new field counts as unsaved until the back-end has created it, even if it stays empty.
        desk.NoteTyping(AddTo(inParent?.model, inIndex));
        foreach (var field in question.Fields.Skip(count)) Show(field);
        Arrange();
        UpdateQuestionStatusMark();
        view.GoTo(AllFields.Find(field => field.model == question.Fields[count])!);
        MakeNew(question);
    }

    /// <summary>
    /// Adds a field to the open question, with the inner fields that it needs, such as the numbers, the sign and the result of a calculation.
    /// </summary>
    QuizFieldModel AddTo(QuizFieldModel? inParent, int? inIndex = null)
    {
        var index = inIndex ?? (inParent == null ? NextIndex(question!, template!) : LastIndex(question!) + 1);
        var field = NewField(question!, template!, TemporaryId(), index, inParent?.id ?? -1);
        field.MarkStored(field.ToForm());
        question!.Fields.Add(field);
        var holder = inParent ?? field;
        if (template!.HasPlacesInside && holder.isParent && InsideOf(question, holder).Count < template.childrenFieldsBoundaries.x) AddTo(holder);
        return field;
    }

    static List<QuizFieldModel> InsideOf(QuestionModel inQuestion, QuizFieldModel inField) => inQuestion.Fields.FindAll(field => field.isChild && field.parentId == inField.id);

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

    /// <summary>Returns an empty field.</summary>
    /// <param name="inParent">The id of the field that contains it; -1 for none.</param>
    static QuizFieldModel NewField(QuestionModel inQuestion, TemplateModel inTemplate, int inId, int inIndex, int inParent)
    {
        var kind = (inParent == -1 ? inTemplate.GetType(inIndex) : inTemplate.GetChildType(0)).type;
        return new(inQuestion.id, inTemplate.id, inIndex)
        {
            id = inId,
            type = TypeOf(kind),
            isParent = QuizFieldHelper.IsParent(kind),
            isChild = inParent != -1,
            parentId = inParent,
            groupId = "0",
        };
    }

    /// <summary>Returns the text by which the game recognises the type of a field.</summary>
    static string TypeOf(QuizFieldsType inKind) => inKind == QuizFieldsType.Tab_C1 ? "checkBox" : QuizFieldHelper.GetQuizFieldType(inKind);

    /// <summary>
    /// Creates the question's new fields at the back-end, one after the other, whichever question is open. A new question has to exist first.
    /// </summary>
    internal void MakeNew(QuestionModel inQuestion)
    {
        if (inQuestion.id < 1 || !inQuestion.Fields.Exists(IsNew) || !beingMade.Add(inQuestion)) return;
        // Hides the message of an earlier attempt that has failed.
        if (question == inQuestion) view.HideMaking();
        LockOf(inQuestion).Change(end => MakeNext(inQuestion, end));
    }

    static bool IsNew(QuizFieldModel inField) => inField.id < 1;

    /// <param name="inEnd">Called when all new fields exist, or after a failure.</param>
    void MakeNext(QuestionModel inQuestion, Action inEnd)
    {
        if (!this.IsAlive()) return;
        if (inQuestion.Fields.Find(IsNew) is not { } field)
        {
            EndMaking(inQuestion, inEnd);
            return;
        }
        var template = TemplatesSystem.KindOf(inQuestion);
        var isOnly = first.Contains(field) || (field.isChild ? template.HasPlacesInside : template.IsOptional(field.index));
        // The field is created empty, and the author's texts follow as changes. So they can't overwrite
        // the texts of a colleague who has already created the same field.
        var made = NewField(inQuestion, template, field.id, field.index, field.parentId);
        Records.Create(made, stored =>
        {
            // The author has left the chapter, so no more fields are created now. An empty question gets the missing ones when it is opened again.
            if (!this.IsAlive()) return;
            (made.id, made.index, made.textB) = (stored.id, stored.index, stored.textB);
            TakeOver(inQuestion, field, made);
            // A colleague has already created this field and written in it.
            if (isOnly && EditModeSystem.HoldsSomething(stored) && !EditModeSystem.HoldsSomething(field)) Need<EditModeSystem>().OpenAnew();
            MakeNext(inQuestion, inEnd);
        }, error =>
        {
            if (this.IsAlive()) Fail(inQuestion, field, error, inEnd);
        }, first.Contains(field), IsLate, isOnly);
    }

    void EndMaking(QuestionModel inQuestion, Action inEnd)
    {
        beingMade.Remove(inQuestion);
        inEnd();
    }

    /// <summary>The new field gets its id, and what was written in it is saved.</summary>
    void TakeOver(QuestionModel inQuestion, QuizFieldModel inField, QuizFieldModel inMade)
    {
        foreach (var inner in InsideOf(inQuestion, inField)) inner.parentId = inMade.id;
        (inField.id, inField.questionId, inField.index) = (inMade.id, inMade.questionId, inMade.index);
        if (!inField.HasTextB) inField.textB = inMade.textB;
        inField.MarkStored(inMade.ToForm());
        desk.SaveTyped();
        if (question != inQuestion) return;
        Arrange();
        UpdateQuestionStatusMark();
    }

    void Fail(QuestionModel inQuestion, QuizFieldModel inField, string inError, Action inEnd)
    {
        // If the back-end has no room even for the question's first fields, opening the chapter again wouldn't help: the author can retry instead.
        var isLate = IsLate(inError) && !(first.Contains(inField) && DataBaseManager.IsTaken(inError));
        // An author who has deleted the question needs no message.
        if (Need<MenuSystem>().IsLeaving(inQuestion) && isLate) EndMaking(inQuestion, inEnd);
        else if (first.Contains(inField) && !isLate)
        {
            EndMaking(inQuestion, inEnd);
            if (question == inQuestion) view.ShowFailure(() => MakeNew(inQuestion));
        }
        else
        {
            foreach (var lost in isLate ? inQuestion.Fields.FindAll(IsNew) : [inField, .. InsideOf(inQuestion, inField)])
            {
                LostWords.Add(KeptChange.WordsOf(lost));
                RemoveField(inQuestion, lost);
            }
            if (isLate) Need<EditModeSystem>().OpenAnew(DataBaseManager.IsTaken(inError) ? EditorPopUpText.Full : EditorPopUpText.Changed);
            else Need<EditModeSystem>().ShowNews("");
            MakeNext(inQuestion, inEnd);
        }
    }

    /// <summary>True if the question was deleted or has another exercise kind, or if a colleague has taken the last free place.</summary>
    static bool IsLate(string inError) => DataBaseManager.IsOutdated(inError) || DataBaseManager.IsGone(inError) || DataBaseManager.IsTaken(inError);

    void ShowFields()
    {
        // A field must be shown before the fields inside it.
        foreach (var field in question!.Fields.OrderBy(static field => field.isChild).ThenBy(static field => field.index)) Show(field);
        view.CanAdd = true;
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
        // An older field may be stored with another name for its type. The present name is sent to the back-end with the next save.
        inField.type = TypeOf(slot.type);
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
        // In some kinds, the limit only counts fields that contain others. The view counts all fields, so the number of plain ones is added to the limit.
        var others = template!.fieldCategory == FieldCategory.Composed ? fields.Count - ParentsFields.Count() : 0;
        view.Arrange(fields, template.fieldsBoundaries.y + others, HeadingAt(NextIndex(question!, template), false));
    }
}
