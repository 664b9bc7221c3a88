namespace Norvel.Backend;

/// <summary>Thrown when another version of the program has changed the data in this folder. This version leaves them unchanged.</summary>
public sealed class OtherDataException() : Exception("This data belongs to another version of Lumora, probably a newer one. Please start that one. Nothing was changed.");
