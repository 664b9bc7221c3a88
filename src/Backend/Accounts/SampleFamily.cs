using System.Text.Json;

namespace Norvel.Backend.Accounts;

/// <summary>The first parent of a fresh database, for whoever tries the program out.</summary>
public static class SampleFamily
{
    public static (string Phone, string Password) Read()
    {
        using var file = AccountsFile.OpenSample();
        var parent = (JsonSerializer.Deserialize(file, Json.Shared.AccountsFile) ?? new()).parents[0];
        return (parent.phone, parent.password);
    }
}
