using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A column of a table: its heading, its cells and the words that belong in them.</summary>
public sealed class ColumnBlock : HeadedBlock
{
    readonly List<CaseBlock> slots = [];
    readonly List<DragOption> options = [];

    /// <summary>Whether each word belongs in a certain cell. Otherwise, any cell of the column is right.</summary>
    public bool IsOrdered { get; set; }

    public static ColumnBlock Build(Builder inParent) => Make<ColumnBlock>(inParent, "Column");

    public void AddSlot(CaseBlock inSlot)
    {
        inSlot.Place(this, slots.Count);
        slots.Add(inSlot);
    }

    public void AddOption(DragOption inOption) => options.Add(inOption);

    /// <summary>Puts a given word into its cell or, if any cell is right, into the first free one.</summary>
    public void Assign(DragOption inOption) =>
        slots.Find(slot => !slot.IsGiven && (!IsOrdered || slot.Index == inOption.Index))?.AttachStaticOption(inOption);

    /// <summary>Whether the word is in this cell when the right answer is shown.</summary>
    public bool Wants(DragOption inOption, CaseBlock inSlot) => options.Contains(inOption) && (!IsOrdered || inOption.Index == inSlot.Index);

    /// <summary>Whether the word in a cell is right.</summary>
    public bool IsRight(CaseBlock inSlot)
    {
        if (IsOrdered) return inSlot.Option is { } option && options.Exists(other => other.Index == inSlot.Index && other.Content == option.Content);
        return inSlot.IsRight(slots, static slot => slot.Option?.Content, options.Select(static option => option.Content));
    }

    /// <param name="inCell">The size of a cell.</param>
    /// <param name="inGap">The distance between two cells.</param>
    /// <param name="inUp">How far the cells are moved up from the middle.</param>
    public void Arrange(float inHeader, float inFontSize, Vector2 inCell, float inGap, float inUp)
    {
        Divide(inHeader, 0, 0);
        headerLabel.Size = inFontSize;
        for (var i = 0; i < slots.Count; i++)
        {
            slots[i].Resize(inCell);
            slots[i].At(Anchor.Center, 0, ((slots.Count - 1) / 2f - i) * (inCell.Y + inGap) + inUp);
        }
    }

    public override void ResetBlock()
    {
        slots.Clear();
        options.Clear();
    }
}
