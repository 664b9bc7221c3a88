using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Pupils sort pictures into two columns. The tray with the pictures stands between the columns.</summary>
public sealed class SelectByColumnOneTemplate : TemplateBase
{
    const float ColumnWidth = 453, TrayWidth = 512, Side = 167, HandSeconds = 1.35f;

    readonly List<ColSelect1ImageBlock> blocks = [];

    public PieceTray options = null!;
    /// <summary>The columns keep their sides in every language.</summary>
    public TableColumn rightColumn = null!, leftColumn = null!;

    TableColumn[] Columns => [rightColumn, leftColumn];

    public static SelectByColumnOneTemplate Build(Builder inParent)
    {
        var template = inParent.Template<SelectByColumnOneTemplate>();
        var area = template.Area.Inside();
        template.rightColumn = TableColumn.Build(area, ColumnType.RightColumn);
        template.leftColumn = TableColumn.Build(area, ColumnType.LeftColumn);
        template.options = PieceTray.Build(area);
        template.options.isBeside = true;
        template.options.RowHeight = Side;
        foreach (var column in template.Columns) column.OnAttach += template.options.CloseUp;
        return template;
    }

    /// <summary>Returns the pictures. The first two fields are left out, because they contain the headings.</summary>
    static IEnumerable<QuizFieldModel> PicturesOf(QuestionModel inQuestion) => inQuestion.Fields.Skip(2).Where(static field => field.HasIconA);

    public static string? Missing(QuestionModel inQuestion) =>
        !PicturesOf(inQuestion).Any() ? "Choose a picture to sort."
        : PicturesOf(inQuestion).Any(static field => ColSelect1ImageBlock.ColumnOf(field) == 0) ? "Choose for each picture the column into which it belongs." : null;

    protected override void Build()
    {
        foreach (var (i, column) in Columns.Index())
        {
            column.Initialize(Question.Fields[i]);
            AddVoice(Question.Fields[i].textAVocal, column.Holder.audioAnimations);
        }
        foreach (var field in PicturesOf(Question))
        {
            var block = Take<ColSelect1ImageBlock>(BlockName.ColSelect1ImageBlock, options.Options);
            block.Initialize(field, blocks, Next);
            block.Resize(new Vector2(Side));
            block.OnReturnToOptions += options.TakeBack;
            blocks.Add(block);
        }
    }

    public override void GenerateCompleted()
    {
        var (side, room) = (new Reading(false), Area.Rect.Size);
        rightColumn.Holder.Arrange(side, Anchor.UpperRight, 0, new Vector2(ColumnWidth, room.Y));
        leftColumn.Holder.Arrange(side, Anchor.UpperLeft, 0, new Vector2(ColumnWidth, room.Y));
        options.Size(TrayWidth, room.Y).At(Anchor.Center);
        options.Turn(Reading.Chapter);
        options.Shuffle();
    }

    /// <summary>
    /// Returns where the keyboard moves a picture: from the tray to the column where reading begins, then to the other column, and then back.
    /// </summary>
    Vector2 Next(TableColumn? inNow)
    {
        var first = Reading.Chapter.FromRight ? rightColumn : leftColumn;
        return inNow == null ? first.Rect.Position : inNow == first ? Columns.Single(column => column != first).Rect.Position : options.Rect.Position;
    }

    public override bool GetResult() => blocks.TrueForAll(static block => block.IsCorrect());
    public override bool OnlyLacksSomething => blocks.TrueForAll(static block => !block.IsPlaced || block.IsCorrect());
    /// <summary>A picture that stays in the tray counts as a wrong answer, so the exercise can always be judged.</summary>
    public override bool IsFinished() => true;

    public override void HighlightAnswers(bool recheckIsCorrect)
    {
        foreach (var block in blocks.Where(static block => block.IsPlaced)) block.SetColor();
    }

    public override void ShowCorrectAnswer() => options.ArrangeOnce(() =>
    {
        foreach (var block in blocks)
        {
            block.Disconnect();
            block.SetCorrectAnswer(Columns.First(block.BelongsTo));
        }
    }, options.CloseUp);

    public override void RestartTemplate() => options.ArrangeOnce(TakeBack, options.ShuffleAgain);
    protected override void ClearAnswer() => options.ArrangeOnce(TakeBack, options.CloseUp);

    void TakeBack()
    {
        foreach (var block in blocks) block.Disconnect();
    }

    public override void RemoveBlocks()
    {
        base.RemoveBlocks();
        blocks.Clear();
    }

    /// <summary>Carries a picture to the wrong column, from where the picture returns to the tray.</summary>
    protected override List<HandPosition> ShowHow()
    {
        var (block, column) = (blocks[0], Columns.First(column => !blocks[0].BelongsTo(column)));
        var grip = LowerEdge(block) - block.Rect.Position;
        return
        [
            new HandPosition(LowerEdge(block)),
            new HandPosition(column.Rect.Position + grip, block.Disconnect, () => block.TravelTo(column.Holder, HandSeconds))
        ];
    }
}
