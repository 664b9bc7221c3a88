using Norvel.Engine;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A square of a crossword where no letter goes.</summary>
public sealed class EmptyCharacterBlock : BlockBase
{
    public static EmptyCharacterBlock Build(Builder inParent) => inParent.Box("Blocked", Look.Sand, 16).Size(90, 90).Object.Add<EmptyCharacterBlock>();

    public override void ResetBlock() { }
    public override bool IsCorrect() => true;
}
