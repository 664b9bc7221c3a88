namespace Norvel.Server;

/// <summary>What the back-end answers to a sign-in.</summary>
public sealed class LoginResult
{
    /// <summary>200 when it succeeded.</summary>
    public int status;
    public AccessToken? token;
    public UserModel? parent;
    public string accessCode = "";
    public int resendSmsCount;
    /// <summary>A parent whose phone isn't confirmed has a code for that. It may not be said.</summary>
    public bool codeSent = true;
}
