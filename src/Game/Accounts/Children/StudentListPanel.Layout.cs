/*
 * Builds the row of children, the invitation and the message about a failed load, and fits the row
 * to the number of children. Build creates them hidden or without final widths; FixDisplay later
 * picks what is shown and ends with Arrange. Arrange takes the widths from a table, sets them on
 * the add button and the cards, and only then sizes the row and has it laid out.
 */
using System.Numerics;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Accounts.Children;

partial class StudentListPanel
{
    /// <summary>The distance from the edge of the screen to title and cards.</summary>
    public const float Edge = 120;
    /// <summary>
    /// Room and an Edge on both sides make 1920. The first three entries of widths fill Room
    /// exactly, for example 398 + 2 * (609 + 32) = 1680 for two children, so a change of Gap, Edge
    /// or Room needs new widths.
    /// </summary>
    const float Room = 1680, Gap = 32, Around = 48, BarRoom = 30, Round = 132;
    /// <summary>
    /// The widths of the button for another child and of each card: for one, two, three, and four or more children. From four on, the row scrolls.
    /// </summary>
    static readonly (float add, float card)[] widths = [(398, 1250), (398, 609), (396, 396), (184, 398)];

    EmptyNote failedNote = null!;
    Box invitation = null!, invitePlate = null!, addGround = null!;
    /// <summary>
    /// Built by FixDisplay when the invitation is first shown, and then kept.
    /// </summary>
    MeetingPlace? waiting;
    Text addLabel = null!;
    Button inviteButton = null!;

    public static StudentListPanel Build(Builder inScene)
    {
        var panel = inScene.Add<StudentListPanel>("Children").Fill();
        var place = panel.Inside().Group("Place").Edge(Anchor.Center, 1080).Inside();
        // The row is higher than a card by Around above and below, and by BarRoom for the bar. It
        // starts Around above 368, the top of the invitation.
        panel.studentsScrollRect = place.ScrollAcross("Row").Edge(Anchor.Top, StudentAccountCard.Height + 2 * Around + BarRoom, inDistance: 368 - Around);
        panel.studentsScrollRect.HorizontalBar!.Edge(Anchor.Bottom, 14, Edge, Edge);
        var reading = Reading.Program;
        var row = panel.studentsScrollRect.Content.Object.Add<CustomGridLayout>();
        // A short row starts on the side where reading begins.
        row.Rect.AnchorMin = new Vector2(reading.FromRight ? 1 : 0, 0);
        // The pivot lies on the same side, so the row grows away from where reading begins when
        // Arrange widens it.
        row.Rect.AnchorMax = row.Rect.Pivot = new Vector2(reading.FromRight ? 1 : 0, 1);
        row.layout = reading.Layout;
        row.alignment = Alignment.MiddleLeft;
        row.padding = new Vector2(Edge, 0);
        row.spacing = new Vector2(Gap, 0);
        panel.studentsHolder = row;
        panel.BuildAddButton(row.Inside());
        panel.BuildInvitation(place);
        panel.failedNote = EmptyNote.Build(place, "Failed", Figure.TumboState.WrongAnswer, UiTexts.Get("ParentHomeFailed"), "", UiTexts.Get("ButtonTryAgain"));
        panel.failedNote.At(Anchor.Bottom, 0, -60).Scaled(0.85f).Hidden();
        panel.failedNote.Button.Dress().Colours = Look.Adult;
        return panel;
    }

    /// <summary>Builds the button for another child: an empty frame with a plus sign, which can be pressed anywhere.</summary>
    void BuildAddButton(Builder inRow)
    {
        // Arrange replaces this width. The fill is transparent here and in the button's look,
        // which leaves only the dashed frame to see.
        addGround = inRow.Box("Add a child", SKColors.Transparent, 48).Size(398, StudentAccountCard.Height);
        addGround.Border = 5;
        addGround.BorderColor = new SKColor(0xFFD8CBAF);
        addGround.Dash = 16;
        addNewStudentBtn = addGround.Object.Add<Button>();
        var dress = LookVerbs.Dress(addNewStudentBtn, new ButtonLook(SKColors.Transparent, SKColors.Transparent, Look.Ink), 0);
        // A corner of half the size turns the box into a circle.
        var round = dress.Content.Inside().Box("Round", Look.Paper, Round / 2).Size(Round, Round).At(Anchor.Center, 0, 40).Untouchable();
        round.Lip = 8;
        round.LipColor = Look.PaperLip;
        round.Inside().Image("Plus", Host.Pictures.Glyph("plus", Look.Lagoon)).Size(68, 68).At(Anchor.Center, 0, 4).Untouchable();
        addLabel = dress.Content.Inside().Text("Label", "", 38, 800, Look.Ink).Edge(Anchor.Center, 60, 12, 12, -74);
        addLabel.Overflow = TextOverflow.Shrink;
    }

    void BuildInvitation(Builder inPlace)
    {
        var reading = Reading.Program;
        invitation = inPlace.Card("Invitation", 48, inFloats: true).Size(Room, StudentAccountCard.Height).At(reading, Anchor.UpperLeft, Edge, -368).Hidden();
        var inside = invitation.Inside();
        invitePlate = inside.Box("Plate", Look.LagoonPale, 34).Size(1078, StudentAccountCard.Height - 32).At(reading, Anchor.UpperLeft, 16, -16).Untouchable();
        // Cuts the scene that FixDisplay builds inside to the plate, so its corner must be the
        // same as the plate's.
        invitePlate.Object.Add<ClipArea>().Corner = 34;
        var title = inside.Text("Title", UiTexts.Get("ParentHomeFriend"), 52, 800, Look.Ink, reading.Of(TextAnchor.LowerLeft));
        title.Size(496, 150).At(reading, Anchor.UpperRight, -48, -70);
        var text = inside.Text("Text", UiTexts.Get("ParentHomeFriendText"), 32, 500, Look.InkSoft, reading.Of(TextAnchor.UpperLeft));
        text.Size(496, 100).At(reading, Anchor.UpperRight, -48, -236);
        title.Overflow = text.Overflow = TextOverflow.Shrink;
        text.PreferLines();
        inviteButton = inside.Push("Add the first child", UiTexts.Get("ParentHomeAddChild"), Look.Adult).Width(496).At(reading, Anchor.LowerRight, -48, 46);
        inviteButton.Dress().ShowGlyph("plus");
    }

    /// <summary>Arranges the row for the number of children.</summary>
    void Arrange()
    {
        // Without cards the index below would be -1. FixDisplay hides the row in that case.
        if (GeneratedCards.Count == 0) return;
        // Four or more children share the last entry: for six, Min(6, 4) - 1 = 3 gives 184 and
        // 398.
        var (add, card) = widths[Math.Min(GeneratedCards.Count, widths.Length) - 1];
        addGround.Rect.Width = add;
        // Only the 184 of the last entry is below 300, too narrow for the long text at full size.
        addLabel.Value = UiTexts.Get(add < 300 ? "ParentHomeAddShort" : "ParentHomeAddChild");
        addLabel.Size = add < 300 ? 32 : 38;
        foreach (var child in GeneratedCards)
        {
            child.Rect.Width = card;
            child.Arrange();
        }
        // One Gap per card is enough, since the add button is one more item in the row. Three
        // children give 396 + 3 * 428 + 240 = 1920; four give 184 + 4 * 430 + 240 = 2144, so the
        // row scrolls.
        studentsHolder.Rect.Width = add + (card + Gap) * GeneratedCards.Count + 2 * Edge;
        studentsHolder.UpdateLayout();
    }
}
