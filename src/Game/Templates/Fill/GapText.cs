/*
 * Turns the text of a question into pieces in the rows of a PieceFlow. For each question the
 * template calls Clear first, and then Add for a field. Add collects the runs of one line at a
 * time for AddLine, which creates the fixed words itself and leaves the gaps to the callback
 * inAnswer. Lines of mixed direction are remembered, and OrderRows moves their pieces again
 * whenever the rows have been arranged.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>The fixed words and the line breaks of a text with gaps. The exercise kind decides what stands in the gaps.</summary>
public sealed class GapText
{
    readonly TemplateBase template;
    readonly PieceFlow rows;
    readonly List<StaticParagraphBlock> words = [];
    readonly List<MixedLine> mixedLines = [];
    /// <summary>
    /// Numbers the line breaks from 0, so that each has a text of its own within the question.
    /// </summary>
    int lines;

    public GapText(TemplateBase inTemplate, PieceFlow inRows)
    {
        (template, rows) = (inTemplate, inRows);
        rows.OnArranged += OrderRows;
    }

    /// <summary>Removes the words of the previous question and sets the reading direction for the new one.</summary>
    public void Clear()
    {
        words.Clear();
        mixedLines.Clear();
        lines = 0;
        // Reads the template's Question, which must already be the new one.
        rows.Turn(TextVerbs.ReadingOf(RunsOf(template.Question).Select(static run => run.Text)));
        rows.BeginText();
    }

    /// <summary>
    /// The audio data is left out, because callers need just the kind and the text of each run.
    /// </summary>
    static IEnumerable<TextRun> RunsOf(QuestionModel inQuestion) => inQuestion.GetFieldsByType(QuizFieldsType.WordsGenerator).SelectMany(static field => WordGaps.Read(field.textA, null));

    /// <param name="inCanBeFilled">Whether pupils can fill a gap with this word.</param>
    public static string? Missing(QuestionModel inQuestion, Func<string, bool> inCanBeFilled) =>
        RunsOf(inQuestion).Any(run => run.Kind == RunKind.Answer && inCanBeFilled(run.Text))
            ? null : "The text has no gap yet: write a piece of it as a “Gap”.";

    /// <param name="inAnswer">Called for each missing word, to add its gap to the rows.</param>
    public void Add(QuizFieldModel inField, Action<TextRun> inAnswer)
    {
        var line = new List<TextRun>();
        foreach (var run in WordGaps.Read(inField.textA, inField.audioData))
        {
            // An answer stays whole even if it has several words, because it fills one gap. Fixed
            // text is split, so that a row can end between its words.
            if (run.Kind == RunKind.Answer) line.Add(run);
            else if (run.Kind == RunKind.Fixed) line.AddRange(WordGaps.WordsOf(run.Text).Select(word => run with { Text = word }));
            else
            {
                // The collected line must be added before the line break, because pieces stand in
                // the order in which they are created.
                AddLine(line, inAnswer);
                line.Clear();
                template.Take<EmptyLine>(BlockName.EmptyLine, rows.pieces).Initialize(EmptyLine.NewLineTag, $"{EmptyLine.NewLineTag} {lines++}", Vector2.One);
                rows.BeginLine();
            }
        }
        // The last line has no break after it, so it is added here.
        AddLine(line, inAnswer);
    }

    void AddLine(List<TextRun> inRuns, Action<TextRun> inAnswer)
    {
        // Null means a plain line, whose runs are used as they are. A mixed line may have joined
        // several words into one phrase.
        var mixed = MixedLine.From(inRuns, new(rows.pieces.layout));
        if (mixed != null) mixedLines.Add(mixed);
        var holder = rows.pieces.Object;
        foreach (var run in mixed?.Runs ?? inRuns)
        {
            var before = holder.Children.Count;
            if (run.Kind == RunKind.Answer) inAnswer(run);
            else AddWord(run.Text);
            // The callback may leave out a gap, as for a word that can't be typed. Without this
            // check, the previous piece would be recorded again with the wrong text.
            if (holder.Children.Count == before) continue;
            mixed?.Pieces.Add((holder.Children[^1].Rect, run.Text));
            rows.GoOn(run.Kind == RunKind.Answer ? "" : run.Text);
        }
    }

    void AddWord(string inWord)
    {
        var word = template.Take<StaticParagraphBlock>(BlockName.ParagraphStaticWord, rows.pieces);
        word.BindData(inWord, rows.pieces.layout, template.Question.IsMath);
        words.Add(word);
    }

    void OrderRows()
    {
        foreach (var line in mixedLines) line.Order(rows.pieces.spacing.X);
    }

    /// <summary>
    /// Reaches only the fixed words. Whoever creates the gaps must resize them.
    /// </summary>
    public void SetFontSize(float inSize)
    {
        foreach (var word in words) word.UpdateFontSize(inSize);
    }
}
