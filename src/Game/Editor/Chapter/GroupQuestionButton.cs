using System.Globalization;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Editor.Chapter;

/// <summary>An exercise in the chapter's list. While it is chosen, its questions are listed below it.</summary>
public sealed partial class GroupQuestionButton : SelectableButton
{
    readonly List<QuestionHolderButton> holders = [];

    public Button newQuestionBtn = null!;

    public ExerciseModel Model { get; private set; } = null!;
    public IReadOnlyList<QuestionHolderButton> Holders => holders;

    public event Action<GroupQuestionButton>? OnNewQuestion;

    new void Initialize()
    {
        colors = colors with { selectedBg = SKColors.Transparent, selectedTxt = Look.Ink };
        newQuestionBtn.OnClick += () => OnNewQuestion?.Invoke(this);
        base.Initialize();
    }

    public void Bind(ExerciseModel inModel)
    {
        Model = inModel;
        Unselect();
    }

    /// <summary>Whether the list shows a number for the exercise. The others are named by their type, such as "Story".</summary>
    public static bool HasNumber(ExerciseModel inExercise) => inExercise is { buttonType: ExerciseButtonType.Index, displayIndex: > 0 };

    public void SetIndexText()
    {
        indexText.Value = HasNumber(Model) ? ShortNameOf(Model) : Model.buttonType == ExerciseButtonType.Index ? "–" : "";
        LabelText.Value = KindOf(Model);
        ShowKind();
    }

    public static string KindOf(ExerciseModel inExercise) => inExercise.buttonType switch
    {
        ExerciseButtonType.Text => "قراءة نص",
        ExerciseButtonType.Image => "Picture",
        ExerciseButtonType.Story => "Story",
        ExerciseButtonType.Exam => "Exam",
        _ => "Exercise",
    };

    /// <summary>Returns the exercise's number, or its type if it has none.</summary>
    public static string ShortNameOf(ExerciseModel inExercise) =>
        HasNumber(inExercise) ? inExercise.displayIndex.ToString(CultureInfo.InvariantCulture) : KindOf(inExercise);

    /// <summary>
    /// Returns the name that the exercise has as a target for copies and moves.
    /// Before one of its questions is complete, it has no number, because pupils don't see it.
    /// </summary>
    public static string TargetNameOf(ExerciseModel inExercise) =>
        inExercise.buttonType != ExerciseButtonType.Index || HasNumber(inExercise) ? ShortNameOf(inExercise) : "–, not complete yet";

    public static string NameOf(ExerciseModel inExercise) =>
        HasNumber(inExercise) ? string.Create(CultureInfo.InvariantCulture, $"{KindOf(inExercise)} {inExercise.displayIndex}") : KindOf(inExercise);

    /// <summary>Names a question by its exercise and number. The line reads from the left, even if the exercise has an Arabic name.</summary>
    public static string PlaceOf(ExerciseModel inExercise, int inQuestionIndex) => $"{ArabicText.FromLeft}{NameOf(inExercise)}, question {inQuestionIndex + 1}";

    void ShowKind()
    {
        var name = Model?.buttonType switch
        {
            ExerciseButtonType.Text or ExerciseButtonType.Story => "book",
            ExerciseButtonType.Image => "image",
            ExerciseButtonType.Exam => "date",
            _ => null,
        };
        glyph.Picture = name == null ? null : Host.Pictures.Glyph(name, indexText.Color);
    }

    public override void Select()
    {
        base.Select();
        Arrange();
    }

    public override void Unselect()
    {
        base.Unselect();
        Arrange();
    }

    public void AddQuestion(QuestionHolderButton inHolder)
    {
        holders.Add(inHolder);
        UpdateHolders();
    }

    public void RemoveQuestion(QuestionHolderButton inHolder)
    {
        holders.Remove(inHolder);
        UpdateHolders();
    }

    /// <summary>Swaps two questions, in this list and in the exercise.</summary>
    public void Exchange(int inPlace, int inOther)
    {
        List<QuestionModel> order = [.. Model.Questions];
        (order[inPlace], order[inOther]) = (order[inOther], order[inPlace]);
        Model.Questions = order;
        for (var place = 0; place < order.Count; place++) order[place].index = place + 1;
        holders.Sort((one, other) => one.Model.index - other.Model.index);
        // The exercise's own button is the first child, so the questions follow from 1 on.
        for (var place = 0; place < holders.Count; place++) holders[place].Object.SiblingIndex = place + 1;
        UpdateHolders();
    }

    /// <summary>Updates the numbers of all questions, and which arrows can be pressed.</summary>
    public void UpdateHolders()
    {
        for (var place = 0; place < holders.Count; place++) holders[place].SetPlace(place + 1, holders.Count);
    }

    public void Clear() => holders.Clear();

    public override void RemoveAllListeners()
    {
        base.RemoveAllListeners();
        OnNewQuestion = null;
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        holders.Clear();
    }
}
