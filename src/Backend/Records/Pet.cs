using System.Text.Json.Serialization;

namespace Norvel.Backend.Records;

sealed class Pet
{
    public int id, userId;
    public int level = 1;
    public string description = "";
    public double happiness = 80, energy = 80;
    public int sadnessLevel = 30, gainedHappiness = 10, gainedEnergy = 10;
    public double pointPerMinute = 1;
    public int fatigueLevel, pointsPerMinute;
    public List<PetItem> equippedItems = [];
    public int cakes, coins, donuts;

    /// <summary>The pet and its mood as one text. Devices send the last one that they received, so that changes by other devices are noticed.</summary>
    [JsonIgnore] public string Mood => FormattableString.Invariant($"{id} {(int)happiness} {(int)energy}");
}

sealed class PetChoice
{
    public string message = "";
    public Pet? tumbo;
}

sealed class Purchase
{
    public string message = "";
    public int status = 200;
    public Achievements? achievement;
    public Pet? tumbo;
}
