/*
 * Builds the profile screen: a header, a card with the picture on the side where reading starts,
 * and the form on the other side. Build stores the controls in the panel's fields, so it has to
 * run before Initialize, which attaches their handlers. Positions that take the reading direction
 * are measured from the side it gives.
 */
using Norvel.Accounts.Children;
using Norvel.Shell.Browser;
using Norvel.Ui;

namespace Norvel.Accounts.Profile;

partial class PlayerProfilePanel
{
    /// <summary>The distance from the top of the screen to both cards, and their height.</summary>
    public const float Top = 184, Height = 852;
    /// <summary>
    /// FormWidth is derived from the width of the fields plus 44 on both sides, so the form grows
    /// with them.
    /// </summary>
    const float Edge = 48, CardWidth = 430, FormEdge = 44, FormWidth = ProfileFieldsManager.Width + 2 * FormEdge;

    /// <summary>
    /// Say passes each refusal to this note, and an empty string when there is none.
    /// </summary>
    RefusedNote note = null!;

    public static PlayerProfilePanel Build(Builder inScene)
    {
        var panel = inScene.Add<PlayerProfilePanel>("Profile").Fill();
        var reading = Reading.Program;
        var header = BrowserHeader.Build(panel.Inside(), inHasCounters: false);
        header.Show(UiTexts.Get("ProfileTitle"));
        panel.returnButton = header.Back;
        var page = panel.Inside().Group("Page").Size(1920, 1080).Inside();
        panel.cardManager = ProfileCardManager.Build(page, CardWidth, Height).At(reading, Anchor.UpperLeft, 172, -Top);
        panel.BuildFoot(panel.cardManager.Inside());
        var form = page.Card("Form", 48, inFloats: true).Size(FormWidth, Height).At(reading, Anchor.UpperRight, -Edge, -Top).Inside();
        panel.fieldsManager = ProfileFieldsManager.BuildOwn(form, "Fields").At(Anchor.Top, 0, -40);
        // The label starts empty because Say writes it each time the panel opens.
        panel.saveBtn = form.Push("Save", "", Look.Primary).Width(ProfileFieldsManager.Width).At(Anchor.Bottom, 0, 36);
        // The first 36 repeats the save button's distance from the bottom, so both have to change
        // together. The note ends up 168 above the edge.
        panel.note = RefusedNote.Build(form, (ProfileFieldsManager.Width - 32) / 2).At(reading, Anchor.LowerRight, -FormEdge, 36 + 112 + 20);
        return panel;
    }

    /// <summary>Builds the buttons for what only parents may decide.</summary>
    void BuildFoot(Builder inCard)
    {
        // The 48 for the lower corners matches the card's own value in ProfileCardManager.Build.
        var foot = inCard.Image("Foot").Edge(Anchor.Bottom, 232).Untouchable();
        foot.Ground = Look.Sand;
        foot.SetCorners(0, 0, 48, 48);
        var size = new ButtonSize(84, 28, 6, 32);
        // The width is 430 - 48 = 382, which leaves 24 free on both sides of the card.
        upgradeLevelBtn = inCard.Push("New school year", UiTexts.Get("ProfileNewYear"), Look.White, size, "graduation-cap").Width(CardWidth - Edge).At(Anchor.Bottom, 0, 122);
        var year = upgradeLevelBtn.Dress();
        year.Picture!.At(Reading.Program, Anchor.Left, 20);
        year.Label!.Wrap = false;
        // The text starts at 76 to leave room for the picture, which starts at 20.
        year.Label.Fill(Reading.Program, 76, 0, 16, 0);
        deleteAccountBtn = inCard.Push("Delete profile", UiTexts.Get("ProfileDelete"), Look.White with { Text = Look.CoralLip }, size).Width(CardWidth - Edge).At(Anchor.Bottom, 0, 24);
        deleteAccountBtn.Dress().ShowGlyph("trash", inSize: 36);
    }
}
