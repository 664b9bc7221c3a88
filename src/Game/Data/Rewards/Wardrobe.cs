namespace Norvel.Data;

/// <summary>What a pet can wear together. Game and back-end ask here.</summary>
static class Wardrobe
{
    /// <summary>The kind that replaces everything else.</summary>
    public const int Outfit = 2;

    public static bool AreInTheWay(int inKind, int inOther) => inKind == inOther || inKind == Outfit || inOther == Outfit;
}
