using System.Text.Json;

namespace Norvel.Backend.Accounts;

/// <summary>The phone and password of the first parent in a new database, for trying the program out.</summary>
public static class SampleFamily
{
    public static (string Phone, string Password) Read()
    {
        using var file = AccountsFile.OpenSample();
        var parent = (JsonSerializer.Deserialize(file, Json.Shared.AccountsFile) ?? new()).parents[0];
        return (parent.phone, parent.password);
    }
}
