using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>
/// Pupils build a word from given letters, some of which don't belong to it. They can also type these letters on the computer's keyboard.
/// </summary>
public sealed class WriteWordTemplate : TypingTemplate
{
    const float LineWidth = 722, LineHeight = 135, DeleteWidth = 325, Between = 33, Top = 24, TrayHeight = 245, TextSize = 82, BeforeDelete = 68;

    readonly List<LetterBlock> blocks = [];
    TypedAnswer line = null!;
    Button delete = null!;
    Box tray = null!;

    public CustomGridLayout lettersContainer = null!;
    public Text deleteBtnText = null!;

    public static WriteWordTemplate Build(Builder inParent)
    {
        var template = inParent.Template<WriteWordTemplate>();
        var area = template.Area.Inside();
        template.line = TypedAnswer.Build(area, "Word", TextSize, 32, "").Size(LineWidth, LineHeight);
        template.line.Field.Get<Box>()!.Corner = 36;
        template.line.Field.Filter = template.Accept;
        template.line.HasOwnLetters = true;
        template.delete = area.Push("Delete", "", Look.White with { Frame = Look.Line }, new ButtonSize(LineHeight, 36, 10, 40)).Size(DeleteWidth, LineHeight);
        var dress = template.delete.Dress();
        dress.Picture = dress.Content.Inside().Image("Glyph", inParent.Host.Pictures.Glyph("erase", Look.Ink)).Size(52, 52).Untouchable();
        template.deleteBtnText = dress.Label!;
        template.delete.OnClick += template.Delete;
        template.tray = area.Box("Letters", Look.Sand, 28).Edge(Anchor.Bottom, TrayHeight);
        template.lettersContainer = template.tray.Inside().Add<CustomGridLayout>("Rows");
        return template;
    }

    public static string? Missing(QuestionModel inQuestion) => inQuestion.Fields is [var word, ..] && TypedText.CanBeTyped(word.textA) ? null : "Write the word.";

    protected override void Build()
    {
        blocks.Clear();
        line.Initialize(Question.Fields[0].textA);
        answers.Add(line);
        var wrong = Question.Fields.ElementAtOrDefault(1)?.textA ?? "";
        var decoys = Letters.Of(wrong).Where(static letter => !string.IsNullOrWhiteSpace(letter));
        foreach (var letter in Letters.Of(line.Expected, wrong).Concat(decoys)) BuildLetter(letter);
    }

    void BuildLetter(string inLetter)
    {
        var block = Take<LetterBlock>(BlockName.LetterBlock, lettersContainer);
        block.Initialize(inLetter);
        block.OnClick += AssignValue;
        blocks.Add(block);
    }

    public override void GenerateCompleted()
    {
        var reading = Reading.Chapter;
        var side = (LineWidth + Between + DeleteWidth) / 2;
        var top = MathF.Min(Top, (Area.Rect.Height - LineHeight - TrayHeight) / 3);
        line.At(reading, Anchor.Top, LineWidth / 2 - side, -top);
        delete.At(reading, Anchor.Top, side - DeleteWidth / 2, -top);
        deleteBtnText.Value = PlayLanguage.Text("PlayDelete");
        // Glyph and text are centred together.
        var start = MathF.Max(24, (DeleteWidth - BeforeDelete - deleteBtnText.PreferredWidth - 2) / 2);
        delete.Dress().Picture!.At(reading, Anchor.Left, start);
        deleteBtnText.Fill(reading, start + BeforeDelete, 0, start, 0);
        lettersContainer.layout = reading.Layout;
        lettersContainer.Mix(blocks);
        lettersContainer.FitRows(tray.Rect.Size - new Vector2(64, 48), new Vector2(37, 20));
        line.Field.Focus();
        Host.Keyboard.Typist = line.Field;
    }

    /// <summary>Adds a letter to the end of the word.</summary>
    void AssignValue(LetterBlock inBlock)
    {
        line.Value += inBlock.Value;
        if (!inBlock.HasKeyboard) line.Field.Focus();
    }

    /// <summary>Deletes the last letter.</summary>
    public void Delete()
    {
        if (Letters.Of(line.Value).LastOrDefault() is { } last) line.Value = line.Value[..^last.Length];
    }

    /// <summary>Accepts only the given letters, and characters that stand for one of them. Capitals don't matter.</summary>
    char Accept(string inText, int inPlace, char inLetter)
    {
        var letters = string.Concat(blocks.Select(static block => block.Value));
        var at = letters.IndexOf(inLetter);
        if (at < 0) at = letters.IndexOf(inLetter.ToString(), StringComparison.OrdinalIgnoreCase);
        if (at >= 0) return letters[at];
        var plain = TypedText.Plain(inLetter.ToString());
        // Some given letters are missing on keyboards: œ is typed as o and e. A point may also stand for the comma in 3,5, and a slash for ÷.
        var isMeant = plain.Length > 0 && (TypedText.Plain(letters).Contains(plain, StringComparison.OrdinalIgnoreCase) || Enumerable.Range(0, line.Expected.Length).Any(IsSameAt));
        return isMeant ? inLetter : '\0';

        bool IsSameAt(int inLetterOfAnswer) =>
            TypedText.IsSameWord(line.Expected.Remove(inLetterOfAnswer, 1).Insert(inLetterOfAnswer, inLetter.ToString()), line.Expected, PlayLanguage.Current);
    }

    public override bool IsFinished() => LettersLeft == 0;

    /// <summary>How many letters are missing; negative if there are too many. Spaces that don't matter, as in "Bravo !", are not counted.</summary>
    int LettersLeft => line.IsCorrect ? 0 : CountOf(line.Expected) - CountOf(line.Value);

    int CountOf(string inText) => Letters.Of(TypedText.Bare(inText, PlayLanguage.Current)).Count();

    // A child with too many letters would add another one after the message "Not finished yet".
    public override string UnfinishedTextId => LettersLeft < 0 ? "PlayTooManyLetters" : base.UnfinishedTextId;

    public override void RestartTemplate()
    {
        base.RestartTemplate();
        line.Field.Focus();
    }

    protected override List<HandPosition> ShowHow() => [];
}
