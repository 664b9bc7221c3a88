using Norvel.App;
using Norvel.App.Tools;
using Norvel.Data;
using Norvel.Server;

namespace Norvel.Pet.Shop;

/// <summary>Pays for things and tells the back-end what is worn.</summary>
public sealed class TumboShopSystem : AppSystem
{
    const string NotEnoughStatus = "409";

    public struct AchievementItemRequestResult
    {
        public string message;
        public int status;
        public AchievementsModel? achievement;
        public TumboModel? tumbo;
    }

    List<int>? wanted;
    bool isSending;

    public bool IsBuying { get; private set; }

    /// <summary>The back-end takes the price. It must know before what was earned and eaten, for its counts take the place of the device's.</summary>
    /// <param name="inDone">Whether the thing is the pupil's.</param>
    public void BuyItem(TumboItemModel inItem, Action<bool> inDone)
    {
        if (IsBuying || Application.GetPlayerModel() is not { currentStudent: { } pupil } models) return;
        IsBuying = true;
        this.LeaveTrace("buy tumbo item");
        void End(bool inIsBought)
        {
            IsBuying = false;
            inDone(inIsBought);
        }
        Need<TumboManager>().UpdateTumboServerData(isKnown =>
        {
            if (isKnown) Buy(models, pupil, inItem, End, inMayRepeat: true);
            else End(false);
        });
    }

    void Buy(PlayerModels inModels, UserModel inPupil, TumboItemModel inItem, Action<bool> inEnd, bool inMayRepeat)
    {
        DataBaseManager.SendRequest(DataBaseManager.CreatePostRequest(ApiList.BuyTumboItems(inPupil.id, inItem.id)), reply =>
        {
            if (inModels.currentStudent?.id != inPupil.id) return;
            var result = Json.Read<AchievementItemRequestResult>(reply);
            inItem.isUnlocked = true;
            if (result.achievement != null) Need<UserProgressTracker>().Replace(inModels, result.achievement);
            if (result.tumbo != null) Need<TumboManager>().Adopt(inPupil.id, result.tumbo);
            inEnd(true);
        }, error =>
        {
            Host.Log.Error("fail to buy item : " + error);
            if (inModels.currentStudent?.id != inPupil.id) return;
            // No answer says nothing about the purchase. Asked again, the back-end takes no second price.
            if (inMayRepeat && DataBaseManager.GetStatusCode(error).Length == 0) Buy(inModels, inPupil, inItem, inEnd, inMayRepeat: false);
            else AskForCounts(inModels, inPupil, () => inEnd(false));
        });
    }

    /// <summary>Another device may have spent the coins, or an answer was lost: what the back-end says holds.</summary>
    void AskForCounts(PlayerModels inModels, UserModel inPupil, Action inThen)
    {
        var request = DataBaseManager.CreateGetRequest(ApiList.GetAchievements(inPupil.id));
        request.isSilent = true;
        DataBaseManager.SendRequestGeneric<AchievementsModel>(request, reply =>
        {
            if (inModels.currentStudent?.id != inPupil.id) return;
            if (reply.data != null) Need<UserProgressTracker>().Replace(inModels, reply.data);
            inThen();
        }, (_, _) => inThen());
    }

    /// <summary>One after the other, so that the last word is the latest.</summary>
    public void UpdateDataBase(List<int> inItems)
    {
        wanted = inItems;
        if (!isSending) SendWorn(Application.GetPlayerModel()!.currentStudent!.id);
    }

    void SendWorn(int inPupil, bool inMayRepeat = true)
    {
        if (wanted == null) return;
        var sent = wanted;
        isSending = true;
        var request = DataBaseManager.CreatePostRequest(ApiList.EquipItems(inPupil));
        for (var i = 0; i < sent.Count; i++) request.form.Add($"selectedItems[{i}]", sent[i]);
        request.isSilent = true;
        void End(bool inIsKnown)
        {
            isSending = false;
            if (inIsKnown && wanted == sent) wanted = null;
            else if (wanted != sent || inMayRepeat) SendWorn(inPupil, wanted != sent);
        }
        DataBaseManager.SendRequest(request, _ => End(true), error =>
        {
            Log("Fail to Equip item " + error);
            End(false);
        }, skipLock: true);
    }

    public override void ReleaseReferences() { }
}
