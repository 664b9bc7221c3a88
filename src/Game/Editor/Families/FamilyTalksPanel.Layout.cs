/*
 * Builds the dialog for the conversations with families and shows its present state. The list of
 * conversations is on the left; the area beside it is shared by the open conversation, the notice
 * about a deleted account and the cards for loading and sending. ShowState chooses between
 * conversation, notice and empty note from talks, open and isGone, while ShowTalker and
 * ShowMessages fill the conversation's head and its bubbles. The handlers set up here read open at
 * the moment of the click or key, so they act on the conversation that is open then.
 */
using Norvel.Editor.Situations;
using Norvel.Figure;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Families;

partial class FamilyTalksPanel
{
    const float Width = 1640, Height = 960, Top = 118, ListWidth = 530, BarRoom = 30, PaneStart = 625, HeadHeight = 88, AnswerHeight = 150, SendWidth = 174;

    RecyclingList list = null!;
    CanvasGroup pane = null!, note = null!;
    Text talker = null!, origin = null!, gone = null!;
    ScrollView messages = null!;
    InputDress answer = null!;
    Button sendButton = null!, settleButton = null!;
    Component sending = null!, loading = null!;

    public static FamilyTalksPanel Build(Builder inScene)
    {
        var panel = inScene.StaffDialog<FamilyTalksPanel>("Families", "Messages from families", Width, Height);
        panel.Explain("Questions wait at the top, the oldest first. Every colleague sees them and your answers.");
        panel.Cross(() => panel.ClosePanel());
        var inside = panel.Card.Inside();
        panel.list = inside.List("Conversations", 9).At(Anchor.UpperLeft, Edge, -Top).Size(ListWidth + BarRoom, Height - Top - Edge);
        panel.list.View.VerticalBar!.StaffBar(9);
        // The list reuses its entries, so each is bound by its place in talks and compared with
        // the open conversation again. ShowState sets the count to 0 while talks is null, so no
        // place is asked for then.
        panel.list.Setup(TalkEntry.Height, entry => TalkEntry.Build(entry, panel.Open), (entry, place) => entry.BindData(panel.talks![place], panel.talks[place].id == panel.open?.id));
        panel.pane = inside.Group("Conversation").Fill(PaneStart, Top, Edge, Edge);
        panel.BuildPane(panel.pane.Inside());
        panel.gone = inside.Text("Gone", "This account was deleted. Nobody would get your answer.", StaffLook.TextSize, 500, Look.InkSoft).Fill(PaneStart, Top, Edge, Edge);
        panel.note = inside.StaffNote(TumboState.Asleep, "No messages", "When a family writes to you in its chat, you can answer here.", "", "", StaffLook.Outline, null, 700).Scaled(1.25f).At(Anchor.Center, 0, -100);
        panel.loading = inside.Group("Loading").Fill(PaneStart, Top, Edge, Edge).Hidden();
        panel.loading.Inside().StaffBusyCard();
        panel.sending = inside.Group("Sending").Fill(PaneStart, Top, Edge, Edge).Hidden();
        panel.sending.Inside().StaffBusyCard("Sending");
        return panel;
    }

