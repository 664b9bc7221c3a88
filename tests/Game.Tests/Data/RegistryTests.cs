using Norvel.App;
using Norvel.App.Loading;
using Norvel.Data;
using Norvel.Engine;

namespace Norvel.Tests;

public sealed class RegistryTests : IDisposable
{
    readonly GameHost host = new();
    readonly List<string> released = [];
    readonly IconModelHolder icons;
    readonly AudioModelHolder clips;

    public RegistryTests() => (icons, clips) = (new IconModelHolder(released.Add), new AudioModelHolder(released.Add));

    public void Dispose() => host.Dispose();

    IReadOnlyList<Picture> Sheet(params string[] inNames) => [.. inNames.Select(name => host.Pictures.Get(name))];

    static IconModel Icon(int inId, int inIndex, string inAtlas) => new(inIndex, "", inAtlas, 0) { id = inId };

    /// <summary>An icon's index is its position in the sorted sheet. The numbers in the names only determine the order.</summary>
    [Fact]
    public void IconsGetThePictureAtTheirPlace()
    {
        icons.atlasReferences = ["a", "", "gone", "a"];
        icons.Icons = [Icon(1, 0, "a"), Icon(2, 1, "a"), Icon(3, 3, "a"), Icon(4, 4, "a"), Icon(5, 0, "gone"), Icon(1, 2, "a")];
        Assert.Equal(3, icons.GetAtlasCommands(AddressableScenesList.MainApp).Count);
        Assert.Equal(2, icons.GetAtlasCommands2(["a", "b"], AddressableScenesList.MainApp).Count);
        Assert.Single(icons.GetAtlasCommands3(["a"], AddressableScenesList.MainApp));

        icons.RegisterAtlas(Sheet("x_10", "x_2", "plain", "x_1"), "a");
        icons.AddToFailedReferences("gone");
        icons.LinkIcons("test");
        icons.UpdateIconMap();

        Assert.Equal(["plain", "x_1", "x_10"], Enumerable.Range(1, 3).Select(id => icons.GetIcon(id)!.Name));
        Assert.Single(icons.GetAtlasCommands(AddressableScenesList.MainApp));

        // An index outside the sheet, a sheet that failed to load and an unknown icon all lead to the picture for missing icons.
        var missing = host.Service<AppParameters>().player.notFoundIcon = host.Pictures.Get("missing");
        foreach (var id in new[] { 4, 5, 99 })
        {
            Assert.False(icons.HasIcon(id));
            Assert.Same(missing, icons.GetIcon(id));
        }
    }

    [Fact]
    public void ASheetThatArrivesAgainReplacesItsPictures()
    {
        icons.Icons = [Icon(1, 0, "a")];
        icons.RegisterAtlas(Sheet("old_0"), "a");
        icons.LinkIcons("test");
        icons.RegisterAtlas(Sheet("new_0"), "a");
        icons.LinkIcons("test");
        Assert.Equal("new_0", icons.GetIcon(1)!.Name);
        Assert.Equal(["a"], released);
    }

    [Fact]
    public void ClearingReleasesAllButWhatIsKept()
    {
        foreach (var sheet in new[] { "a", "b", "c" }) icons.RegisterAtlas(Sheet(sheet), sheet);
        icons.ClearAll(["b"]);
        Assert.Equal(["a", "c"], released);
        Assert.False(icons.IsLoadedAtlas("b"));
        icons.ClearAll();
        Assert.Equal(["a", "c"], released);
    }

    [Fact]
    public void ClipsAreFoundByTheirReference()
    {
        clips.audioClipReferences = ["clip_1", "", "clip_2", "clip_1"];
        clips.AudioClips = [new(201) { reference = "clip_1" }, new(202) { reference = "clip_2" }, new(203) { reference = "other" }];
        clips.RegisterAudioClips([Clip("clip_1"), Clip("misnamed")], ["clip_1", "clip_2"]);
        clips.LinkClips();
        Assert.Equal("clip_1", clips.GetAudioClip(201)!.Name);
        Assert.Null(clips.GetAudioClip(202));
        Assert.False(clips.HasAudioClip(203));
        Assert.Single(clips.GetVocalCommand(AddressableScenesList.InGame));

        clips.ClearAll();
        Assert.Equal(["clip_1", "clip_2"], released);
        Assert.Null(clips.GetAudioClip(201));
    }

    /// <summary>Creates a sound of two silent samples.</summary>
    static SoundClip Clip(string inName) => SoundClip.Read(inName,
    [
        .. "RIFF"u8, 40, 0, 0, 0, .. "WAVEfmt "u8, 16, 0, 0, 0, 1, 0, 1, 0, 0x40, 0x1F, 0, 0, 0x80, 0x3E, 0, 0, 2, 0, 16, 0, .. "data"u8, 4, 0, 0, 0, 0, 0, 0, 0,
    ]);

    [Fact]
    public void PupilsDontShareTheirKeys()
    {
        var keys = new PlayerPrefKeys();
        Assert.Equal("", keys.scoreKey);
        keys.SetKeys(7);
        Assert.Equal(("score7", "tutorialSkip7", "templateTutorialSkip7"), (keys.scoreKey, keys.tutorialSkipKey, keys.templateTutorialKey));
        var fields = typeof(PlayerPrefKeys).GetFields();
        Assert.Equal(fields.Length, fields.Select(field => (string)field.GetValue(keys)!).Distinct().Count());
        keys.SetKeys(8);
        Assert.Equal("tumbo8", keys.tumboKey);
        keys.ClearKeys();
        Assert.Equal(("", "accessToken"), (keys.tumboKey, keys.accessToken));
    }

    [Fact]
    public void SigningOutRemovesTheParentAndTheChildren()
    {
        var models = new PlayerModels { parentUser = new(1), parentChildren = [new(2), new(3), new(4)] };
        models.UpdateUser(new UserModel(3) { fullName = "New" });
        models.UpdateUser(new UserModel(9));
        Assert.Equal(["", "New", ""], models.parentChildren!.Select(pupil => pupil.fullName));
        models.ClearUsers();
        Assert.Null(models.parentChildren);
        Assert.Null(models.parentUser);
    }
}
