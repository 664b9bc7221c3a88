using Norvel.Ui;
using Norvel.Ui.Keyboard;
using SkiaSharp;

namespace Norvel.Play.Hud;

partial class ValidationButton
{
    const float Width = 540, Gap = 28, ArrowSide = 52;
    static readonly SKColor Pill = new(0xFFFFE3AE);

    Text Label => mainButton.Dress().Label!;

    public static ValidationButton Build(Builder inInside)
    {
        var button = inInside.Push("Validate", "", Look.Primary, Look.Huge).Size(Width, Look.Huge.Height);
        var validation = button.Object.Add(new ValidationButton { mainButton = button });
        button.Object.Add<KeptInSight>();
        // The first Enter ends an answer that is typed, the next one has it checked.
        button.TakesEnter = true;
        // The Tab key comes here right after the question.
        button.Object.Add(new TabGroup { Order = 1 });
        var content = button.Dress().Content.Inside();
        validation.arrow = content.Image("Arrow").Size(ArrowSide, ArrowSide).Untouchable();
        validation.timerPill = content.Box("Timer", Pill, 30).Size(156, 60).Untouchable();
        var pill = validation.timerPill.Inside();
        validation.timerIcon = pill.Image("Clock", inInside.Host.Pictures.Glyph("clock", Look.Ink)).Size(38, 38).At(Anchor.Left, 16).Untouchable();
        validation.timerText = pill.Text("Time", "", 36, 800, Look.Ink).Fill(54, 0, 12, 0);
        button.OnStateChanged += _ => validation.ShowPill();
        return validation;
    }

    void Say(string inTextId, string? inGlyph)
    {
        Label.Value = PlayLanguage.Text(inTextId);
        // A paper that begins again is no step on.
        mainButton.Dress().Colours = IsPdf ? Look.White : Look.Primary;
        arrow.Object.Active = inGlyph != null;
        if (inGlyph != null) arrow.Picture = Host.Pictures.Glyph(inGlyph, Look.Ink);
        Arrange();
    }

    // The word and what goes with it stand in the middle together.
    void Arrange() => Arrange(Label, timerPill.Object.Active ? timerPill : arrow.Object.Active ? arrow : null, timerPill.Object.Active ? 156 : ArrowSide);

    static void Arrange(Text inLabel, Component? inBeside, float inWidth)
    {
        var room = inBeside == null ? 0 : inWidth + Gap;
        var width = MathF.Min(inLabel.PreferredWidth + 2, Width - 64 - room);
        var (start, reading) = (-(width + room) / 2, Reading.Chapter);
        inLabel.At(reading, Anchor.Center, start + width / 2).Size(width, 100);
        inBeside?.At(reading, Anchor.Center, start + width + Gap + inWidth / 2);
    }

    // It turns white at the end, and over a button that waits.
    void ShowPill() => timerPill.Color = remainingTime < LastSeconds || !mainButton.IsInteractable ? Look.Paper : Pill;

    /// <summary>An arrow behind the word of a large button.</summary>
    internal static void AddArrow(Button inButton, string? inGlyph = null, bool inBefore = false, Reading? inReading = null)
    {
        var (dress, reading) = (inButton.Dress(), inReading ?? Reading.Chapter);
        var size = inButton.Rect.SizeDelta;
        float side = 0.41f * size.Y, gap = 0.2f * size.Y;
        var arrow = dress.Content.Inside().Image("Arrow", inButton.Host.Pictures.Glyph(inGlyph ?? reading.Onward, dress.Colours.Text)).Size(side, side).Untouchable();
        var label = dress.Label!;
        var width = MathF.Min(label.PreferredWidth + 2, size.X - 40 - side - gap);
        var whole = width + gap + side;
        label.At(reading, Anchor.Center, inBefore ? (whole - width) / 2 : (width - whole) / 2).Size(width, 100);
        arrow.At(reading, Anchor.Center, inBefore ? (side - whole) / 2 : (whole - side) / 2);
    }
}
