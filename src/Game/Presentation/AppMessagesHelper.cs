namespace Norvel.Presentation;

public static class AppMessagesHelper
{
    /// <summary>Always in Arabic: it is shown when no text table could be fetched.</summary>
    public static string GetServerUnavailableMessage() =>
        "هناك ارتفاع كبير في عدد المستخدمين أدّى إلى بطء في أداء التّطبيقة .نرجو منك المحاولة لاحقا .شكرا على تفهّمكم .";
}
