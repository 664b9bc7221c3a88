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
}

sealed class PetItemCategory
{
    public int id, categoryType;
    public string title = "";
    public int index, iconId;
    public List<PetItem> items = [];
}

sealed class PetItem
{
    public int id;
    public string name = "";
    public int index, categoryItem, iconId, price;
    public bool isUnlocked, isEquipped;
    public double tumboCharactersPositionY, tumboScale = 1;
    public string atlasReference = "";
    public List<Equipment> equipments = [];
}

sealed class Equipment
{
    public int id;
    /// <summary>The pet kind that this piece is cut for; 0 fits every pet.</summary>
    public int tumboId;
    public int iconId;
    public string name = "";
    public int section, orderLayer;
    public double axisX, axisY, scaleX = 1, scaleY = 1, rotation;
    public int iconIndex;
    public Icon icon = new();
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
