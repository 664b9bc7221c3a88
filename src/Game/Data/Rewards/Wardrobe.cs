namespace Norvel.Data;

/// <summary>Decides what a pet can wear together. Used by the game and the back-end.</summary>
static class Wardrobe
{
    /// <summary>The category that replaces everything else that the pet wears.</summary>
    public const int Outfit = 2;

    public static bool AreInTheWay(int inKind, int inOther) => inKind == inOther || inKind == Outfit || inOther == Outfit;
}
