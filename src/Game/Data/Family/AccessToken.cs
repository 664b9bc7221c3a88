namespace Norvel.Data;

public sealed class AccessToken
{
    public string type = "Bearer";
    public string token = "";
}

/// <summary>What a user signed in with, and the back-end's answer.</summary>
public struct LoginData
{
    public string username;
    public string password;
    public AccessToken? token;
    public UserModel? user;

    public readonly string ToJson() => Json.Write(this);
    public readonly Form ToDictionary() => new() { { "username", username }, { "password", password } };
}
