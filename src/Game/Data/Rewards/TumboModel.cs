using System.Text.Json.Serialization;

namespace Norvel.Data;

/// <summary>The state of the pupil's pet.</summary>
public sealed class TumboModel : AppModel
{
    const float SecondsPerLoss = 60;

    /// <summary>The kind of pet, 1 to 6; 0 when none was chosen.</summary>
    public int id;
    public int userId;
    public string description = "";
    public int level;
    /// <summary>0 to 100.</summary>
    public float happiness, energy;
    /// <summary>The pet is sad at this happiness and below.</summary>
    public int sadnessLevel;
    public int fatigueLevel;
    public int gainedHappiness, gainedEnergy;
    public List<TumboItemModel> equippedItems = [];
    /// <summary>Received but never used: the loss is <see cref="pointPerMinute"/>.</summary>
    public float pointsPerMinute;
    public float pointPerMinute;
    /// <summary>Copies of the pupil's counters.</summary>
    public int donuts, cakes, coins;
    /// <summary>The number and the totals of what the pet has eaten: see <see cref="Spending"/>.</summary>
    public string spending = "";
    public int spentDonuts, spentCakes;

    /// <summary>The mood that the back-end last sent. Happiness and energy may have changed since.</summary>
    public string toldMood = "";

    /// <summary>The worn item of each category, by <see cref="ItemCategory"/> number.</summary>
    [JsonIgnore] public Dictionary<int, TumboItemModel> TumboItemMap = [];

    float timeUntilNextDecrease = SecondsPerLoss;

    public bool IsHappy => happiness > sadnessLevel;
    /// <summary>The pet's kind, happiness and energy in one text, rounded as in uploads.</summary>
    public string Mood => $"{id} {(int)happiness} {(int)energy}";

    public void SetConsumables(AchievementsModel inAchievements, Spending inSpent)
    {
        cakes = inAchievements.cakes;
        coins = inAchievements.coins;
        donuts = inAchievements.donuts;
        (spending, spentDonuts, spentCakes) = (inSpent.number, inSpent.donuts, inSpent.cakes);
    }

    /// <summary>Lets this number of seconds pass. One call subtracts at most one loss, however many seconds it covers.</summary>
    public void DecreaseStatsByTime(float timerNonTreatedTime)
    {
        timeUntilNextDecrease -= timerNonTreatedTime;
        if (timeUntilNextDecrease > 0) return;

        timeUntilNextDecrease = SecondsPerLoss;
        var (oldHappiness, oldEnergy) = (happiness, energy);
        happiness = Math.Max(happiness - pointPerMinute, 0);
        energy = Math.Max(energy - pointPerMinute, 0);
        DataLog.Info(FormattableString.Invariant(
            $"<color=#59deba>Lost points: {timerNonTreatedTime} seconds * {pointPerMinute} points = {timerNonTreatedTime * pointPerMinute},  Happiness: {oldHappiness} => {happiness}, Energy: {oldEnergy} => {energy} </color>"));
    }

    /// <summary>
    /// Adds the changes that another device has made to the pet's mood: the difference between what this device sent and what the back-end returned.
    /// </summary>
    public void MergeChanges(TumboModel inSent, TumboModel inTold)
    {
        // If the pet was loaded again since the request was sent, this response is out of date.
        if (toldMood != inSent.toldMood) return;
        toldMood = inTold.Mood;
        happiness = Math.Clamp(happiness + inTold.happiness - (int)inSent.happiness, 0, 100);
        energy = Math.Clamp(energy + inTold.energy - (int)inSent.energy, 0, 100);
    }

    public override string ToJson() => Json.Write(this);
    public override Form ToForm() => new()
    {
        { "id", id }, { "userId", userId }, { "description", description }, { "level", level },
        { "happiness", (int)happiness }, { "energy", (int)energy }, { "equippedItems", Json.Write(equippedItems) },
    };

    /// <summary>Returns the values that are sent to save the pet.</summary>
    public Form ToUpdateForm() => new()
    {
        { "level", level }, { "happiness", (int)happiness }, { "energy", (int)energy },
        { "cakes", cakes }, { "coins", coins }, { "donuts", donuts },
        { "spending", spending }, { "spentDonuts", spentDonuts }, { "spentCakes", spentCakes },
    };
    public override int GetId() => id;
    public override string GetUri(bool includeBase) => ApiList.GetTumbo(userId, -1, -1, includeBase);
}
