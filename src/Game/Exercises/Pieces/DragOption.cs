using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A word that pupils drag into a table.</summary>
public sealed class DragOption : DraggableBlock
{
    DragBlock Drag => Get<DragBlock>()!;

    /// <summary>The number of the word among those of its column, from 0.</summary>
    public int Index { get; private set; }

    public static new DragOption Build(Builder inParent) => Make<DragOption>(inParent);

    public void Initialize(QuizFieldModel inField, int inIndex)
    {
        Initialize(inField);
        Initialize(inField.textA, inField.textAVocal, inField.id, Reading.Chapter.Layout, this.IsMath(inField));
        Index = inIndex;
        Drag.Enabled = true;
    }

    /// <summary>Fixes the word in a cell, for words that are given from the beginning.</summary>
    public void StayIn(CaseBlock inCell)
    {
        Object.SetParent(inCell.Object);
        this.At(Anchor.Center);
        Drag.Enabled = false;
        Dress.State = PieceState.Given;
    }

    /// <param name="inFace">The size of the visible part.</param>
    public void ResizeFace(Vector2 inFace, float inFontSize)
    {
        Resize(inFace + 2 * new Vector2(Side, Edge), inFontSize);
        Dress.Face.Corner = CaseBlock.CornerFor(inFace.Y);
    }

    /// <summary>Whether the text had to shrink to less than 80 % of its intended size.</summary>
    public bool IsTextSmall => multiStyleText.Renderer.Layout.Size < 0.8f * multiStyleText.Renderer.Size;

    public override bool IsCorrect() => Place is CaseBlock cell && cell.IsCorrect();
}
