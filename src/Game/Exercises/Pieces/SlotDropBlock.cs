using System.Numerics;
using Norvel.Exercises.Settings;
using Norvel.Exercises.Stage;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A slot on a picture that takes any number of small pictures. Its holder shows them.</summary>
public sealed class SlotDropBlock : BlockBase
{
    const float Smallest = 80;

    readonly LayoutSettings<SlotSettingsData> layout;
    readonly List<DraggableOption> options = [];
    PictureStage stage = null!;
    StagePlace place = null!;

    public DragAnswerBlocksHolder Holder { get; private set; } = null!;
    public bool IsEmpty => options.Count == 0;

    public SlotDropBlock() => layout = SlotSettingsData.Zone(Arrange)
        .Slider("SettingAnswersAside", -600, 600, static (ref v) => ref v.posX, Arrange)
        .Slider("SettingAnswersUp", -300, 300, static (ref v) => ref v.posY, Arrange);

    public static SlotDropBlock Build(Builder inParent)
    {
        var face = inParent.Box("Place", default, 24).Tagged(SlotFinder.SlotTag).Untouchable();
        var piece = face.Object.Add<SlotDropBlock>();
        piece.Object.Add<TriggerArea>();
        piece.Dress = face.AsPiece(null, 0, 6);
        piece.Dress.IsOnPicture = true;
        piece.ShowTarget(false);
        return piece;
    }

    /// <summary>Places the slot on the picture, with the position, size and rotation of its field.</summary>
    public void LieOn(PictureStage inStage, DragAnswerBlocksHolder inHolder)
    {
        layout.Read(Model!);
        (stage, Holder, inHolder.Slot) = (inStage, inHolder, this);
        place = inStage.Put(this, Model!, default, layout);
        place.Least = new Vector2(Smallest);
        // Only authors can touch the slot, to drag it elsewhere.
        Get<Box>()!.Hittable = place.Enabled;
        Shape();
    }

    void Shape()
    {
        (place.Size, place.Angle) = (new Vector2(layout.Values.width, layout.Values.height), layout.Values.rotation);
        Holder.Shift = new Vector2(layout.Values.posX, layout.Values.posY);
    }

    void Arrange()
    {
        Shape();
        stage.Fit();
    }

    /// <summary>Highlights the slot while a held picture would fall into it.</summary>
    public void ShowTarget(bool inIsTarget) => Dress.State = inIsTarget ? PieceState.Target : PieceState.Gap;

    public void AddBlock(DraggableOption inOption)
    {
        if (!options.Contains(inOption)) options.Add(inOption);
        Holder.AddBlock(inOption);
    }

    public void RemoveBlock(DraggableOption inOption)
    {
        if (options.Remove(inOption)) Holder.UpdateLayout();
    }

    public override void ResetBlock()
    {
        options.Clear();
        ShowTarget(false);
    }

    public override bool IsCorrect() => true;
}
