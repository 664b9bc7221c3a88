namespace Norvel.Data;

/// <summary>A competition between pupils; id 0 stands for none.</summary>
public sealed class CompetitionModel : AppModel
{
    public int id;
    public string startDate = "";
    public string endDate = "";
    public string displayedTitle = "";
    public string description = "";
    /// <summary>Sorted by rank.</summary>
    public List<StudentCompetitionData> winners = [];
    public List<CompetitionReward> gifts = [];
    public string eventDuration = "";
    public bool isOngoing;
    public string url = "";

    public override string ToJson() => Json.Write(this);
    public override Form ToForm() => throw new NotSupportedException("Competitions are only read");
    public override int GetId() => id;
    public override string GetUri(bool includeBase) => throw new NotSupportedException("Competitions are addressed by their pupil");
}

/// <summary>A pupil's result in a competition.</summary>
public sealed class StudentCompetitionData
{
    public int id;
    public int studentId;
    public string displayedTitle = "";
    public string level = "";
    public int score;
    public CompetitionReward gift = new();
    public string endDate = "";
    public int studentRank;
    public string studentName = "";
    public int avatarId;
    public int avatarAtlasRef;
    public string certificateUrl = "";
    /// <summary>The day on which places and prizes will be known; "" once they are.</summary>
    public string decidedOn = "";
}

/// <summary>A prize; index 0 stands for none.</summary>
public struct CompetitionReward
{
    public int giftIconId;
    public string giftAtlasRef = "";
    public string giftName = "";
    /// <summary>The rank that the prize is for, in words: "1st place".</summary>
    public string giftOrder = "";
    public int index;

    public CompetitionReward() { }
}
