namespace Norvel.Engine;

/// <summary>Thrown when there is no screen to show a window on. The message is written for the user who started the program.</summary>
public sealed class NoScreenException(string inMessage) : Exception(inMessage);
