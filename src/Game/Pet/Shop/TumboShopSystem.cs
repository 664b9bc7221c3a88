using Norvel.App;
using Norvel.Rewards;
using Norvel.Server;

namespace Norvel.Pet.Shop;

public enum PurchaseEnd
{
    Bought,
    /// <summary>The back-end was too busy, and the pupil has been told.</summary>
    Refused,
    /// <summary>There is no connection, or what must be known before a purchase didn't arrive. Nothing was paid.</summary>
    NotTried,
    /// <summary>It may have been paid for or not.</summary>
    Unknown
}

/// <summary>Pays for things.</summary>
public sealed class TumboShopSystem : AppSystem
{
    public struct AchievementItemRequestResult
    {
        public string message;
        public int status;
        public AchievementsModel? achievement;
        public TumboModel? tumbo;
    }

    public bool IsBuying { get; private set; }

    /// <summary>The back-end takes the price. It must know before what was earned and eaten, for its counts take the place of the device's.</summary>
    public void BuyItem(TumboItemModel inItem, Action<PurchaseEnd> inDone)
    {
        if (IsBuying || Application.GetPlayerModel() is not { currentStudent: { } pupil } models) return;
        IsBuying = true;
        this.LeaveTrace("buy tumbo item");
        void End(PurchaseEnd inEnd)
        {
            IsBuying = false;
            if (models.currentStudent?.id != pupil.id) return;
            UserAchievementsSystem.ShowCounts();
            inDone(inEnd);
        }
        var connection = Need<InternetCheckSystem>();
        var isDecided = false;
        void Decide(bool inIsKnown)
        {
            connection.OnChecked -= EndWhenLost;
            if (isDecided) return;
            isDecided = true;
            if (inIsKnown) Buy(models, pupil, inItem, End, inMayRepeat: true);
            else End(PurchaseEnd.NotTried);
        }
        // What was earned may wait for the connection. Bought later, it would come behind the back of a child who has gone on since.
        void EndWhenLost()
        {
            if (connection.Status != ConnectionStatus.Connected) Decide(false);
        }
        connection.OnChecked += EndWhenLost;
        Need<TumboManager>().UpdateTumboServerData(Decide);
        EndWhenLost();
    }

    void Buy(PlayerModels inModels, UserModel inPupil, TumboItemModel inItem, Action<PurchaseEnd> inEnd, bool inMayRepeat)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.BuyTumboItems(inPupil.id, inItem.id));
        request.isNowOrNever = true;
        DataBaseManager.SendRequest(request, reply =>
        {
            if (inModels.currentStudent?.id != inPupil.id) return;
            var result = Json.Read<AchievementItemRequestResult>(reply);
            inItem.isUnlocked = true;
            if (result.achievement != null) Need<UserProgressTracker>().Replace(inModels, result.achievement);
            if (result.tumbo != null) Need<TumboManager>().Adopt(inPupil.id, result.tumbo);
            // The back-end has put it on. The pupil may have left the shop meanwhile.
            if (inModels.tumbo is { } pet) pet.equippedItems = ItemsManager.With(inItem);
            Need<TumboManager>().Pet?.ItemsManager.Refresh();
            inEnd(PurchaseEnd.Bought);
        }, error =>
        {
            Host.Log.Error("fail to buy item : " + error);
            if (inModels.currentStudent?.id != inPupil.id) return;
            // No answer says nothing about the purchase. Asked again, the back-end takes no second price.
            var status = DataBaseManager.GetStatusCode(error);
            if (inMayRepeat && error == Web.NoConnection) inEnd(PurchaseEnd.NotTried);
            else if (inMayRepeat && status.Length == 0) Buy(inModels, inPupil, inItem, inEnd, inMayRepeat: false);
            else if (inMayRepeat && status == DataBaseManager.BusyStatus) inEnd(PurchaseEnd.Refused);
            else
            {
                Need<UserProgressTracker>().UpdateAchievements(_ => inEnd(PurchaseEnd.Unknown));
            }
        }, skipLock: true);
    }

    public override void ReleaseReferences() { }
}