    void BuildPane(Builder inInside)
    {
        settleButton = inInside.StaffPush("Settle", "No answer needed", inGlyph: "check").At(Anchor.UpperRight, 0, -4);
        // The pane is only shown while a conversation is open, which is why open is taken as not
        // null here.
        settleButton.OnClick += () => FamilyTalksSystem.Settle(open!.id, seen);
        // Room for the button and a gap of 24. The name and the origin end before it and are cut
        // off with an ellipsis if they are longer.
        var end = settleButton.Rect.Width + 24;
        talker = inInside.Text("Talker", "", 30, 800, Look.Ink, TextAnchor.MiddleLeft).Edge(Anchor.Top, 46, 0, end);
        talker.Overflow = TextOverflow.Ellipsis;
        origin = inInside.Text("Origin", "", StaffLook.CaptionSize, 500, Look.InkSoft, TextAnchor.MiddleLeft).Edge(Anchor.Top, 32, 0, end, 42);
        origin.Overflow = TextOverflow.Ellipsis;
        // The messages fill what the head and the answer leave free: 88 from the top and 150 + 20
        // from the bottom.
        var ground = inInside.Box("Messages", StaffLook.Page, StaffLook.Corner).Fill(0, HeadHeight, 0, AnswerHeight + 20);
        messages = ground.Inside().StaffColumn("Messages", 32, 12).Fill(20, 0, 0, 0);
        messages.Content.Object.Get<ColumnGroup>()!.Padding = new(0, 16, 0, 16);
        // Leaves 174 + 20 = 194 on the right, where the "Send" button stands.
        answer = SituationView.Entry(inInside.StaffEntry("Answer", "Your answer. The whole family can read it."), true).Edge(Anchor.Bottom, AnswerHeight, 0, SendWidth + 20);
        answer.Field.Text.Size = answer.Field.Placeholder!.Size = StaffLook.TextSize;
        answer.Field.Limit = ChatLimits.MessageLength;
        answer.Field.OnChanged += text =>
        {
            // Each change hands over the unsent text under the id of its conversation. Without an
            // open conversation there is no id to file it under.
            if (open != null) FamilyTalksSystem.SetBegun(open.id, text);
        };
        // Submitting in the input field and pressing the button take the same path through Send.
        answer.Field.OnSubmitted += Send;
        sendButton = inInside.StaffPush("Send", "Send", StaffLook.Next, "send").Size(SendWidth, 72).At(Anchor.LowerRight);
        sendButton.OnClick += () => Send(answer.Field.Value);
    }

    /// <summary>
    /// Has to run after each change of talks, open or isGone, as nothing here watches them.
    /// </summary>
    void ShowState()
    {
        list.Count = talks?.Count ?? 0;
        // Only a list that exists and is empty brings up the note. While talks is null, nothing is
        // known yet and the note stays hidden. The notice about a deleted account gives way to the
        // note, so the two never overlap.
        note.Object.Active = talks is { Count: 0 } && open == null;
        pane.Object.Active = open != null;
        gone.Object.Active = open == null && isGone && !note.Object.Active;
    }

    void ShowTalker(Talk inTalk)
    {
        talker.Value = TalkEntry.NameOf(inTalk);
        // An empty phone marks a conversation that anybody can read, so a warning takes the place
        // of the origin. Otherwise the number is followed by "Parent", by "Child" if no parent's
        // name is known, or by "Child of" and the name.
        origin.Value = inTalk.phone.Length == 0 ? "Anybody can write and read there. Tell nothing about a family."
            // The number comes first, because a long name is cut off at its end.
            : $"{inTalk.phone}: {(!inTalk.isPupil ? "Parent" : inTalk.parentName.Length == 0 ? "Child" : $"Child of {Apart(inTalk.parentName)}")}";
    }

    /// <summary>Gives a name its own direction, so that the words around an Arabic one still read from left to right.</summary>
    static string Apart(string inName) => ArabicText.HasArabic(inName) ? $"{ArabicText.FromLeft}{ArabicText.ApartFromRight}{inName}{ArabicText.EndApart}" : inName;

    /// <summary>Shows the messages, of which the newest comes first in the list and last on the screen.</summary>
    void ShowMessages(List<MessagesModel> inMessages)
    {
        // All bubbles are built anew. The children are copied into an array first, because
        // destroying them while going through the live collection could disturb the loop.
        var column = messages.Content.Object;
        foreach (var old in column.Children.ToArray()) old.Destroy();
        foreach (var message in Enumerable.Reverse(inMessages)) TalkBubble.Build(column.Inside(), message);
        // Otherwise, the column would get its height only with the next frame.
        column.Get<ColumnGroup>()!.Layout();
        // Position 0 is the lower end, where the newest message stands. It is set after the
        // layout, when the column has its new height.
        messages.VerticalPosition = 0;
    }
}
