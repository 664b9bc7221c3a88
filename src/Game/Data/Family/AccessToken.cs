namespace Norvel.Data;

public sealed class AccessToken
{
    public string type = "Bearer";
    public string token = "";
}

/// <summary>The username and password of a sign-in, with the token and the user from the back-end's response.</summary>
public struct LoginData
{
    public string username;
    public string password;
    public AccessToken? token;
    public UserModel? user;

    public readonly string ToJson() => Json.Write(this);
    public readonly Form ToDictionary() => new() { { "username", username }, { "password", password } };
}
