using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

// The sentence fills the card until the pupil has found its mistake. Then the possible corrections appear below it.
partial class CorrectMistakeTemplate
{
    const float Between = 20, TrayHeight = 240, TrayGap = 32, TextHeight = 96, TrayEdge = 32, Smallest = 0.57f, Largest = 1.4f, RevealSeconds = 0.5f;

    float scaleAlone, scaleAboveAnswers;

    public PieceFlow phraseHolder = null!, answersHolder = null!;
    public CanvasGroup answersGroup = null!;
    public Text chooseAnswerText = null!;

    public static CorrectMistakeTemplate Build(Builder inParent)
    {
        var template = inParent.Template<CorrectMistakeTemplate>();
        var area = template.Area.Inside();
        template.phraseHolder = Rows(area, "Phrases").Fill();
        template.phraseHolder.alignment = Alignment.MiddleLeft;
        template.answersGroup = area.Group("Corrections").Edge(Anchor.Bottom, TrayHeight);
        var tray = template.answersGroup.Inside().Box("Tray", Look.Sand, 28).Fill().Untouchable();
        template.chooseAnswerText = tray.Inside().Text("What to do", "", 36, 600, Look.Ink).Edge(Anchor.Top, TextHeight, TrayEdge, TrayEdge);
        template.answersHolder = Rows(tray.Inside(), "Answers").Fill(TrayEdge, TextHeight, TrayEdge, TrayEdge);
        template.answersHolder.isCentred = true;
        return template;
    }

    static PieceFlow Rows(Builder inInside, string inName)
    {
        var rows = PieceFlow.Build(inInside, inName);
        rows.Spread(Between, Between);
        rows.hasTicks = true;
        return rows;
    }

    public override void GenerateCompleted()
    {
        phraseHolder.Turn(TextVerbs.ReadingOf(paragraph.Select(static phrase => phrase.Model!.textA)));
        answersHolder.Turn(Reading.Chapter);
        Restore();
        SizePieces();
        phraseHolder.Fill();
        scaleAlone = Fit(phraseHolder, paragraph, WithTick, Largest);
        phraseHolder.Fill(0, 0, 0, TrayHeight + TrayGap);
        scaleAboveAnswers = Fit(phraseHolder, paragraph, phrase => AnswersFor(phrase).Select(static answer => answer.Rect.Width).Append(WithTick(phrase)).Max());
        HideAnswers();
    }

    static float WithTick(SelectablePhraseBlock inPiece) => inPiece.Rect.Width + inPiece.Dress.MarkRoom;

    /// <summary>Sets the largest scale at which all pieces fit, whichever of them is chosen later.</summary>
    /// <param name="inWidest">Returns the width that a piece may need when it is chosen.</param>
    static float Fit(PieceFlow inRows, IEnumerable<SelectablePhraseBlock> inPieces, Func<SelectablePhraseBlock, float> inWidest, float inLargest = 1)
    {
        var scale = inLargest;
        foreach (var piece in inPieces)
        {
            var width = piece.Rect.Width;
            piece.Rect.Width = MathF.Max(width, inWidest(piece));
            inRows.Fit(Smallest, inLargest);
            scale = MathF.Min(scale, inRows.Scale);
            piece.Rect.Width = width;
        }
        inRows.Scale = scale;
        inRows.UpdateLayout();
        return scale;
    }

    void SizePieces()
    {
        foreach (var phrase in paragraph) phrase.SetAutoSize(Area.Rect.Width);
        foreach (var answer in answers) answer.SetAutoSize(Area.Rect.Width - 2 * TrayEdge);
    }

    /// <summary>Whether pupils can choose a part of the sentence. The voices can be played in both cases.</summary>
    bool MayChoosePhrase
    {
        set
        {
            foreach (var phrase in paragraph) phrase.Get<Button>()!.Interactable = value;
        }
    }

    void HideAnswers()
    {
        Host.Tweens.Kill(answersGroup);
        answersGroup.Object.Active = false;
        MayChoosePhrase = true;
        phraseHolder.Fill();
        Glide();
    }

    void ShowAnswers(string inTextId)
    {
        MayChoosePhrase = false;
        foreach (var answer in answers) answer.Object.Active = answer.ParentId == selectedPhrase!.BlockId;
        // The layout fails if its first child is hidden, so the hidden pieces come last.
        foreach (var answer in answers.Where(static answer => !answer.Object.Active)) answer.Object.SiblingIndex = int.MaxValue;
        chooseAnswerText.Value = PlayLanguage.Text(inTextId);
        answersGroup.Object.Active = true;
        answersGroup.Alpha = 0;
        answersGroup.FadeTo(1, RevealSeconds);
        phraseHolder.Fill(0, 0, 0, TrayHeight + TrayGap);
        SizePieces();
        Fit(answersHolder, answers.Where(static answer => answer.Object.Active), WithTick);
        Glide();
    }

    /// <summary>Moves the pieces smoothly to their new positions. A chosen piece is wider because of its tick, and the others make space.</summary>
    void Glide()
    {
        SizePieces();
        phraseHolder.Scale = answersGroup.Object.Active ? scaleAboveAnswers : scaleAlone;
        phraseHolder.pieces.Glide(phraseHolder.UpdateLayout);
        if (answersGroup.Object.Active) answersHolder.pieces.Glide(answersHolder.UpdateLayout);
    }
}
