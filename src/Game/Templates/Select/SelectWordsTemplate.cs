/*
 * Turns a text into words and groups of words that pupils can tap. WordGaps divides the text into
 * runs, Build makes pieces from them in reading order, and each piece is also reported to the
 * paragraph, which keeps the flow of the text. GenerateCompleted then looks for a row distance and
 * a scale at which everything fits. The pieces and the paragraph must stay in step, so BuildWord
 * handles both.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Pupils tap certain words in a text.</summary>
public sealed class SelectWordsTemplate : ChoiceTemplate<SelectableWordBlock>
{
    /// <summary>
    /// A run of exactly 50 characters stays whole, and one of 51 is divided.
    /// </summary>
    const int LongestRun = 50;
    const float Between = 14, SmallestScale = 0.57f, LargestScale = 1.4f;

    /// <summary>Distances between rows, which are tried in this order before the words shrink.</summary>
    static readonly float[] betweenRows = [50, 30, 16];

    public PieceFlow paragraph = null!;

    protected override float FadeIn => 0.5f;
    /// <summary>
    /// Several words can be right, so choosing one doesn't clear the others.
    /// </summary>
    protected override bool TakesOne => false;

    public static SelectWordsTemplate Build(Builder inParent)
    {
        var template = inParent.Template<SelectWordsTemplate>();
        template.paragraph = PieceFlow.Build(template.Area.Inside(), "Text").Fill();
        template.paragraph.isCentred = true;
        template.paragraph.rowHeight = SelectableWordBlock.Height;
        return template;
    }

    public static string? Missing(QuestionModel inQuestion)
    {
        // Blank runs and line breaks without text don't count, because they give pupils nothing to
        // tap.
        var runs = WordGaps.Read(inQuestion.Fields.FirstOrDefault()?.textA, null).Where(static run => !string.IsNullOrWhiteSpace(run.Text)).ToList();
        return runs.Count < 2 ? "Write at least two pieces of text to choose from."
            : runs.Exists(static run => run.Kind == RunKind.Answer) ? null : "No word is right yet: click it, then “To tap”.";
    }

    protected override void Build()
    {
        var lines = 0;
        paragraph.BeginText();
        var runs = WordGaps.Read(Question.Fields.FirstOrDefault()?.textA, null).ToList();
        // Made from all runs together, before the first piece, and then used to get the shown form
        // of each.
        var shown = TextVerbs.Pieces(runs.Select(static run => run.Text));
        foreach (var run in runs)
        {
            if (run.Kind == RunKind.NewLine)
            {
                // The number makes each line break's text different: the first ends in 0, the next
                // in 1.
                Take<EmptyLine>(BlockName.EmptyLine, paragraph.pieces).Initialize(EmptyLine.NewLineTag, $"{EmptyLine.NewLineTag} {lines++}", Vector2.One);
                paragraph.BeginLine();
            }
            // Words that the author wrote as one piece are tapped together. Only a long piece that isn't an answer is divided.
            else if (run.Kind == RunKind.Fixed && run.Text.Length > LongestRun)
                foreach (var word in WordGaps.WordsOf(run.Text)) BuildWord(word, false, shown);
            else BuildWord(run.Text, run.Kind == RunKind.Answer, shown);
        }
    }

    void BuildWord(string inText, bool isAnswer, Func<string, string> inShown)
    {
        if (string.IsNullOrWhiteSpace(inText)) return;
        var word = Take<SelectableWordBlock>(BlockName.SelectableWord, paragraph.pieces);
        word.Initialize(inShown(inText.Trim()), isAnswer);
        Offer(word);
        // The paragraph gets the written text, not the shown form that the piece displays.
        paragraph.GoOn(inText.Trim());
    }

    public override void GenerateCompleted()
    {
        // The words get their sizes before the paragraph spreads them, with the width of the area
        // as a measure.
        foreach (var word in Options) word.UpdateSize(Area.Rect.Width);
        paragraph.Turn(TextVerbs.ReadingOf(WordGaps.Read(Question.Fields.FirstOrDefault()?.textA, null)));
        foreach (var gap in betweenRows)
        {
            paragraph.Spread(Between, gap);
            // Stops at the first distance where the text fits without shrinking. It may grow up to
            // 1.4 times.
            if (paragraph.Fit(1, LargestScale)) return;
        }
        // Reached only if even rows 16 apart were too much. That last distance stays, and the
        // words may now shrink to 0.57.
        paragraph.Fit(SmallestScale);
    }

    /// <summary>Marks only the right words, because a text full of crosses would be hard to read.</summary>
    public override void ShowCorrectAnswer()
    {
        // The pupil's own choice is cleared first, so that only the right words are marked.
        ClearAnswer();
        foreach (var word in Options.Where(static word => word.IsAnswer)) word.SetAsCorrect();
    }
}
