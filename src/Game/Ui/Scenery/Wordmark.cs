using SkiaSharp;

namespace Norvel.Ui.Scenery;

/// <summary>
/// The program's name, with a lamp in place of the o. Every letter is an object of its own, for screens that let them grow one by one.
/// </summary>
public sealed class Wordmark : Component
{
    readonly List<Text> letters = [];

    public Lamp Lamp { get; private set; } = null!;
    public IReadOnlyList<Text> Letters => letters;

    public SKColor Color
    {
        set
        {
            foreach (var letter in letters) letter.Color = value;
            Lamp.Cap = value;
        }
    }

    internal static Wordmark Build(Builder inInside, float inSize)
    {
        var wordmark = inInside.Add<Wordmark>("wordmark");
        var inside = wordmark.Inside();
        // Measures the text before each letter, so that the letters keep their usual distances.
        var ruler = inside.Text("ruler", "", inSize, 800, Look.Ink);
        float Width(string inText)
        {
            ruler.Value = inText;
            return ruler.PreferredWidth;
        }
        float room = 0.58f * inSize, first = Width("Lum"), whole = first + room + Width("ra"), height = 1.1f * inSize;
        wordmark.Size(whole, height);
        void Spell(string inWord, float inStart)
        {
            for (var i = 0; i < inWord.Length; i++)
            {
                float before = Width(inWord[..i]), after = Width(inWord[..(i + 1)]);
                var letter = inside.Text(inWord[i..(i + 1)], inWord[i..(i + 1)], inSize, 800, Look.Ink).At(Anchor.Left, inStart + before, 0.067f * inSize).Size(after - before, height);
                letter.Wrap = false;
                letter.Overflow = TextOverflow.Overflow;
                wordmark.letters.Add(letter);
            }
        }
        Spell("Lum", 0);
        wordmark.Lamp = inside.Add<Lamp>("lamp").At(Anchor.Left, first + room / 2 - 0.26f * inSize, 0).Size(0.52f * inSize, 0.52f * inSize);
        wordmark.Lamp.Style = LampLook.Letter;
        Spell("ra", first + room);
        ruler.Object.Destroy();
        return wordmark;
    }
}
