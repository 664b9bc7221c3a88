/*
 * Shows the contests in three tabs, each with its own section, and puts one shared note in place
 * of a section that has no records. A press on a tab goes through OpenSelectedSection, which
 * stores the choice in CurrentSection, marks the tab and lets UpdateSection draw it. The current
 * contest is drawn twice: from the records at hand, and again when CompetitionsSystem calls back.
 * Opening starts that system's counter and hides the hub, and closing undoes both.
 */
using System.Globalization;
using Norvel.App;
using Norvel.Figure;
using Norvel.Shell.Browser;
using Norvel.Shell.Hub;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Rewards.Contests;

/// <summary>The contests between pupils: the past ones, the current one and the next.</summary>
public sealed class EventsPanel : AppPanel
{
    /// <summary>
    /// Build fills this and the dictionary below with the same three keys. UpdateSection looks its
    /// section up without a check, so a new tab needs an entry in both.
    /// </summary>
    readonly Dictionary<CompetitionSectionType, Button> sectionButtons = [];
    readonly Dictionary<CompetitionSectionType, CompetitionSectionBase> sections = [];
    EmptyNote note = null!;
    /// <summary>
    /// What the note's button does at present. Say replaces it with each new text, while the button
    /// keeps the one handler that Build gave it.
    /// </summary>
    Action? leadOn;
    /// <summary>
    /// Only the first opening chooses a tab. Later ones keep the tab that was open last.
    /// </summary>
    bool isFirstOpen = true;

    public CompetitionSectionType CurrentSection { get; private set; }

    public static EventsPanel Build(Builder inScene)
    {
        var (panel, reading) = (inScene.Add<EventsPanel>("Contests").Fill(), Reading.Program);
        // Above all panels of the hub.
        panel.Canvas.Order = 10;
        var inside = panel.Inside();
        inside.Scenery(SceneryKind.Play, Look.Subject(10), reading.FromRight);
        inside.Button("Ground").Fill();
        var header = BrowserHeader.Build(inside, inHasCounters: false);
        header.Show(UiTexts.Get("ContestTitle"), inScene.Host.Pictures.Get("sports-medal"));
        header.Back.OnClick += () => panel.ClosePanel();
        panel.Add(CompetitionSectionType.CompetitionHistory, PreviousCompetitionSection.Build(inside));
        panel.Add(CompetitionSectionType.CurrentCompetition, CurrentCompetitionSection.Build(inside));
        panel.Add(CompetitionSectionType.NextCompetition, NextCompetitionSection.Build(inside));
        // The tabs go from the upper right corner inwards, so the first in the list is the
        // outermost. After a tab 200 wide, the place moves from -48 to -268.
        var place = -48f;
        foreach (var (section, text) in ((CompetitionSectionType, string)[])
            [(CompetitionSectionType.NextCompetition, "ContestSoon"), (CompetitionSectionType.CurrentCompetition, "ContestNow"), (CompetitionSectionType.CompetitionHistory, "ContestBefore")])
        {
            var tab = inside.ViewTab(text, UiTexts.Get(text)).At(reading, Anchor.UpperRight, place, -44);
            tab.OnClick += () => panel.OpenSelectedSection(section);
            place -= tab.Rect.Width + 20;
            panel.sectionButtons[section] = tab;
        }
        panel.note = EmptyNote.Build(inside, "Note", Figure.TumboState.Asleep, "").At(Anchor.Center, 0, -90);
        // Reads leadOn at the moment of the press, so it follows whatever the note says by then.
        panel.note.Button.OnClick += () => panel.leadOn?.Invoke();
        return panel;
    }

    void Add(CompetitionSectionType inType, CompetitionSectionBase inSection) => sections[inType] = inSection;

    public override void OpenPanel(Action? callback = null)
    {
        // Comes before the base class opens the panel, so that a tab is already filled when it
        // appears.
        if (isFirstOpen) OpenSelectedSection(CompetitionSectionType.CurrentCompetition);
        isFirstOpen = false;
        Need<CompetitionsSystem>().StartCounter();
        // The hub is hidden only in the callback, so it stays drawn until the base class reports
        // back.
        base.OpenPanel(() =>
        {
            // The contests cover the hub, so it needn't be drawn.
            ShowHub(false);
            callback?.Invoke();
        });
        CanvasGroup.LetPressSoon();
    }

