/*
 * Runs a game of pairs: Build makes two cards for each field, GenerateCompleted arranges them and
 * Begin starts the round. With a viewing time, a routine counts down while taps are blocked, and
 * HideCards then turns the cards over and allows taps. OnSelectCard remembers the first card of a
 * pair in waiting and connects it with the next. The list cards keeps the order of creation, even
 * when the cards are shuffled on the screen.
 */
using System.Collections;
using System.Globalization;
using System.Text.RegularExpressions;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Templates;

/// <summary>Pupils find pairs of cards. The cards are face up for some seconds and then turned over, or they stay face up.</summary>
public sealed partial class MatchCardsTemplate : TemplateBase
{
    // In this order, pupils who can't tell red from green can distinguish the first four pairs, whatever the subject.
    static readonly SKColor[] colors =
        [new(0xFF4A7CDC), Look.SunLip, new(0xFF98305E), new(0xFF8E4207), new(0xFF523CA3), new(0xFF178A79), Look.InkSoft, new(0xFF6B8E1E), new(0xFF9C3FA8)];

    /// <summary>
    /// Partners are neighbours here: origin, target, origin, target. ShowCorrectAnswer relies on
    /// it.
    /// </summary>
    readonly List<SelectableCardBlock> cards = [];
    /// <summary>
    /// The chosen card that has no partner yet; null when the next tap starts a new pair.
    /// </summary>
    SelectableCardBlock? waiting;

    /// <summary>The colours that distinguish the pairs. The colours of the subject are left out, because the backs of the cards have them.</summary>
    static IEnumerable<SKColor> PairColors => colors.Except([PlayLanguage.Subject.Face, PlayLanguage.Subject.Lip]);

    static IEnumerable<QuizFieldModel> PairsOf(QuestionModel inQuestion) =>
        inQuestion.GetFieldsByType(QuizFieldsType.ImageABTextAB).Where(static field => field is { ShowsA: true, ShowsB: true });

    public static string? Missing(QuestionModel inQuestion) => PairsOf(inQuestion).Count() < 2 ? "Make at least two pairs, with a picture or a text on both cards." : null;

    protected override void Build()
    {
        cards.Clear();
        foreach (var field in PairsOf(Question))
        {
            AddCard(field, CardType.Origin);
            AddCard(field, CardType.Target);
        }
    }

    void AddCard(QuizFieldModel inField, CardType inType)
    {
        var card = Take<SelectableCardBlock>(BlockName.CardBlock, cardsHolder);
        // The card gets the list itself, which at this moment holds only the cards before it.
        card.Assign(inField, inType, Direction, Question.IsMath, cards);
        card.OnTap += () => OnSelectCard(card);
        cards.Add(card);
    }

    public override void GenerateCompleted()
    {
        Arrange();
        Begin();
    }

    /// <summary>How long the cards are shown. Authors write "3", "3,5" or "3 s".</summary>
    float SecondsToSee
    {
        get
        {
            var written = Number().Match(TypedText.Plain(Question.GetFieldByType(QuizFieldsType.Text)?.textA ?? "")).Value;
            // The comma must become a point, because the invariant culture takes it for a
            // thousands separator and would read "3,5" as 35. No number gives 0, and the callers
            // treat zero and negative values as no time limit.
            return float.TryParse(written.Replace(',', '.'), CultureInfo.InvariantCulture, out var seconds) ? seconds : 0;
        }
    }

    [GeneratedRegex("-?[0-9]+([.,][0-9]+)?")]
    private static partial Regex Number();

    void Begin()
    {
        // A countdown from an earlier round would otherwise go on and turn the cards over in this
        // one.
        StopAllRoutines();
        waiting = null;
        var seconds = SecondsToSee;
        ShowTime(null);
        Area.Interactable = !(seconds > 0);
        foreach (var card in cards) card.Unselect();
        if (seconds > 0) StartRoutine(ShowForAWhile(seconds));
    }

    IEnumerator ShowForAWhile(float inSeconds)
    {
        foreach (var card in cards) card.ShowCard();
        // Zero has its turn too: 3 shows 3, 2, 1 and 0 before the cards are turned over.
        for (; inSeconds >= 0; inSeconds--)
        {
            ShowTime(inSeconds);
            // Without a current play the delta is 0 and the countdown stands still. The small
            // tolerance keeps a rounding remainder from costing another frame.
            for (var left = 1f; left > 1e-5f; left -= IPlay.Current?.QuestionDelta ?? 0) yield return null;
        }
        HideCards();
    }

    void HideCards()
    {
        ShowTime(null);
        Area.Interactable = true;
        foreach (var card in cards) card.HideCard();
    }

    void OnSelectCard(SelectableCardBlock inCard)
    {
        if (inCard.IsSelected)
        {
            // The tapped card may already have a partner while a different card is waiting. That
            // other card must go on waiting.
            if (waiting == inCard) waiting = null;
            inCard.Unselect();
            return;
        }
        inCard.Select();
        if (waiting != null) Pair(waiting, inCard);
        // If a card was waiting, the pair is now complete and the next tap starts afresh.
        waiting = waiting == null ? inCard : null;
    }

    /// <summary>
    /// Takes the first colour that no card has at present, so a colour can be used again once its
    /// pair is separated. When all are taken, further pairs share one fallback colour.
    /// </summary>
    void Pair(SelectableCardBlock inFirst, SelectableCardBlock inSecond) =>
        inFirst.Connect(inSecond, PairColors.Except(cards.Select(static card => card.PairColor).OfType<SKColor>()).FirstOrDefault(Look.Lagoon));

    public override bool GetResult() => cards.TrueForAll(static card => card.IsCorrect());
    public override bool IsFinished() => cards.TrueForAll(static card => card.Partner != null);

    public override void HighlightAnswers(bool recheckIsCorrect)
    {
        foreach (var card in cards.Where(static card => card.Partner != null)) card.SetColor();
    }

    /// <summary>Shows all cards face up, with partners side by side, or below each other where a row would separate them.</summary>
    public override void ShowCorrectAnswer()
    {
        Begin();
        // Begin clears the pupil's pairs but may also start a countdown, which has to stop before
        // it hides the answer. HideCards then removes the clock and allows taps again.
        StopAllRoutines();
        HideCards();
        foreach (var pair in cards.Chunk(2)) Pair(pair[0], pair[1]);
        foreach (var card in cards) card.ShowAnswer();
        cardsHolder.Glide(() =>
        {
            // With 6 cards in 3 columns, the third pair fits but the second would be split between
            // rows. Sorting by type fills one row with targets and the other with origins. The
            // sort is stable, so partners land in the same column.
            var isDivided = columns < cards.Count && columns % 2 != 0;
            foreach (var (place, card) in (isDivided ? cards.OrderByDescending(static card => card.cardType) : cards.AsEnumerable()).Index()) card.Object.SiblingIndex = place;
            cardsHolder.UpdateLayout();
        });
    }

    public override void RestartTemplate()
    {
        cardsHolder.Glide(cardsHolder.ShuffleLayout);
        foreach (var card in cards) card.ShowCard();
        Begin();
    }

    public override void ResetTemplate()
    {
        base.ResetTemplate();
        // Leaving during the countdown would otherwise keep the area blocked.
        Area.Interactable = true;
    }
}
