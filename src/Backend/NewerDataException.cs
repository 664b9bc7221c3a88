namespace Norvel.Backend;

/// <summary>A later version of the program has worked in this folder. This one leaves it alone.</summary>
public sealed class NewerDataException() : Exception("These data belong to a newer Lumora. Please start the newer one.");
