using System.Globalization;
using Norvel.App;
using Norvel.Editor.Tree;
using Norvel.Server;

namespace Norvel.Editor.Families;

/// <summary>
/// Loads what families have asked in the support chat, and sends the answers of teachers. The program's own back-end gets no such requests, because no
/// other computer reaches it.
/// </summary>
public sealed class FamilyTalksSystem : AppSystem, IAssignable
{
    /// <summary>Seconds between two requests for the list, while the conversations are closed and while they are open.</summary>
    const float Pause = 60, ShortPause = 5;

    int loads;

    static FamilyTalksPanel Panel => Need<FamilyTalksPanel>();

    public void Assign()
    {
        if (Host.Service<ProgramSettings>().HasCommonServer) Load();
    }

    /// <summary>Loads the list now, and again after each pause.</summary>
    internal void Load()
    {
        var mine = ++loads;
        Get<List<Talk>>(ApiList.Conversations(), talks =>
        {
            // A response that was overtaken by a newer request may not know the last answer yet.
            if (mine != loads) return;
            Need<MainEditorPanel>().ShowWaiting(talks.Count(static talk => talk.isWaiting));
            Panel.Show(talks);
            LoadLater();
        }, _ =>
        {
            if (mine == loads) LoadLater();
        });
    }

    void LoadLater()
    {
        CancelCall(nameof(Load));
        CallLater(nameof(Load), Load, Panel.IsOpen ? ShortPause : Pause);
    }

    internal void Read(int inTalk, Action<ConversationModel> inDone, Action inGone) => Get(ApiList.Conversation(inTalk), inDone, error =>
    {
        if (DataBaseManager.IsGone(error)) inGone();
    });

    void Get<T>(string inAddress, Action<T> inDone, Action<string> inFailed) where T : new()
    {
        var request = DataBaseManager.CreateGetRequest(inAddress);
        (request.sort, request.isNowOrNever, request.isWanted) = (RequestSort.Silent, true, this.IsAlive);
        DataBaseManager.SendRequestGeneric<T>(request, reply => inDone(reply.data ?? new()), (error, _) => inFailed(error));
    }

    /// <summary>Sends an answer. Until the response arrives, this device keeps the text as the begun answer of the conversation.</summary>
    /// <param name="inLast">The newest message that the teacher has seen: later ones go on waiting for an answer.</param>
    internal static void Answer(int inTalk, string inText, int inLast) =>
        Send(inTalk, ApiList.Conversation(inTalk), new() { { "message", inText } }, inLast, () => SetBegun(inTalk, ""));

    /// <summary>Marks the family's messages as settled, without an answer.</summary>
    internal static void Settle(int inTalk, int inLast) => Send(inTalk, ApiList.SettleConversation(inTalk), [], inLast, static () => { });

    static void Send(int inTalk, string inAddress, Form inForm, int inLast, Action inDone)
    {
        inForm.Add("lastMessage", inLast.ToString(CultureInfo.InvariantCulture));
        var request = Records.Once(DataBaseManager.CreatePostRequest(inAddress), inForm);
        (request.comesAgain, request.seesTo) = (true, DataBaseManager.IsGone);
        // Without a connection, the response may arrive when the teacher has opened a chapter and come back.
        DataBaseManager.SendRequest(request, _ =>
        {
            inDone();
            GetPanel<FamilyTalksPanel>()?.EndSending(inTalk);
            GetSystem<FamilyTalksSystem>()?.Load();
        }, error =>
        {
            if (DataBaseManager.IsGone(error)) GetPanel<FamilyTalksPanel>()?.Leave(inTalk);
        }, skipLock: true);
    }

    internal static bool IsSending(int inTalk) =>
        DataBaseManager.Changes.Any(change => change.Request.uri == ApiList.Conversation(inTalk) || change.Request.uri == ApiList.SettleConversation(inTalk));

    /// <summary>Returns the answer that the teacher has begun to write in this conversation.</summary>
    internal static string Begun(int inTalk) => GameHost.Current.Settings.Get(KeyOf(inTalk));

    internal static void SetBegun(int inTalk, string inText)
    {
        var settings = GameHost.Current.Settings;
        if (inText.Length == 0) settings.Delete(KeyOf(inTalk));
        else settings.SetSecret(KeyOf(inTalk), inText);
    }

    static string KeyOf(int inTalk) => string.Create(CultureInfo.InvariantCulture, $"{PlayerPrefKeys.BegunAnswer}{Application.GetEditorModel()?.editorUserModel?.id}-{inTalk}");

    public override void ReleaseReferences() { }
}
