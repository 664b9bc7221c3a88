using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Fields;

/// <summary>The pieces of a text in the direction in which it is read.</summary>
sealed class WordsHolder : Component
{
    const float Gap = 14, LineGap = 28, Inset = 20;

    CustomGridLayout layout = null!;
    float arrangedFor;

    public event Action<WordModel>? OnClickWord, OnDelete;
    public event Action? OnChangeAudio;

    public static WordsHolder Build(Builder inInside, float inEdge)
    {
        var ground = inInside.Box("Words", StaffLook.Page.WithAlpha(150), StaffLook.Corner).Edge(Anchor.Top, 0, inEdge, inEdge);
        var layout = ground.Inside().Add<CustomGridLayout>("Pieces").Fill(Inset, Inset, Inset, Inset);
        layout.spacing = new(Gap, LineGap);
        return ground.Object.Add(new WordsHolder { layout = layout });
    }

    /// <param name="inMissing">Why the text can't be played yet.</param>
    /// <param name="inHint">Stands where there is no piece yet.</param>
    public void Show(IReadOnlyList<WordModel> inWords, WordModel? inSelected, string? inMissing, string inHint)
    {
        layout.Object.DestroyChildren();
        var inside = layout.Inside();
        var reading = Reading.Chapter;
        foreach (var word in inWords)
        {
            var chip = WordElement.Build(inside, word, word == inSelected, reading, layout.Rect.Width);
            chip.OnClick += () => OnClickWord?.Invoke(word);
            chip.OnDelete += () => OnDelete?.Invoke(word);
            chip.OnChangeAudio += () => OnChangeAudio?.Invoke();
        }
        if (inWords.Count == 0) Say(inside, inHint, false);
        else if (inMissing != null) Say(inside, inMissing, true);
        layout.layout = reading.Layout;
        layout.alignment = reading.Of(Alignment.UpperLeft);
        Arrange();
    }

    static void Say(Builder inInside, string inText, bool inIsWarning)
    {
        const float Glyph = 34;
        var line = inInside.Group("Word about it").Size(0, WordElement.Height);
        if (inIsWarning) line.Inside().Image("Glyph", inInside.Host.Pictures.Glyph("warn", Look.CoralLip)).At(Anchor.Left).Size(28, 28).Untouchable();
        var start = inIsWarning ? Glyph + 4 : 0;
        var text = line.Inside().Text("Text", inText, StaffLook.TextSize, inIsWarning ? 700 : 600, inIsWarning ? Look.CoralLip : Look.InkSoft, TextAnchor.MiddleLeft).Fill(start, 0, 0, 0);
        line.Width(text.PreferredWidth + start + 2);
    }

    void Arrange()
    {
        arrangedFor = Rect.Width;
        // Pieces are placed from the edges of the final size.
        layout.UpdateLayout();
        Rect.Height = 2 * Inset + layout.LineCount * (WordElement.Height + LineGap) - LineGap;
        layout.UpdateLayout();
    }

    protected override void OnLateUpdate()
    {
        if (MathF.Abs(Rect.Width - arrangedFor) > 0.5f) Arrange();
    }
}
