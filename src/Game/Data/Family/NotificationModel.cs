namespace Norvel.Data;

/// <summary>What the button of an in-app notification does. The actions of push messages have other numbers.</summary>
public enum NotificationAction
{
    None = 0,
    /// <summary>Opens the pupil's or parent's scene whose number is in <see cref="NotificationModel.redirectTo"/>.</summary>
    Navigation = 1,
    /// <summary>Opens the address in <see cref="NotificationModel.redirectTo"/>.</summary>
    Extern = 2,
    CollectReward = 4,
}

public sealed class NotificationModel : AppModel
{
    public int id;
    public string title = "";
    public string body = "";
    public int action;
    public int actionParam;
    public string actionLabel = "";
    /// <summary>The notification slides in by itself.</summary>
    public bool isAuto;
    public bool isSeen;
    public string redirectTo = "";
    public RewardTypes type;
    public int amount;

    public NotificationAction ActionType { get => (NotificationAction)action; set => action = (int)value; }

    public int GetActionParam() => actionParam;

    public override string ToJson() => Json.Write(this);
    public override Form ToForm() => new()
    {
        { "title", title }, { "description", body }, { "actionParam", actionParam }, { "actionLabel", actionLabel },
        { "isAuto", isAuto }, { "isSeen", isSeen }, { "redirectTo", redirectTo }, { "type", type.ToString() }, { "amount", amount },
    };
    public override int GetId() => 0;
    public override string GetUri(bool includeBase) => ApiList.Notifications(0, includeBase);
}
