/*
 * Checks that SettingsStore keeps its values through restarts, interrupted writes, damaged or busy
 * files and a lost key. A restart is played by calling Open again on the same folder, after a
 * Flush has brought the changes to the disk. The tests then alter settings.json, settings.json.new
 * or settings.key by hand, as a crash or another program would, and look at what the next store
 * reads, writes and logs.
 */
using Norvel.Engine;

namespace Norvel.Tests.Storage;

public sealed class SettingsStoreTests : IDisposable
{
    readonly TestFolder folder = new();
    readonly MainThread main = new();

    public void Dispose() => folder.Dispose();

    [Fact]
    public void SettingsSurviveARestartAndOnlyTheOwnerCanReadThem()
    {
        var store = Open();
        store.Set("language", "العربية");
        // Half of an emoji is not valid Unicode text. Its value is not compared, but it must not
        // stop the other settings from being saved and read.
        store.Set("cut emoji", "\ud83d");
        store.Set("gone", "x");
        store.SetSecret("token", "bearer-4711");
        store.Delete("gone");
        store.Flush();

        store = Open();
        Assert.Equal("العربية", store.Get("language"));
        Assert.Equal("bearer-4711", store.Get("token"));
        Assert.False(store.Has("gone"));
        Assert.Equal("none", store.Get("gone", "none"));
        Assert.Empty(main.Lines);
        // The secret must not stand in the file as plain text, although Get returns it like any
        // other value.
        Assert.DoesNotContain("4711", File.ReadAllText(folder["settings.json"]));
        if (OperatingSystem.IsWindows()) return;
        // Covers all files that the store has left in the folder, the key included.
        foreach (var file in Directory.GetFiles(folder.Path))
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(file));
    }

    [Fact]
    public void AProcessKilledWhileWritingLosesOnlyThatWrite()
    {
        var store = Open();
        store.Set("coins", "12");
        store.Flush();
        // A write that was cut off leaves broken JSON under the temporary name. It must neither be
        // taken for the newest settings nor stand in the way of the next write.
        File.WriteAllText(folder["settings.json.new"], """{"coins":"1""");

        store = Open();
        Assert.Equal("12", store.Get("coins"));
        store.Set("coins", "13");
        store.Flush();
        Assert.Equal("13", Open().Get("coins"));
    }

    /// <summary>A power cut undoes the renaming of the last seconds: the newest settings are complete, but have their temporary name.</summary>
    [Theory]
    [InlineData("12", 0, "15")]
    [InlineData(null, 0, "15")]
    // A user has put a newer file in its place.
    [InlineData("12", -60, "12")]
    public void APowerCutAfterWritingLosesNothing(string? inOld, int inSecondsLater, string inCoins)
    {
        var store = Open();
        store.SetSecret("token", "t");
        store.Set("coins", "15");
        store.Flush();
        File.Move(folder["settings.json"], folder["settings.json.new"]);
        if (inOld != null) File.WriteAllText(folder["settings.json"], $$"""{"coins":"{{inOld}}"}""");
        // The time of the file decides. With 0 the temporary file is the newer one and its 15
        // counts. With -60 it is a minute older than settings.json, so the 12 counts.
        File.SetLastWriteTimeUtc(folder["settings.json.new"], DateTime.UtcNow.AddSeconds(inSecondsLater));

        // A second start of the program only reads: the first one may be writing this file.
        Assert.Equal(inCoins, Open().Get("coins"));
        Assert.True(File.Exists(folder["settings.json.new"]));

        // Unlike the store above, this one also writes. That keeps the recovered coins, adds the
        // stars and removes the temporary file.
        store = Open();
        store.Set("stars", "3");
        store.Flush();
        Assert.Equal((inCoins, "3"), (Open().Get("coins"), Open().Get("stars")));
        Assert.False(File.Exists(folder["settings.json.new"]));
        Assert.Empty(main.Lines);
    }

    [Fact]
    public void SettingsThatAreWrittenTogetherAreStoredTogether()
    {
        var store = Open();
        Assert.True(store.WriteAtomically(() =>
        {
            store.Set("stars", "3");
            // Waits long enough for a writer that ignores the lock to create the file.
            Assert.False(SpinWait.SpinUntil(() => File.Exists(folder["settings.json"]), 50));
            // A Flush inside the block must not lead to a deadlock. No Flush follows the block, so
            // both values have to be on the disk when WriteAtomically returns.
            store.Flush();
            store.Set("cakes", "3");
        }));
        Assert.Equal(("3", "3"), (Open().Get("stars"), Open().Get("cakes")));

        // A folder has the name of the file to be written, so nothing can be saved until it is deleted.
        Directory.CreateDirectory(folder["settings.json.new"]);
        store.Set("cakes", "4");
        Assert.False(store.Flush());
        Directory.Delete(folder["settings.json.new"]);
        // The failed attempt has not dropped the change: the same value is written now without
        // being set again.
        Assert.True(store.Flush());
        Assert.Equal("4", Open().Get("cakes"));
    }

    /// <summary>
    /// An empty file, JSON that breaks off, an array in place of an object, and a secret without
    /// content.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("""{"coins":"12","na""")]
    [InlineData("""["coins"]""")]
    [InlineData("""{"token":{"secret":null}}""")]
    public void AnUnreadableFileIsKeptAside(string inContent)
    {
        File.WriteAllText(folder["settings.json"], inContent);
        var store = Open();
        store.Set("coins", "1");
        store.Flush();

        var aside = Assert.Single(Directory.GetFiles(folder.Path, "*unreadable*"));
        Assert.Equal(inContent, File.ReadAllText(aside));
        // The only message has to give the path of the file that was put aside, so that a user can
        // find it.
        Assert.Contains(aside, Assert.Single(main.Lines));
        Assert.Equal("1", Open().Get("coins"));
    }

    /// <summary>Another program, such as a virus scanner, has one of the files open at the start.</summary>
    [Theory]
    [InlineData("settings.json")]
    [InlineData("settings.key")]
    public void ABusyFileStaysForTheNextStart(string inFile)
    {
        var store = Open();
        store.Set("coins", "12");
        store.SetSecret("token", "t");
        store.Flush();
        using (new FileStream(folder[inFile], FileMode.Open, FileAccess.Read, FileShare.None))
        {
            store = Open();
            // Holds for the busy key as well: if one of the two files cannot be read, the coins
            // are missing too.
            Assert.False(store.Has("coins"));
        }
        store.Set("coins", "1");
        // The file is free again, yet this store must not write: it never read the old settings
        // and would replace them with its single value.
        Assert.False(store.Flush());

        store = Open();
        Assert.Equal(("12", "t"), (store.Get("coins"), store.Get("token")));
        Assert.Empty(Directory.GetFiles(folder.Path, "*unreadable*"));
    }

    /// <summary>Another user of the computer has replaced one of the files with a link to a device that never ends.</summary>
    [Theory]
    [InlineData("settings.json")]
    [InlineData("settings.key")]
    public void ADeviceInPlaceOfAFileIsReplaced(string inFile)
    {
        if (OperatingSystem.IsWindows()) return;
        var store = Open();
        store.SetSecret("token", "t");
        store.Flush();
        File.Delete(folder[inFile]);
        // Reading this device to its end would never finish. The store has to start all the same
        // and put a real file in place of the link.
        File.CreateSymbolicLink(folder[inFile], "/dev/zero");

        store = Open();
        store.SetSecret("token", "new");
        Assert.True(store.Flush());
        Assert.Equal("new", Open().Get("token"));
    }

    [Fact]
    public void WithoutTheKeyOnlyTheSecretsAreLost()
    {
        var store = Open();
        store.Set("coins", "12");
        store.SetSecret("token", "t");
        store.Flush();
        File.Delete(folder["settings.key"]);

        store = Open();
        Assert.Equal("12", store.Get("coins"));
        Assert.False(store.Has("token"));
        // One message that names the lost setting. The plain values do not depend on the key.
        Assert.Contains("token", Assert.Single(main.Lines));
        // A new secret can be stored at once and is readable after the next start, so a usable key
        // exists again.
        store.SetSecret("token", "new");
        store.Flush();
        Assert.Equal("new", Open().Get("token"));
    }

    /// <summary>
    /// All stores of a test share one folder and one log, so main.Lines holds the messages of each
    /// of them.
    /// </summary>
    SettingsStore Open() => new(folder.Path, main.Log);
}
