namespace Norvel.Engine;

/// <summary>There is nowhere to show a window. The message is one sentence for the person who started the program.</summary>
public sealed class NoScreenException(string inMessage) : Exception(inMessage);
