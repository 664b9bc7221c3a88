using Norvel.App;
using Norvel.Ui;

namespace Norvel.Accounts;

/// <summary>A check box with the sentence that the user agrees to. The sentence may end with a link to more information.</summary>
public sealed class AgreeBox : SceneBehaviour
{
    const float Side = 72, Gap = 24;

    Text words = null!, linked = null!;
    Button sentence = null!;

    public event Action? OnChanged;

    public Button box = null!, link = null!;

    public bool IsAgreed { get; private set; }

    public static AgreeBox Build(Builder inInside, string inName, float inWidth)
    {
        var agree = inInside.Add<AgreeBox>(inName).Size(inWidth, Side + 6);
        var (inside, reading) = (agree.Inside(), Reading.Program);
        agree.box = inside.Tool("Box", "check", inSide: Side).Framed().At(reading, Anchor.Left);
        agree.sentence = inside.Button("Sentence", SkiaSharp.SKColors.Transparent);
        // Box and sentence do the same, so only the box takes the keyboard focus.
        agree.sentence.TakesFocus = false;
        agree.words = agree.sentence.Inside().Text("Words", "", 32, 600, Look.Ink, reading.Start).Fill();
        agree.words.Overflow = TextOverflow.Shrink;
        agree.link = inside.Link("More");
        agree.linked = agree.link.Dress().Label!;
        agree.linked.Anchor = reading.Start;
        agree.box.OnToggle += agree.Toggle;
        agree.sentence.OnToggle += agree.Toggle;
        agree.Show();
        return agree;
    }

    /// <param name="inLink">The text of the link at the end of the sentence; empty when there is none.</param>
    public void SetText(string inWords, string inLink = "")
    {
        var reading = Reading.Program;
        (words.Value, linked.Value) = (inWords, inLink);
        link.Object.Active = inLink.Length > 0;
        var start = Side + Gap;
        var width = inLink.Length > 0 ? words.PreferredWidth + 10 : Rect.Width - start;
        sentence.Size(width, Side).At(reading, Anchor.Left, start);
        link.Size(Rect.Width - start - width, Side).At(reading, Anchor.Left, start + width);
    }

    public void Toggle() => Set(!IsAgreed);

    public void Set(bool inIsAgreed)
    {
        if (IsAgreed == inIsAgreed) return;
        IsAgreed = inIsAgreed;
        Show();
        OnChanged?.Invoke();
    }

    void Show()
    {
        var dress = box.Dress();
        dress.Colours = IsAgreed ? Look.Right : Look.White;
        dress.Picture!.Object.Active = IsAgreed;
        box.Framed(!IsAgreed);
    }

    public override void ReleaseReferences() => OnChanged = null;
}
