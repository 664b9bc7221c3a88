using Norvel.App;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Pet;
using Norvel.Server;

namespace Norvel.Pet.Shop;

public enum PurchaseEnd
{
    Bought,
    /// <summary>The back-end was too busy, and the pupil already knows it.</summary>
    Refused,
    /// <summary>There was no connection, or data that the back-end needs before a purchase couldn't be sent. Nothing was paid.</summary>
    NotTried,
    /// <summary>It is unknown whether the item was paid for.</summary>
    Unknown
}

/// <summary>Buys items of the shop for the pupil.</summary>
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

    /// <summary>
    /// Buys an item, whose price the back-end subtracts. First sends what the pupil has earned and eaten, because the counts in the
    /// response replace those of this device.
    /// </summary>
    public void BuyItem(TumboItemModel inItem, Action<PurchaseEnd> inDone)
    {
        if (IsBuying || Application.GetPlayerModel() is not { currentStudent: { } pupil } models) return;
        IsBuying = true;
        this.LeaveTrace("buy tumbo item");
        void End(PurchaseEnd inEnd)
        {
            IsBuying = false;
            if (models.currentStudent?.id != pupil.id) return;
            IShowsCounts.Update();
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
        // Without a connection the purchase ends here. If it waited, it would be carried out after the pupil has gone on to something else.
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
            // The back-end has already put the item on the pet. That is repeated here, because the pupil may have left the shop meanwhile.
            if (inModels.tumbo is { } pet) pet.equippedItems = ItemsManager.With(inItem);
            Need<TumboManager>().Pet?.ItemsManager.Refresh();
            inEnd(PurchaseEnd.Bought);
        }, error =>
        {
            Host.Log.Error("fail to buy item : " + error);
            if (inModels.currentStudent?.id != inPupil.id) return;
            // Without a response, the item may have been bought or not. A second request does no harm: the back-end doesn't take the price twice.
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
