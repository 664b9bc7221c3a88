/*
 * Builds the chip for one piece from left to right, or mirrored if the text is read from the
 * right: a line break sign or the text, then perhaps a voice button, then the cross. Presses are
 * only passed on as events, and WordsHolder adds the piece to them. The look is fixed when the
 * chip is built, so a change of selection or text shows only in a new chip, which WordsHolder.Show
 * creates.
 */
using Norvel.Editor.Pickers;
using Norvel.Ui;
using Norvel.Ui.Staff;
using SkiaSharp;

namespace Norvel.Editor.Fields;

/// <summary>
/// One piece of a text. A press opens it in the input line above, and its cross removes it. Some pieces have a button for their voice.
/// </summary>
sealed class WordElement : Component
{
    public const float Height = 76;
    const float Edge = 22, Side = 44, Cross = 48;

    static readonly SKColor Heard = new(0xFFFFEB04);

    public event Action? OnClick, OnDelete, OnChangeAudio;

    static (SKColor face, SKColor frame) ColoursOf(WordType inType) => inType switch
    {
        WordType.Field => (Look.LeafPale, Look.LeafPaleLip),
        WordType.Decoy => (Look.CoralPale, Look.CoralPaleLip),
        WordType.Word => (Look.LagoonPale, Look.LagoonFrame),
        WordType.Line => (StaffLook.Page, StaffLook.Frame),
        _ => (Look.Paper, StaffLook.Frame),
    };

    public static WordElement Build(Builder inInside, WordModel inWord, bool inIsSelected, bool inHasVoice, Reading inReading, float inMost)
    {
        var (face, frame) = ColoursOf(inWord.Type);
        var button = inInside.Button("WordElement", face, StaffLook.Corner);
        var box = button.Get<Box>()!;
        (box.Border, box.BorderColor) = inIsSelected ? (4, Look.Lagoon) : (2, frame);
        var chip = button.Object.Add<WordElement>();
        button.TakesFocus = false;
        button.OnToggle += () => chip.OnClick?.Invoke();
        var inside = button.Inside();
        // The distance from the reading start at which the next part begins; each part adds its
        // own width.
        var at = Edge;
        if (inWord.Type == WordType.Line)
        {
            inside.Image("New line", inInside.Host.Pictures.Glyph("line", Look.InkSoft)).At(inReading, Anchor.Left, at - 6).Size(32, 32).Untouchable();
            at += 32;
        }
        else
        {
            var text = inside.Text("Word", inWord.TextValue, 30, 700, Look.Ink, inReading.Start);
            // The input line above shows a long piece completely.
            text.Overflow = TextOverflow.Ellipsis;
            // Room for the voice button is kept even if there is none. With inMost 800 the text
            // gets at most 800 - 44 - 44 - 48 = 664, and the chip with a voice button is 22 + 664
            // + 56 + 52 = 794 wide.
            var width = MathF.Min(text.PreferredWidth + 2, inMost - 2 * Edge - Side - Cross);
            text.Size(width, Height).At(inReading, Anchor.Left, at);
            at += width;
        }
        if (inHasVoice)
        {
            var voice = Voice(inside, inWord.AudioId, inReading).At(inReading, Anchor.Left, at + 12);
            voice.Words = () => inWord.TextValue;
            voice.OnChosen += clip =>
            {
                // The clip must be in the piece before the event, because WordsGenerator saves all
                // pieces in response to it.
                inWord.AudioId = clip;
                chip.OnChangeAudio?.Invoke();
            };
            at += 12 + Side;
        }
        var cross = inside.Button("Remove word").Size(Cross, Height).At(inReading, Anchor.Left, at);
        cross.Inside().Image("Glyph", inInside.Host.Pictures.Glyph("close", Look.InkSoft)).Size(24, 24).Untouchable();
        cross.TakesFocus = false;
        cross.OnClick += () => chip.OnDelete?.Invoke();
        button.Size(at + Cross + 4, Height);
        return chip;
    }

    /// <summary>Builds the voice button. Its sign is yellow when a clip is chosen.</summary>
    static VoiceButton Voice(Builder inInside, int inClip, Reading inReading)
    {
        var button = inInside.Button("Voice", Look.Ink, 10).Size(Side, Side);
        var glyph = button.Inside().Image("Glyph").Size(26, 26).Untouchable();
        glyph.Mirrored = inReading.FromRight;
        button.TakesFocus = false;
        // The glyph has no picture of its own; this callback sets it.
        return VoiceButton.On(button, hasClip => glyph.Picture = inInside.Host.Pictures.Glyph("sound", hasClip ? Heard : Look.Paper), inClip);
    }
}
