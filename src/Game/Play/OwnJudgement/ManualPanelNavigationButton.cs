using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Play.OwnJudgement;

/// <summary>A tab that opens one of the pages. It shows a tick once the pupil has finished the page.</summary>
public sealed class ManualPanelNavigationButton : Component
{
    static readonly ButtonLook
        selected = new(Look.Ink, SKColors.Transparent, Look.Paper),
        unselected = new(Look.Sand, SKColors.Transparent, Look.InkSoft),
        next = new(Look.Sun, SKColors.Transparent, Look.Ink);

    Button button = null!;
    string textId = "";

    public event Action<ManualPanelNavigationButton>? OnSelectManualPanel;

    public ManualView TargetPanel { get; private set; }

    public static ManualPanelNavigationButton Build(Builder inInside, ManualView inView, string inTextId)
    {
        var button = inInside.Push("Tab" + inView, "", unselected, new ButtonSize(104, 28, 0, 40));
        var tab = button.Object.Add(new ManualPanelNavigationButton { button = button, TargetPanel = inView, textId = inTextId });
        button.OnClick += tab.SelectManualView;
        return tab;
    }

    public void SelectManualView() => OnSelectManualPanel?.Invoke(this);

    /// <param name="inIsNext">Whether this is the only page that the pupil must still visit before going on.</param>
    public void Show(bool inIsSelected, bool inIsDone, bool inIsNext)
    {
        var dress = button.Dress();
        dress.Label!.Value = PlayLanguage.Text(textId);
        dress.Colours = inIsSelected ? selected : inIsNext ? next : unselected;
        if (!inIsDone)
        {
            dress.HideGlyph();
            return;
        }
        dress.ShowGlyph("check", inSize: 40, inReading: Reading.Chapter);
        if (!inIsSelected) dress.Picture!.Picture = Host.Pictures.Glyph("check", Look.Leaf);
    }

    public HandPosition TutorialPosition => new(ManualAnswerPanel.LowerEdge(this), SelectManualView);
}
