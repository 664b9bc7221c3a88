using Norvel.Data;

namespace Norvel.Tests;

public class FamilyRecordsTests
{
    /// <summary>
    /// The keys change when an administrator replaces the back-end's data by a backup of another server, and may change back. An entry can
    /// be damaged without its key.
    /// </summary>
    [Fact]
    public void AnEntryStaysUntilItsKeyIsBackAndNeverPreventsASignIn()
    {
        using var app = new TestApp(static _ => { });
        var settings = app.Host.Settings;
        SignIn("first");
        settings.Set("pupils1", "2");
        settings.Set("score2", "earned");
        settings.SetSecret("unsentMessages1", "private");
        settings.LockFamily();
        Assert.False(settings.Has("score2") || settings.Has("unsentMessages1"));

        SignIn("other");
        Assert.False(settings.Has("score2"));
        settings.Set("pupils1", "2");
        settings.Set("score2", "later");
        settings.LockFamily();

        SignIn("first");
        Assert.Equal(("earned", "private", true), (settings.Get("score2"), settings.Get("unsentMessages1"), settings.IsSecret("unsentMessages1")));
        settings.LockFamily();
        foreach (var damage in (string[])["no base 64", "", "AAAA", Convert.ToBase64String(new byte[90])])
        {
            foreach (var entry in settings.KeysFrom("locked")) settings.Set(entry, damage);
            SignIn("first");
            Assert.False(settings.Has("score2"));
        }

        void SignIn(string inKey) => settings.UnlockFamily(new UserModel(1) { seal = new() { key = inKey } }, inIsNew: true);
    }
}
