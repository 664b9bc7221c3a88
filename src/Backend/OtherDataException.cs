namespace Norvel.Backend;

/// <summary>Another version of the program has worked in this folder. This one leaves it alone.</summary>
public sealed class OtherDataException() : Exception("These data belong to another Lumora, probably a newer one. Please start that one. Nothing was changed.");
