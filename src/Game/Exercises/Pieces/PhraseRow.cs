using System.Numerics;
using Norvel.App;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises.Pieces;

/// <summary>
/// Ruled paper on which pupils build a sentence from the words that they drag there. While a word is held, its old position stays free.
/// </summary>
public sealed class PhraseRow : SceneBehaviour, IPiecePlace
{
    const float Top = 24, Side = 36, RowHeight = 100, LineHeight = 5, BelowWords = 9, RowsApart = 16, LineRoom = 135, Step = 0.06f;

    readonly List<WordBlock> words = [];
    readonly List<Box> lines = [];
    Box ground = null!, landing = null!;
    CanvasGroup ruled = null!;
    PieceFlow rows = null!;
    TriggerArea area = null!;
    // The position of the held word before the drag; None for a word from the tray.
    int home = None;
    const int None = -1;

    /// <summary>The words on the paper, in reading order.</summary>
    public IReadOnlyList<WordBlock> Words => words;
    /// <summary>The words of the right sentence, in their order.</summary>
    public IReadOnlyList<WordBlock> Sentence { get; set; } = [];
    public SKColor Paper { set => ground.Color = value; }
    public SKColor Lines { get; set; }
    /// <summary>Raised when a word has been placed here.</summary>
    public event Action? OnAttach;

    public static PhraseRow Build(Builder inInside)
    {
        var ground = inInside.Box("Sentence", default, 28).Untouchable().Tagged(SlotFinder.SlotTag);
        var row = ground.Object.Add(new PhraseRow { ground = ground, area = ground.Object.Add<TriggerArea>() });
        row.ruled = ground.Inside().Group("Lines").Fill();
        row.rows = PieceFlow.Build(ground.Inside(), "Words").Fill(Side, Top, Side, 0);
        row.rows.alignment = Alignment.UpperLeft;
        row.landing = ground.Inside().Box("Landing", default).Untouchable().Hidden();
        row.landing.Inside().Box("Face", default, 24).Fill(DraggableParagraphBlock.Side, DraggableParagraphBlock.Edge, DraggableParagraphBlock.Side, DraggableParagraphBlock.Edge).Untouchable().AsPiece(null, 0, 4);
        return row;
    }

    /// <summary>
    /// Whether the word stands at its right position. A word that doesn't belong in the sentence may take the place of a right one, or be an additional
    /// one. In both cases, later words aren't wrong.
    /// </summary>
    public bool IsCorrect(WordBlock inWord)
    {
        return IsInPlace(words) || IsInPlace(words.FindAll(static word => word.Index != DraggableParagraphBlock.Decoy));

        bool IsInPlace(List<WordBlock> inWords) => Sentence.ElementAtOrDefault(inWords.IndexOf(inWord))?.Content == inWord.Content;
    }

    public void Attach(CarriedBlock inPiece)
    {
        var word = (WordBlock)inPiece;
        words.Remove(word);
        words.Insert(home == None ? words.Count : Math.Min(home, words.Count), word);
        word.PutInto(this, rows.pieces);
        CloseUp();
        OnAttach?.Invoke();
    }

    public void Disconnect(CarriedBlock inPiece)
    {
        var place = words.IndexOf((WordBlock)inPiece);
        words.Remove((WordBlock)inPiece);
        if (inPiece.Dress.State != PieceState.Held) return;
        home = place;
        ShowLanding(PieceState.Gap);
    }

    public void ShowTarget(bool inIsTarget)
    {
        if (inIsTarget) ShowLanding(PieceState.Target);
        else if (home != None) ShowLanding(PieceState.Gap);
        else CloseUp();
    }

    void ShowLanding(PieceState inState)
    {
        var held = Object.GetUpwards<TemplateBase>()!.Object.GetAll<WordBlock>().FirstOrDefault(static word => word.Dress.State == PieceState.Held);
        if (held == null) return;
        landing.Object.GetAll<PieceDress>(inInactive: true).First().State = inState;
        landing.Object.SetParent(rows.pieces.Object);
        landing.Object.Active = true;
        landing.Rect.Scale = Vector2.One;
        landing.Rect.Size = held.Rect.Size;
        Arrange();
    }

    /// <summary>Closes the position that was kept free for a held word.</summary>
    public void CloseUp()
    {
        home = None;
        words.RemoveAll(word => word.Object.Parent != rows.pieces.Object);
        landing.Object.Active = false;
        landing.Object.SetParent(Object);
        Arrange();
    }

    /// <summary>Removes all words from the list, because other questions may already use them.</summary>
    public void Clear()
    {
        words.Clear();
        CloseUp();
    }

    void Arrange() => rows.pieces.Glide(() =>
    {
        foreach (var (place, word) in words.Index()) word.Object.SiblingIndex = place;
        landing.Object.SiblingIndex = home == None ? words.Count : home;
        rows.UpdateLayout();
        ruled.Object.Active = !rows.Scrolls;
    });

    /// <summary>Sets the scale at which all words of the question fit together. The words keep this size while the sentence grows.</summary>
    /// <returns>The scale.</returns>
    public float Fit(IReadOnlyCollection<WordBlock> inWords, float inSpacing, float inVerticalSpacing, float inSmallest)
    {
        rows.Turn(TextVerbs.ReadingOf(Sentence.Select(static word => word.Content)));
        rows.Spread(inSpacing, inVerticalSpacing + RowsApart);
        area.Size = Rect.Size;
        var apart = rows.pieces.spacing;
        var pitch = RowHeight + apart.Y;
        rows.Scale = 1;
        while (rows.Scale > inSmallest && RowsOf(rows.Rect.Width / rows.Scale) * pitch * rows.Scale > Rect.Height) rows.Scale = MathF.Max(inSmallest, rows.Scale - Step);
        Rule(pitch);
        CloseUp();
        return rows.Scale;

        int RowsOf(float inWidth)
        {
            var (count, left) = (1, inWidth);
            foreach (var width in inWords.Select(static word => word.Rect.Width))
            {
                if (left < width) (count, left) = (count + 1, inWidth);
                left -= width + apart.X;
            }
            return count;
        }
    }

    void Rule(float inPitch)
    {
        var count = (int)(Rect.Height / (LineRoom * rows.Scale));
        while (lines.Count < count) lines.Add(ruled.Inside().Box("Line", default, LineHeight / 2).Untouchable());
        foreach (var (number, line) in lines.Index())
        {
            line.Object.Active = number < count;
            line.Color = Lines;
            line.Edge(Anchor.Top, LineHeight, Side, Side, Top + rows.Scale * (RowHeight + BelowWords + number * inPitch) - LineHeight / 2);
        }
    }

    public override void ReleaseReferences() => words.Clear();
}
