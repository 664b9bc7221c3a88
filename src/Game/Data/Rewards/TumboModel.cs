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
    /// <summary>Carried, read by nobody: the loss is <see cref="pointPerMinute"/>.</summary>
    public float pointsPerMinute;
    public float pointPerMinute;
    /// <summary>Copies of the pupil's counts.</summary>
    public int donuts, cakes, coins;
    /// <summary>What it has eaten: see <see cref="Spending"/>.</summary>
    public string spending = "";
    public int spentDonuts, spentCakes;

    /// <summary>The mood that all of this began with, as the back-end has told it.</summary>
    public string toldMood = "";

    /// <summary>The item worn in each category, by <see cref="ItemCategory"/> number.</summary>
    [JsonIgnore] public Dictionary<int, TumboItemModel> TumboItemMap = [];

    float timeUntilNextDecrease = SecondsPerLoss;

    public bool IsHappy => happiness > sadnessLevel;
    /// <summary>Which pet it is and how it feels, as far as uploads say it.</summary>
    public string Mood => $"{id} {(int)happiness} {(int)energy}";

    public void SetConsumables(AchievementsModel inAchievements, Spending inSpent)
    {
        cakes = inAchievements.cakes;
        coins = inAchievements.coins;
        donuts = inAchievements.donuts;
        (spending, spentDonuts, spentCakes) = (inSpent.number, inSpent.donuts, inSpent.cakes);
    }

    /// <summary>Lets the given seconds pass. One call takes at most one loss, however long it covers.</summary>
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

    /// <summary>Where another device has played with the pet, too, the back-end tells another mood than it was sent.</summary>
    public void Follow(TumboModel inSent, TumboModel inTold)
    {
        // One that came from the back-end since knows better.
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

    /// <summary>What saves the pet.</summary>
    public Form ToUpdateForm() => new()
    {
        { "level", level }, { "happiness", (int)happiness }, { "energy", (int)energy },
        { "cakes", cakes }, { "coins", coins }, { "donuts", donuts },
        { "spending", spending }, { "spentDonuts", spentDonuts }, { "spentCakes", spentCakes },
    };
    public override int GetId() => id;
    public override string GetUri(bool includeBase) => ApiList.GetTumbo(userId, -1, -1, includeBase);
}
