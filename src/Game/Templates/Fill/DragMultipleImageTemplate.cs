/*
 * Builds a drag exercise from the question's fields: the Image field gives the large picture,
 * child pictures become options in the row, and parent fields become slots, each linked to a
 * holder that shows its pictures in a box. SlotFor derives the right slot from toggleA and
 * parentId, and Build, the tutorial, IsFinished and the correction rely on it. The row is normally
 * drawn in front; ShowCorrectAnswer puts it behind, and RestartTemplate brings it back.
 */
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;
using Norvel.Exercises.Stage;

namespace Norvel.Templates;

/// <summary>Pupils drag pictures to where they belong on a larger one. A slot takes several pictures, and some pictures belong in none.</summary>
public sealed partial class DragMultipleImageTemplate : TemplateBase
{
    readonly LayoutSettings<SelectableSettingsData> layout;
    readonly List<DraggableOption> options = [];
    readonly List<SlotDropBlock> slots = [];

    public PictureStage stage = null!;
    public OptionScroller optionScroller = null!;

    /// <summary>
    /// The padding setting holds the rise of the row plus Lowest: 100 lies at the lower edge, and
    /// 150 asks for 50 above it. Arrange subtracts Lowest and limits the rise to the free room.
    /// </summary>
    public DragMultipleImageTemplate() => layout = new LayoutSettings<SelectableSettingsData>(new() { imageHeight = 500, width = UsualOption, padding = Lowest })
        .Slider("SettingPictureHeight", 100, 800, static (ref v) => ref v.imageHeight, Arrange)
        .Slider("SettingPictureUp", -300, 300, static (ref v) => ref v.verticalPadding, Arrange)
        .Slider("SettingOptionSize", SmallestOption, LargestOption, static (ref v) => ref v.width, Arrange)
        .Slider("SettingOptionsUp", Lowest, Lowest + MostUp, static (ref v) => ref v.padding, Arrange);

    public override LayoutSettings Layout => layout;

    static IEnumerable<QuizFieldModel> PicturesOf(QuestionModel inQuestion) =>
        inQuestion.Fields.Where(static field => field is { isChild: true, QFType: QuizFieldsType.ChildToggleImage, HasIconA: true });

    /// <summary>
    /// A picture with toggleA counts only if its parentId is the id of a parent field.
    /// </summary>
    public static string? Missing(QuestionModel inQuestion) =>
        inQuestion.GetFieldByType(QuizFieldsType.Image) is not { HasIconA: true } ? "Choose the picture."
        : PicturesOf(inQuestion).Any(picture => picture.toggleA && inQuestion.Fields.Exists(place => place.isParent && place.id == picture.parentId)) ? null
        : "Choose a picture that belongs to a place: switch on “Belongs here”.";

    /// <summary>
    /// A parent field at the default Position counts as not placed yet. Without parent fields the
    /// result is true, so Missing has to be asked as well.
    /// </summary>
    public static bool IsPlaced(QuestionModel inQuestion) => !inQuestion.Fields.Exists(static place => place.isParent && place.Position == default);

    protected override void Build()
    {
        options.Clear();
        slots.Clear();
        if (!stage.Show(Question.GetFieldByType(QuizFieldsType.Image)!.iconA)) throw Unplayable("The picture has not arrived.");
        // The sort is stable, so pictures of one parent keep their order in options.
        // GenerateCompleted shuffles only the row, not this list.
        foreach (var field in PicturesOf(Question).OrderBy(static field => field.parentId)) BuildOption(field);
        foreach (var field in Question.Fields.Where(static field => field.isParent)) BuildSlot(field);
        // Needs its own pass after the slots are built, because SlotFor searches them. It passes
        // null for a picture that belongs nowhere.
        foreach (var option in options) option.BelongsTo(SlotFor(option), options);
    }

    void BuildOption(QuizFieldModel inField)
    {
        var option = Take<DraggableOption>(BlockName.DraggableOption, optionScroller.holder);
        option.Initialize(inField);
        option.Card.Drag.nextPlace = () => NextPlace(option);
        options.Add(option);
    }

    void BuildSlot(QuizFieldModel inField)
    {
        var holder = Take<DragAnswerBlocksHolder>(BlockName.DragAnswerBlocksHolder, holders);
        holder.Initialize(inField);
        AddVoice(inField.textAVocal, holder.audioAnimations);
        var slot = Take<SlotDropBlock>(BlockName.SlotDropBlock, stage.Things);
        slot.Initialize(inField);
        // The slot itself lies on the large picture, while its holder stands among the boxes.
        slot.LieOn(stage, holder);
        slots.Add(slot);
    }

    /// <summary>
    /// The result is null if toggleA is off, and also if no slot has the id in parentId.
    /// </summary>
    SlotDropBlock? SlotFor(DraggableOption inOption) => inOption.Model!.toggleA ? slots.Find(slot => slot.Model!.id == inOption.Model.parentId) : null;

    // The keyboard moves a picture from the row through all slots, and then back into the row.
    System.Numerics.Vector2 NextPlace(DraggableOption inOption)
    {
        // A picture in the row has no slot and starts at index 0. With three slots, a picture in
        // the last one gets 3, which is past the end, so it goes back to the row.
        var next = inOption.Slot == null ? 0 : slots.IndexOf(inOption.Slot) + 1;
        return next < slots.Count ? slots[next].Rect.Position : inOption.Rect.Position;
    }

    public override bool GetResult() => options.TrueForAll(static option => option.IsCorrect());
    /// <summary>
    /// Wrongly placed pictures make this false, but pictures still in the row don't. It is
    /// therefore also true before anything is placed.
    /// </summary>
    public override bool OnlyLacksSomething => options.TrueForAll(static option => option.Slot == null || option.IsCorrect());
    // A slot may stay empty if no picture belongs there.
    public override bool IsFinished() => slots.TrueForAll(slot => !slot.IsEmpty || !options.Exists(option => SlotFor(option) == slot));

    public override void HighlightAnswers(bool recheckIsCorrect)
    {
        foreach (var option in options.Where(static option => option.Slot != null)) option.SetColor();
    }

    public override void ShowCorrectAnswer()
    {
        // The row moves behind the boxes. Otherwise it would cover the pictures that fly from the row into the boxes.
        optionScroller.Object.SiblingIndex = 0;
        foreach (var option in options) option.SetCorrection(SlotFor(option));
    }

    public override void RestartTemplate()
    {
        PutRowAbove();
        foreach (var option in options) option.ResetDraggable();
    }
}
