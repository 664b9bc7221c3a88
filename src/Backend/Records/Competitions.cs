namespace Norvel.Backend.Records;

sealed class Competition
{
    public int id;
    public string startDate = "", endDate = "", displayedTitle = "", description = "";
    public List<Result> winners = [];
    public List<Gift> gifts = [];
    public bool isOngoing;
    public string eventDuration = "";
    public string url = "";
}

sealed class Result
{
    public int id, studentId;
    public string displayedTitle = "", level = "";
    public int score;
    public Gift gift = new();
    public string endDate = "";
    public int studentRank;
    public string studentName = "";
    public int avatarId;
    public int avatarAtlasRef;
    public string certificateUrl = "";
}

sealed class Gift
{
    public int giftIconId;
    public string giftAtlasRef = "", giftName = "", giftOrder = "";
    public int index;
}

sealed class Competitions
{
    public List<Result> previousCompetitions = [];
    public Competition currentCompetition = new(), nextCompetition = new();
    public Result currentCompetitionData = new();
}

sealed class CompetitionUpdate
{
    public Competition currentCompetition = new();
    public Result currentCompetitionData = new();
}
