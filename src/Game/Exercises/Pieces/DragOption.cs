using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A word to put into a table.</summary>
public sealed class DragOption : DraggableBlock
{
    DragBlock Drag => Get<DragBlock>()!;

    /// <summary>Its place among the words of its column, from 0.</summary>
    public int Index { get; private set; }

    public static new DragOption Build(Builder inParent) => Make<DragOption>(inParent);

    public void Initialize(QuizFieldModel inField, int inIndex)
    {
        Initialize(inField);
        Initialize(inField.textA, inField.textAVocal, inField.id, Reading.Chapter.Layout, this.IsMath(inField));
        Index = inIndex;
        Drag.Enabled = true;
    }

    /// <summary>Lies there from the beginning.</summary>
    public void StayIn(CaseBlock inCell)
    {
        Object.SetParent(inCell.Object);
        this.At(Anchor.Center);
        Drag.Enabled = false;
        Dress.State = PieceState.Given;
    }

    /// <param name="inFace">What is seen of it.</param>
    public void ResizeFace(Vector2 inFace, float inFontSize)
    {
        Resize(inFace + 2 * new Vector2(Side, Edge), inFontSize);
        Dress.Face.Corner = CaseBlock.CornerFor(inFace.Y);
    }

    /// <summary>The words are much smaller than they were meant.</summary>
    public bool IsTextSmall => multiStyleText.Renderer.Layout.Size < 0.8f * multiStyleText.Renderer.Size;

    public override bool IsCorrect() => Place is CaseBlock cell && cell.IsCorrect();
}
