using Norvel.Exercises;
using Norvel.Exercises.Pieces;

namespace Norvel.Templates;

/// <summary>Numbers to put in order.</summary>
public sealed class SortingNumbersTemplate : SortingTemplate<DragNumberBlock>
{
    protected override QuizFieldsType Sorted => QuizFieldsType.Text;
    protected override BlockName PieceName => BlockName.DragNumber;

    public static SortingNumbersTemplate Build(Builder inParent) => Build<SortingNumbersTemplate>(inParent);
}
