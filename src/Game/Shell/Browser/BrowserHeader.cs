using Norvel.Pupil.Counters;
using Norvel.Ui;

namespace Norvel.Shell.Browser;

/// <summary>The top of many of the pupil's screens: the back button, the title and, in the chapter browser, what the pupil has earned.</summary>
sealed class BrowserHeader : Component
{
    const float Edge = 48, UsualCounters = 790;

    Box plate = null!;
    Image icon = null!;
    PupilCounters? counters;

    public Button Back { get; private set; } = null!;
    public Text Title { get; private set; } = null!;

    /// <param name="inHasCounters">Whether to show the pupil's counters. Some scenes show them in a <see cref="LobbyHUDPanel"/> instead.</param>
    public static BrowserHeader Build(Builder inInside, bool inHasCounters = true)
    {
        var header = inInside.Add<BrowserHeader>("Header").Edge(Anchor.Top, 176);
        var (inside, reading) = (header.Inside(), Reading.Program);
        header.Back = inside.Tool("Back", reading.Back).LeadsOut().At(reading, Anchor.UpperLeft, Edge, -40);
        header.plate = inside.Card("Plate", 28).Size(104, 104).At(reading, Anchor.UpperLeft, 161, -34).Untouchable().Hidden();
        header.icon = header.plate.Inside().Image("Icon").Size(76, 76).Untouchable();
        header.Title = inside.Text("Title", "", 60, 800, Look.Ink, reading.Start);
        header.Title.Overflow = TextOverflow.Shrink;
        if (inHasCounters) header.counters = PupilCounters.Build(inside, Edge, 48);
        return header;
    }

    /// <param name="inIcon">The picture before the title.</param>
    public void Show(string inTitle, Picture? inIcon = null)
    {
        Title.Value = inTitle;
        icon.Picture = inIcon;
        plate.Object.Active = inIcon != null;
        counters?.Refresh();
        Fit();
    }

    // The title gets the width that the counters leave.
    void Fit()
    {
        var start = plate.Object.Active ? 290 : 165;
        Title.Size(Rect.Width - start - Edge - 24 - (counters?.Get<RowGroup>()!.PreferredWidth ?? UsualCounters), 96).At(Reading.Program, Anchor.UpperLeft, start, -38);
    }

    protected override void OnEnabled()
    {
        Host.Display.OnResized += Fit;
        Fit();
    }

    protected override void OnDisabled() => Host.Display.OnResized -= Fit;
}