    public override void ClosePanel(Action? callback = null)
    {
        // Presses are shut off first, so that no tab or button reacts while the panel closes.
        CanvasGroup.LetPress(false);
        Need<CompetitionsSystem>().StopCounter();
        // Must come before the base class closes the panel, because the hub is what lies behind
        // it.
        ShowHub(true);
        base.ClosePanel(callback);
    }

    static void ShowHub(bool inIsSeen)
    {
        // Without a home panel there is nothing to show or hide.
        if (GetPanel<HomePanel>() is { } hub) hub.Canvas.Enabled = inIsSeen;
    }

    public void OpenSelectedSection(CompetitionSectionType inSection)
    {
        // Must be set before UpdateSection, which takes the tab to draw from here.
        CurrentSection = inSection;
        foreach (var (section, tab) in sectionButtons) tab.ShowOpen(section == inSection);
        UpdateSection();
        // The callback draws whichever tab is open when it comes. A pupil who has moved on to
        // another tab meanwhile is not taken back.
        if (inSection == CompetitionSectionType.CurrentCompetition) Need<CompetitionsSystem>().GetUpdatedCompetition(UpdateSection);
    }

    /// <summary>Updates the open tab to the current records.</summary>
    public void UpdateSection()
    {
        var open = sections[CurrentSection];
        // At most one section is active. For an empty tab none is, and the note has the space to
        // itself.
        foreach (var section in sections.Values) section.Object.Active = section == open && !open.IsEmpty;
        note.Object.Active = open.IsEmpty;
        // Sections are updated only when they have records. NextCompetitionSection relies on this,
        // as it reads its contest without a null check.
        if (open.IsEmpty) ShowNote();
        else open.UpdateSection();
    }

    /// <summary>Fills the note of an empty tab. Its button leads to the current contest, or from that contest's own tab to the next contest.</summary>
    void ShowNote()
    {
        note.Tumbo.LookLikePet();
        // The contest is null when the hub's data couldn't be loaded. The hub opens all the same.
        if (Models.currentCompetition == null)
        {
            Say(UiTexts.Get("SomethingWrongTitle"), UiTexts.Get("SomethingWrongText"), UiTexts.Get("ButtonTryAgain"), static () => Application.LoadPlayerScene(PlayerSceneName.MainLoading));
            return;
        }
        // A contest exists only with an id above zero. An id of 0 stands for none, unlike null,
        // which was handled above.
        var hasCurrent = Models.currentCompetition.id > 0;
        var next = Models.nextCompetition is { id: > 0 } announced ? announced : null;
        // On the tab of the current contest the button leads to the next one, if there is one. The
        // other two tabs lead back to the current contest: with an id of 7 there, the empty tab of
        // past contests says that one is on and offers to show it.
        if (CurrentSection == CompetitionSectionType.CurrentCompetition)
            Say(UiTexts.Get("ContestNoneNow"),
                next == null ? UiTexts.Get("ContestNoneSoon") : string.Format(CultureInfo.InvariantCulture, UiTexts.Get("ContestNextStarts"), UiTexts.Day(next.startDate, inWithYear: true)),
                next == null ? "" : UiTexts.Get("ContestSeeGifts"), () => OpenSelectedSection(CompetitionSectionType.NextCompetition));
        else
            Say(UiTexts.Get(CurrentSection == CompetitionSectionType.NextCompetition ? "ContestNoneSoon" : "ContestNoneBefore"), hasCurrent ? UiTexts.Get("ContestOneIsOn") : "",
                hasCurrent ? UiTexts.Get("TrophiesShow") : "", () => OpenSelectedSection(CompetitionSectionType.CurrentCompetition));
    }

    void Say(string inTitle, string inText, string inButton, Action inLeadOn)
    {
        (note.Title.Value, note.Message.Value, note.Button.Dress().Label!.Value) = (inTitle, inText, inButton);
        // An empty button text means that there is nowhere to lead to, so the button disappears.
        // The action is stored all the same, but can't be reached.
        note.Button.Object.Active = inButton.Length > 0;
        leadOn = inLeadOn;
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        leadOn = null;
    }
}
