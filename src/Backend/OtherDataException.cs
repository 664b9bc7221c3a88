namespace Norvel.Backend;

/// <summary>Another version of the program has worked in this folder. This one leaves it alone.</summary>
public sealed class OtherDataException() : Exception("This data belongs to another version of Lumora, probably a newer one. Please start that one. Nothing was changed.");
