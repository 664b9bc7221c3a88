using Norvel.Presentation;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises.Pieces;

/// <summary>
/// What a character says, in a speech bubble or as plain text. If the field has a font of its own, the text is shown once more in that font.
/// </summary>
public sealed class DialogBlock : BlockBase
{
    const float Edge = 48, VoiceRoom = 80, Above = 30, LargestFont = 65;

    float width, height, shift, secondShift;

    /// <summary>The largest width of the piece. Longer texts take more lines.</summary>
    public float widest = 1488;
    public MultiStyleText defaultMlText = null!, secondMlText = null!;
    public Box imageDialog = null!, dialogtriangle = null!;

    public static DialogBlock Build(Builder inParent)
    {
        var piece = inParent.Add<DialogBlock>("Dialogue");
        var inside = piece.Inside();
        piece.dialogtriangle = inside.Box("Tip", SKColors.White, 6).Size(40, 40).Turned(45).At(Anchor.Bottom, 0, -12).Untouchable();
        piece.imageDialog = inside.Box("Bubble", SKColors.White, 32).Fill().Untouchable();
        piece.defaultMlText = Text("Text");
        piece.secondMlText = Text("In its font");
        piece.audioBtn = inside.Voice("Voice");
        return piece;

        MultiStyleText Text(string inName)
        {
            var text = inside.Text(inName, "", 50, 700, Look.Ink);
            text.Overflow = TextOverflow.Shrink;
            return text.Object.Add<MultiStyleText>();
        }
    }

    public void BindData(QuizFieldModel inField, LayoutType inLayout, string? inFont)
    {
        base.Initialize(inField);
        BindVoice(inField.HasAudioA, PlayAudio);
        imageDialog.Object.Active = dialogtriangle.Object.Active = inField.toggleA;
        imageDialog.Color = dialogtriangle.Color = PlayLanguage.Subject.Pale;
        foreach (var text in new[] { defaultMlText, secondMlText }) text.Show(inField, inLayout);
        secondMlText.Object.Active = inField.HasFont;
        secondMlText.SetFont(inFont);
        Arrange();
    }

    /// <summary>Sets the smallest width and height of the piece. Longer texts need more.</summary>
    public void UpdateSize(float inWidth, float inHeight)
    {
        (width, height) = (inWidth, inHeight);
        Arrange();
    }

    public void UpdateFontSizes(float inSize, float inSecondSize)
    {
        defaultMlText.SetFontSize(Math.Clamp(inSize, 26, LargestFont));
        secondMlText.SetFontSize(Math.Clamp(inSecondSize, 26, LargestFont));
        Arrange();
    }

    /// <summary>Moves the two texts up within the bubble.</summary>
    public void UpdateFontPositions(float inUp, float inSecondUp)
    {
        (shift, secondShift) = (inUp, inSecondUp);
        Arrange();
    }

    void Arrange()
    {
        if (Model == null) return;
        var reading = Reading.Chapter;
        var (hasVoice, hasSecond) = (audioBtn!.Object.Active, secondMlText.Object.Active);
        var voice = hasVoice ? VoiceRoom : 0;
        var text = MathF.Max(defaultMlText.Renderer.PreferredWidth, hasSecond ? secondMlText.Renderer.PreferredWidth : 0) + 2;
        text = MathF.Min(text, widest - 2 * Edge - voice);
        Rect.Width = MathF.Min(widest, MathF.Max(width, text + voice + 2 * Edge));
        var side = (Rect.Width - text - voice) / 2;
        // A text knows its height only after its width is set.
        Place(defaultMlText, 0, 0);
        Place(secondMlText, 0, 0);
        var first = defaultMlText.Renderer.PreferredHeight;
        var second = hasSecond ? secondMlText.Renderer.PreferredHeight : 0;
        Rect.Height = MathF.Max(height, first + second + Above);
        var free = (Rect.Height - first - second) / 2;
        Place(defaultMlText, free - shift, free + second + shift);
        Place(secondMlText, free + first - secondShift, free + secondShift);
        audioBtn.At(reading, Anchor.Left, side - 12);

        void Place(MultiStyleText inText, float inTop, float inBottom) => inText.Fill(reading, side + voice, inTop, side, inBottom);
    }

    public override void ResetBlock() => (shift, secondShift) = (0, 0);
    public override bool IsCorrect() => true;
}
