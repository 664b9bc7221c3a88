namespace Norvel.Server;

/// <summary>The back-end's response to a sign-in.</summary>
public sealed class LoginResult
{
    /// <summary>200 when the sign-in succeeded.</summary>
    public int status;
    public AccessToken? token;
    public UserModel? parent;
    public string accessCode = "";
    public int resendSmsCount;
    /// <summary>True when a code was sent to a parent whose phone number isn't confirmed yet. If the response leaves it out, true is assumed.</summary>
    public bool codeSent = true;
}
