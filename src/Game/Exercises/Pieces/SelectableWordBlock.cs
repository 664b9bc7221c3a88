/*
 * Shows one word and reports taps on it to handlers that all words of a host share. A tap runs
 * through RaiseTap and SelectWord to these handlers, which receive the tapped word as their
 * argument. Initialize must come before UpdateSize, because the width is measured from the current
 * text.
 */
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A word of a text that pupils can tap. It has no field of its own.</summary>
public sealed class SelectableWordBlock : SelectableBlock
{
    public const float Height = 84;

    const float Edge = 24;

    /// <summary>
    /// Kept as a service of the host instead of a static field, so the handlers belong to that host
    /// although the event is static.
    /// </summary>
    sealed class Listeners { public Action<SelectableWordBlock>? OnSelectWord; }

    Text wordTxt = null!;

    public string Content => ArabicText.WithoutSide(wordTxt.Value);
    public bool IsAnswer { get; private set; }
    public override bool IsToggle => IsAnswer;

    /// <summary>Raised by a tap on any word.</summary>
    public static event Action<SelectableWordBlock>? OnSelectWord
    {
        add => GameHost.Current.Service<Listeners>().OnSelectWord += value;
        remove => GameHost.Current.Service<Listeners>().OnSelectWord -= value;
    }

    public static SelectableWordBlock Build(Builder inParent)
    {
        var button = inParent.Button("Word", Look.Paper, 24).Size(180, Height);
        var piece = button.Object.Add<SelectableWordBlock>();
        piece.wordTxt = button.Inside().Text("Text", "", 46, 700, Look.Ink).Fill(Edge, 0, Edge, 7);
        piece.wordTxt.Overflow = TextOverflow.Shrink;
        piece.wordTxt.Mode = TextMode.Math;
        piece.Dress = button.Get<Box>()!.AsPiece(piece.wordTxt, 7, 4);
        piece.Dress.MarkOnCorner = true;
        piece.Dress.MarkSize = 38;
        piece.Dress.IsPartOfText = true;
        return piece;
    }

    public void SelectWord() => Host.Service<Listeners>().OnSelectWord?.Invoke(this);
    protected override void RaiseTap() => SelectWord();
    // All words share their handlers, so a word that returns to the pool must not remove them.
    protected override void ForgetListeners() { }

    public void Initialize(string inContent, bool isAnswer)
    {
        wordTxt.Value = inContent;
        IsAnswer = isAnswer;
        // Clears the selection that a reused piece may still have from its previous word.
        Unselect();
        PlayAnimation();
    }

    /// <summary>
    /// A text 100 wide gives 100 + 2 * 24 = 148. If the limit is 120, the piece is 120 wide and the
    /// text shrinks into the remaining 72.
    /// </summary>
    public void UpdateSize(float inWidest) => Rect.Width = MathF.Min(wordTxt.PreferredWidth + 2 * Edge, inWidest);

    public void SetAsCorrect()
    {
        Judge(true);
        PlayAnimation();
    }

    /// <summary>
    /// Removes the handlers for all words of the host, not just this one, so listeners must
    /// subscribe again afterwards.
    /// </summary>
    public override void RemoveEvents()
    {
        base.RemoveEvents();
        Host.Service<Listeners>().OnSelectWord = null;
    }
}
