using Norvel.App.Loading;

namespace Norvel.Tools.Workbench;

/// <summary>Distinguishes responses of the newer endpoints from those of the older ones, and logs an example of each.</summary>
public sealed class DatabaseManagerTest : Component
{
    const int Start = 2, Length = 7;

    public OldFormatData oldData = new();
    public NewFormatData<OldFormatData> newData = new();
    public string testString = "";

    public void TestConversion()
    {
        var beginning = testString.Length < Start + Length ? "" : testString.Substring(Start, Length);
        Host.Log.Info("testString.Substring(2, 7) " + beginning);
        Host.Log.Info(beginning == "message" ? Json.Read<NewFormatData<OldFormatData>>(testString).message : Json.Read<OldFormatData>(testString).name);
    }

    public void ExportOldJson() => Host.Log.Info(Json.Write(oldData));
    public void ExportNewJson() => Host.Log.Info(Json.Write(newData));
}
