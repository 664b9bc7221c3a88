namespace Norvel.Data;

/// <summary>Limits of the support chat that the game and the back-end must agree on.</summary>
static class ChatLimits
{
    /// <summary>Characters of one message. The game accepts no more, and the back-end refuses longer messages.</summary>
    public const int MessageLength = 2000;
}
