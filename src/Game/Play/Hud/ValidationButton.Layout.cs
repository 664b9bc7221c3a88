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
        // While the pupil is typing, the first Enter ends the input, and the second one checks the answer.
        button.TakesEnter = true;
        // The Tab key moves the focus here right after the question.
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
        // The button is white when it begins an exam paper again, because that doesn't lead on.
        mainButton.Dress().Colours = IsPdf ? Look.White : Look.Primary;
        arrow.Object.Active = inGlyph != null;
        if (inGlyph != null) arrow.Picture = Host.Pictures.Glyph(inGlyph, Look.Ink);
        Arrange();
    }

    // Centres the label together with the timer or the arrow beside it.
    void Arrange() => Arrange(Label, timerPill.Object.Active ? timerPill : arrow.Object.Active ? arrow : null, timerPill.Object.Active ? 156 : ArrowSide);

    static void Arrange(Text inLabel, Component? inBeside, float inWidth)
    {
        var room = inBeside == null ? 0 : inWidth + Gap;
        var width = MathF.Min(inLabel.PreferredWidth + 2, Width - 64 - room);
        var (start, reading) = (-(width + room) / 2, Reading.Chapter);
        inLabel.At(reading, Anchor.Center, start + width / 2).Size(width, 100);
        inBeside?.At(reading, Anchor.Center, start + width + Gap + inWidth / 2);
    }

    // The timer turns white in the last seconds, and while the button is disabled.
    void ShowPill() => timerPill.Color = remainingTime < LastSeconds || !mainButton.IsInteractable ? Look.Paper : Pill;

    /// <summary>Adds the button that ends a tutorial. It is hidden until then.</summary>
    internal static Button BuildTutorialEnd(Builder inInside, string inName, string inTextId = "PlayMyTurn")
    {
        var button = inInside.Push(inName, PlayLanguage.Text(inTextId), Look.Primary, Look.Huge).Size(Width, Look.Huge.Height).At(Anchor.Bottom, 0, 36).Hidden();
        AddArrow(button);
        button.TakesEnter = true;
        return button;
    }

    /// <summary>Adds an arrow or another symbol beside the label of a large button.</summary>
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
