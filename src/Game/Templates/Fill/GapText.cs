using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;

namespace Norvel.Templates;

/// <summary>The fixed words and the lines of a text with gaps. What stands in the gaps is up to the kind.</summary>
public sealed class GapText(TemplateBase inTemplate, PieceFlow inRows)
{
    readonly List<StaticParagraphBlock> words = [];
    int lines;

    public bool HasWords => words.Count > 0;

    public void Clear()
    {
        words.Clear();
        lines = 0;
    }

    /// <param name="inAnswer">Puts something into the rows where a word is missing.</param>
    public void Add(QuizFieldModel inField, Action<TextRun> inAnswer)
    {
        foreach (var run in WordGaps.Read(inField.textA, inField.audioData))
        {
            if (run.Kind == RunKind.NewLine) inTemplate.Take<EmptyLine>(BlockName.EmptyLine, inRows.pieces).Initialize(EmptyLine.NewLineTag, $"{EmptyLine.NewLineTag} {lines++}", Vector2.One);
            else if (run.Kind == RunKind.Answer) inAnswer(run);
            else
                foreach (var word in WordGaps.WordsOf(run.Text)) AddWord(word);
        }
    }

    void AddWord(string inWord)
    {
        var word = inTemplate.Take<StaticParagraphBlock>(BlockName.ParagraphStaticWord, inRows.pieces);
        word.BindData(inWord, Ui.Reading.Chapter.Layout, inTemplate.Question.useMathExpressions);
        word.SetAutoSize(false);
        words.Add(word);
    }

    public void SetFontSize(float inSize)
    {
        foreach (var word in words) word.UpdateFontSize(inSize);
    }
}
