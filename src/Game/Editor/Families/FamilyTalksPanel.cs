using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Families;

/// <summary>The dialog in which teachers read the questions of families and answer them.</summary>
public sealed partial class FamilyTalksPanel : StaffDialog
{
    /// <summary>Seconds that a response may take before the teacher sees that it is awaited.</summary>
    const float Patience = 0.3f;

    List<Talk>? talks;
    Talk? open;
    /// <summary>The newest message that the teacher sees; 0 until the messages are loaded. An answer settles only questions up to this one.</summary>
    int seen;
    int shownMessages;
    /// <summary>
    /// Whether the open conversation has just been deleted. No other one opens by itself then: the teacher may still be typing, and the next family
    /// would get the rest of the sentence.
    /// </summary>
    bool isGone;
    float waited;

    static FamilyTalksSystem Desk => Need<FamilyTalksSystem>();

    public void OpenDialog()
    {
        // The list that is known may be a minute old, and the newest question opens by itself. So the panel waits for the next list.
        (talks, open, isGone) = (null, null, false);
        OpenPanel();
        ShowState();
        Desk.Load();
    }

    internal void Show(List<Talk> inTalks)
    {
        talks = inTalks;
        if (IsOpen) Refresh();
    }

    void Refresh()
    {
        if (open == null)
        {
            if (!isGone && talks is [var first, ..]) Open(first);
        }
        // A conversation that isn't in the list was deleted, or others have displaced it.
        else if (talks!.Find(talk => talk.id == open.id) is not { } now) Read();
        else
        {
            open = now;
            if (now.lastMessage != seen) Read();
        }
        ShowState();
    }

    void Open(Talk inTalk)
    {
        (open, isGone, seen, shownMessages, waited) = (inTalk, false, 0, 0, 0);
        answer.Field.Value = FamilyTalksSystem.Begun(inTalk.id);
        ShowMessages([]);
        ShowTalker(inTalk);
        ShowState();
        answer.Field.Focus();
        Read();
    }

    void Read()
    {
        var talk = open!;
        Desk.Read(talk.id, conversation =>
        {
            if (open?.id != talk.id) return;
            // The list was loaded before these messages, so they contain the newest one that it names.
            seen = talk.lastMessage;
            var total = conversation.pagination?.total ?? 0;
            if (total != shownMessages) ShowMessages(conversation.messages);
            shownMessages = total;
        }, () => Leave(talk.id));
    }

    /// <summary>Closes a conversation whose child or parent was deleted.</summary>
    internal void Leave(int inTalk)
    {
        FamilyTalksSystem.SetBegun(inTalk, "");
        if (open?.id != inTalk) return;
        (open, isGone) = (null, true);
        ShowState();
    }

    void Send(string inText)
    {
        if (open != null && seen > 0 && !string.IsNullOrWhiteSpace(inText) && !FamilyTalksSystem.IsSending(open.id)) FamilyTalksSystem.Answer(open.id, inText, seen);
        else answer.Field.TakeKeyboardBack();
    }

    /// <summary>Called when an answer has arrived. Shows what is still to be sent in this conversation.</summary>
    internal void EndSending(int inTalk)
    {
        if (open?.id != inTalk) return;
        answer.Field.Value = FamilyTalksSystem.Begun(inTalk);
        pane.LetPress(true);
        answer.Field.TakeKeyboardBack();
    }

    protected override void OnUpdate()
    {
        if (!IsOpen) return;
        var isSending = open != null && FamilyTalksSystem.IsSending(open.id);
        var isLoading = !isSending && (open == null ? talks == null : seen == 0);
        waited = isSending || isLoading ? waited + Host.Clock.UnscaledDelta : 0;
        (sending.Object.Active, loading.Object.Active) = (isSending && waited > Patience, isLoading && waited > Patience);
        if (pane.BlocksPointer == isSending) pane.LetPress(!isSending);
        sendButton.Interactable = seen > 0 && !string.IsNullOrWhiteSpace(answer.Field.Value);
        settleButton.Interactable = seen > 0 && open is { isWaiting: true };
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        (talks, open) = (null, null);
    }
}
