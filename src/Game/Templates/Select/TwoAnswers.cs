using System.Numerics;
using Norvel.App;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>The base of exercises with a statement and two answers to it, such as true and false.</summary>
public abstract class TwoAnswers<T> : ChoiceTemplate<T> where T : SelectableBlock
{
    const float NarrowestGap = 41;

    public TextImageTemplateBody textImageBody = null!;
    public CustomGridLayout gridLayout = null!;
    public T btnA = null!, btnB = null!;

    protected override bool TakesOne => true;
    protected abstract IEnumerable<QuizFieldModel> Answers { get; }
    protected abstract QuizFieldModel? Statement { get; }

    protected static TTemplate Build<TTemplate>(Builder inParent, Func<Builder, T> inFirst, Func<Builder, T> inSecond) where TTemplate : TwoAnswers<T>, new()
    {
        var template = inParent.Template<TTemplate>();
        var area = template.Area.Inside();
        template.textImageBody = TextImageTemplateBody.Build(area);
        template.gridLayout = area.Add<CustomGridLayout>("Answers");
        template.btnA = inFirst(template.gridLayout.Inside());
        template.btnB = inSecond(template.gridLayout.Inside());
        return template;
    }

    protected override void Build()
    {
        BindStatement(Statement);
        foreach (var (button, answer) in new[] { btnA, btnB }.Zip(Answers)) Offer(button, answer);
    }

    protected static string? MissingOfTwo(IEnumerable<QuizFieldModel> inAnswers) =>
        inAnswers.Count() > 2 ? "There is room for two answers only: remove the others."
        // Two authors may each have switched on a different answer.
        : inAnswers.Count(static answer => answer.toggleA) > 1 ? "Only one answer may be right: switch off the other one."
        : MissingAmong(inAnswers);

    void BindStatement(QuizFieldModel? inField)
    {
        textImageBody.BindData(inField?.textA ?? "", inField is { HasIconA: true } ? Application.GetChapterIcon(inField.iconA) : null, Direction, Question.IsMath);
        BindVoice(textImageBody.audioButton, inField?.textAVocal ?? 0);
    }

    public override void GenerateCompleted() => Arrange();

    protected abstract void Arrange();

    /// <summary>Places the statement above the answers, both in the middle of the card.</summary>
    /// <param name="inSide">The side length of the coloured square behind the picture, if there is enough space.</param>
    protected void Place(float inSide, float inGap, float inBetween, float inDown = 0)
    {
        var area = Area.Rect.Size;
        var answer = btnA.Rect.Height;
        textImageBody.Object.Active = textImageBody.HasContent;
        if (textImageBody.HasContent) textImageBody.Arrange(area with { Y = area.Y - answer - NarrowestGap }, inSide);
        var statement = textImageBody.HasContent ? textImageBody.Rect.Height : 0;
        var gap = statement > 0 ? Math.Clamp(area.Y - statement - answer, NarrowestGap, MathF.Max(inGap, NarrowestGap)) : 0;
        var free = MathF.Max(0, area.Y - statement - answer - gap) / 2;
        var top = free + Math.Clamp(inDown, -free, free);
        textImageBody.At(Anchor.Top, 0, -top);
        gridLayout.Size(area.X, answer).At(Anchor.Top, 0, -top - statement - gap);
        gridLayout.layout = Direction;
        gridLayout.alignment = Alignment.MiddleCenter;
        gridLayout.spacing = new Vector2(inBetween, 0);
        gridLayout.UpdateLayout();
    }

    // The two buttons don't come from the pool of pieces, so they must be reset here.
    public override void RemoveBlocks()
    {
        base.RemoveBlocks();
        btnA.ResetBlock();
        btnB.ResetBlock();
    }
}
