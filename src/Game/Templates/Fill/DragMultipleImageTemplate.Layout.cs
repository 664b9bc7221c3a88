using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Stage;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

// The layout of the exercise, and its tutorial.
partial class DragMultipleImageTemplate
{
    /// <summary>The stored value for a row at the lower edge of the card, and how far authors can raise the row from there.</summary>
    const float Lowest = 100, MostUp = 100;
    const float UsualOption = 150, SmallestOption = 80, LargestOption = 250;
    const float HolderWidth = 268, Aside = 30, Gap = 20, BetweenHolders = 14, OptionPart = 0.84f, AroundOptions = 22, CarrySeconds = 1.2f;

    CanvasGroup holders = null!;

    public static DragMultipleImageTemplate Build(Builder inParent)
    {
        var template = inParent.Template<DragMultipleImageTemplate>();
        var area = template.Area.Inside();
        template.stage = PictureStage.Build(area, template.layout);
        template.stage.OnFitted += template.PlaceHolders;
        template.holders = area.Group("Answers").Fill();
        template.optionScroller = OptionScroller.Build(area);
        return template;
    }

    // The row is drawn above everything else, so that pictures that pupils drag out of it stay visible.
    void PutRowAbove() => optionScroller.Object.SiblingIndex = Area.Object.Children.Count;

    public override void GenerateCompleted()
    {
        PutRowAbove();
        optionScroller.holder.Rect.ShuffleSiblingIndexes();
        Arrange();
    }

    void Arrange()
    {
        var reading = Reading.Chapter;
        var wanted = layout.Values.width > 0 ? Math.Clamp(layout.Values.width, SmallestOption, LargestOption) : UsualOption;
        // However large the options are to be, the boxes with the placed pictures must stay visible.
        var most = Area.Rect.Height - Gap - (slots.Count + 1) / 2 * (DragAnswerBlocksHolder.LowestHeight + BetweenHolders) + BetweenHolders - AroundOptions;
        var side = MathF.Min(OptionPart * wanted, most);
        foreach (var option in options) option.Resize(side);
        var tray = side + AroundOptions;
        var up = Math.Clamp(layout.Values.padding - Lowest, 0, MathF.Min(MostUp, most - side));
        optionScroller.Edge(Anchor.Bottom, tray, inDistance: up);
        tray += up;
        optionScroller.Initialize(reading);

        var height = Area.Rect.Height - tray - Gap;
        for (var i = 0; i < slots.Count; i++)
        {
            // The boxes alternate between both sides, beginning where reading begins.
            var (column, row) = (i % 2, i / 2);
            var rows = (slots.Count + 1 - column) / 2;
            var each = (height - (rows - 1) * BetweenHolders) / rows;
            slots[i].Holder.Arrange(reading, column == 0 ? Anchor.UpperLeft : Anchor.UpperRight, row * (each + BetweenHolders), new Vector2(HolderWidth, each));
        }
        stage.Fill(reading, HolderWidth + Aside, 0, slots.Count > 1 ? HolderWidth + Aside : 0, tray + Gap);
        stage.SizePicture(layout.Values.imageHeight, new(0, layout.Values.verticalPadding));
        stage.Fit();
    }

    void PlaceHolders()
    {
        foreach (var slot in slots) slot.Holder.Place((stage.Rect.Width - stage.Used.X) / 2 + Aside - Gap);
    }

    /// <summary>
    /// Carries one picture to the first slot, from where the picture returns to the row. If possible it is a wrong picture, so that the tutorial doesn't
    /// reveal the answer.
    /// </summary>
    protected override List<HandPosition> ShowHow()
    {
        if (options.Count == 0) return [];
        var slot = slots[0];
        var option = options.Find(option => SlotFor(option) != slot) ?? options[0];
        return
        [
            new HandPosition(option.Rect.Position),
            new HandPosition(slot.Rect.Position, option.ResetDraggable, () => option.Card.TravelTo(slot.Rect, CarrySeconds))
        ];
    }
}
