/*
 * Checks the path of remote assets from a catalogue file through download and disk cache to
 * pictures. The constructor writes a catalogue into a temporary folder and starts a local server
 * that answers with a small two-coloured sheet. Start then loads that catalogue, and the tests
 * download before they load sprites. xUnit creates a new instance for each test, so folder, server
 * and cache are not shared between tests. Within one test, a second Start finds the files that the
 * first one stored.
 */
using System.Security.Cryptography;
using Norvel.Engine;
using Norvel.Tests.Web;
using SkiaSharp;

namespace Norvel.Tests.Remote;

public sealed class RemoteCatalogueTests : IDisposable
{
    readonly TestFolder folder = new();
    readonly MainThread main = new();
    readonly Engine.Web web;
    readonly byte[] sheet = Sheet(SKColors.Red, SKColors.Blue);
    readonly TestServer server;
    /// <summary>
    /// The server reads this field at each request, so a test can change the answer while the
    /// server runs. The catalogue keeps the size and hash of the sheet from the constructor.
    /// </summary>
    byte[] served;

    public RemoteCatalogueTests()
    {
        web = new Engine.Web(main.Queue, main.Log);
        served = sheet;
        server = new TestServer(_ => Answer.Of(served));
        // All three assets use the same file, which is 16 pixels wide. The sprite of "beyond"
        // would end at 12 + 8 = 20, outside the sheet.
        File.WriteAllText(folder["catalogue.json"], $$"""
            {"format":1,"root":"files/",
            "files":[{"name":"icons 1.png","size":{{sheet.Length}},"sha256":"{{Convert.ToHexStringLower(SHA256.HashData(sheet))}}"}],
            "assets":[
            {"key":"avatars","kind":"sprites","file":"icons 1.png","sprites":[{"name":"avatar_0","x":0,"y":0,"w":8,"h":8},{"name":"avatar_1","x":8,"y":0,"w":8,"h":8}]},
            {"key":"prizes","kind":"sprites","file":"icons 1.png","sprites":[{"name":"prize_0","x":8,"y":0,"w":8,"h":8}]},
            {"key":"beyond","kind":"sprites","file":"icons 1.png","sprites":[{"name":"beyond_0","x":12,"y":0,"w":8,"h":8}]}]}
            """);
    }

    public void Dispose()
    {
        web.Dispose();
        server.Dispose();
        // The folder goes last, because some systems refuse to delete a file that is still open.
        folder.Dispose();
    }

    [Fact]
    public async Task ASheetIsFetchedOnceAndCutIntoItsPictures()
    {
        var catalogue = Start();
        var progress = new List<float>();
        // Both keys need the same file, so its size counts once.
        Assert.Equal(sheet.Length, catalogue.MissingBytes("avatars", "prizes"));
        // The downloads overlap on purpose: the second must join the first or find its result, as
        // the server may see one request only.
        await Task.WhenAll(catalogue.DownloadAsync(["avatars", "prizes"], progress.Add), catalogue.DownloadAsync(["prizes"]));
        Assert.Equal(1, progress[^1]);
        Assert.Equal(0, catalogue.MissingBytes("avatars", "prizes"));
        Assert.StartsWith("GET /V13/files/icons%201.png ", Assert.Single(server.Requests));

        var avatars = await catalogue.LoadSpritesAsync("avatars");
        Assert.Equal(["avatar_0", "avatar_1"], avatars.Select(inPicture => inPicture.Name));
        Assert.Equal([SKColors.Red, SKColors.Blue], avatars.Select(ColourOf));
        await Assert.ThrowsAsync<KeyNotFoundException>(() => catalogue.LoadSpritesAsync("unknown"));
        await Assert.ThrowsAsync<InvalidDataException>(() => catalogue.LoadSpritesAsync("beyond"));
    }

    [Fact]
    public async Task PicturesLiveAsLongAsOneHolderHasThem()
    {
        var catalogue = Start();
        await catalogue.DownloadAsync(["avatars"]);
        var avatar = (await catalogue.LoadSpritesAsync("avatars"))[0];
        // Each load counts as one holder, even though both return the same pictures. Two calls of
        // Release are therefore needed below.
        Assert.Same(avatar, (await catalogue.LoadSpritesAsync("avatars"))[0]);
        // Clearing "prizes" would remove the file that "avatars" also uses. While those pictures
        // are held, the file has to stay.
        catalogue.Clear("prizes");
        Assert.Equal(0, catalogue.MissingBytes("avatars"));

        catalogue.Release("avatars");
        Assert.True(avatar.IsAlive());
        catalogue.Release("avatars");
        Assert.False(avatar.IsAlive());
        catalogue.Clear("prizes");
        Assert.Equal(sheet.Length, catalogue.MissingBytes("avatars"));
    }

    [Fact]
    public async Task ADamagedCopyFailsUntilItIsClearedAndFetchedAgain()
    {
        await Start().DownloadAsync(["avatars"]);
        var copy = Assert.Single(Directory.GetFiles(folder["asset_cache"]));
        var bytes = File.ReadAllBytes(copy);
        // One changed bit leaves the length as it was. MissingBytes therefore still reports 0, and
        // the damage shows only when the sprites are loaded.
        bytes[^1] ^= 1;
        File.WriteAllBytes(copy, bytes);

        var catalogue = Start();
        Assert.Equal(0, catalogue.MissingBytes("avatars"));
        var error = await Assert.ThrowsAsync<InvalidDataException>(() => catalogue.LoadSpritesAsync("avatars"));
        Assert.Equal("Unable to load dependent bundle from location icons 1.png", error.Message);
        // Without this, the download would have nothing to do, because the damaged copy counts as
        // present.
        catalogue.Clear("avatars");
        await catalogue.DownloadAsync(["avatars"]);
        Assert.Equal(2, (await catalogue.LoadSpritesAsync("avatars")).Count);
    }

    /// <summary>Only the bytes that clips don't have in common are downloaded. A server may ignore the range, and a proxy may respond with an error or with wrong bytes.</summary>
    [Theory]
    [InlineData("206 Partial Content", true)]
    [InlineData("206 Partial Content", false)]
    [InlineData("200 OK", false)]
    [InlineData("416 Range Not Satisfiable", false)]
    [InlineData("403 Forbidden", false)]
    public async Task ACommonBeginningOfClipsIsNotDownloadedAgain(string inStatus, bool inIsRight)
    {
        byte[] head = [1, 2, 3], clip = [1, 2, 3, 4, 5];
        // Only a request for the bytes from the fourth on gets the status under test, with either
        // the right rest, 4 and 5, or the whole clip. A request without that range gets a normal
        // answer, so a second attempt can succeed.
        using var clips = new TestServer(inRequest => inRequest.Contains("Range: bytes=3-\r\n", StringComparison.Ordinal)
            ? Answer.Of(inIsRight ? clip[3..] : clip, inStatus) : Answer.Of(inRequest.Contains("short", StringComparison.Ordinal) ? head : clip));
        // This local function hides the File class, so the method writes System.IO.File in full.
        string File(string inName, byte[] inBytes) => $$"""{"name":"{{inName}}.ogg","size":{{inBytes.Length}},"sha256":"{{Convert.ToHexStringLower(SHA256.HashData(inBytes))}}"}""";
        System.IO.File.WriteAllText(folder["catalogue.json"], $$"""
            {"format":1,"root":"","clipHead":"{{Convert.ToBase64String(head)}}","files":[{{File("long", clip)}},{{File("short", head)}}],
            "assets":[{"key":"long","kind":"clip","file":"long.ogg"},{"key":"short","kind":"clip","file":"short.ogg"}]}
            """);
        var catalogue = Start();
        catalogue.Address = clips.Address;
        var progress = 0f;
        await catalogue.DownloadAsync(["long", "short"], inPart => progress = Math.Max(progress, inPart));
        // The highest progress must be exactly 1. A part that is fetched again must not push it
        // beyond that.
        Assert.Equal((0, 1), (catalogue.MissingBytes("long", "short"), progress));
        // One request with a range is allowed, and it is for the long clip. The short one consists
        // of the common beginning alone and has no rest to ask for.
        Assert.Contains("/long.ogg", Assert.Single(clips.Requests, static request => request.Contains("Range: bytes=3-", StringComparison.Ordinal)), StringComparison.Ordinal);
        // If the whole clip were appended to the common beginning, the copy would have 3 + 5 = 8
        // bytes and match nothing here.
        Assert.Contains(clip, Directory.GetFiles(folder["asset_cache"]).Select(System.IO.File.ReadAllBytes));
    }

    [Fact]
    public async Task AFileThatArrivesWrongIsNotKept()
    {
        var catalogue = Start();
        served = Sheet(SKColors.Green, SKColors.Green);
        await Assert.ThrowsAsync<InvalidDataException>(() => catalogue.DownloadAsync(["avatars"]));
        // Nothing may remain, not even under a temporary name, or the next download could take it
        // for a finished copy.
        Assert.Empty(Directory.GetFiles(folder["asset_cache"]));
        served = sheet;
        await catalogue.DownloadAsync(["avatars"]);
        Assert.Equal(0, catalogue.MissingBytes("avatars"));
    }

    [Theory]
    [InlineData("""{"format":2,"root":"","files":[],"assets":[]}""")]
    [InlineData("""{"format":1,"root":"","files":[{"name":"a","size":1,"sha256":"../../settings.json"}],"assets":[]}""")]
    [InlineData("""{"format":1,"root":"","files":[],"assets":[{"key":"a","kind":"clip","file":"none"}]}""")]
    [InlineData("""{"format":1""")]
    public void ABadCatalogueLeavesTheOlderOne(string inContent)
    {
        var catalogue = Start();
        File.WriteAllText(folder["catalogue.json"], inContent);
        // The second attempt must fail like the first, so a rejected file may not be remembered as
        // loaded. The cases are another format number, a hash that is none, an asset whose file is
        // not listed, and JSON that breaks off.
        for (var i = 0; i < 2; i++) Assert.Throws<InvalidDataException>(() => catalogue.Load(folder["catalogue.json"]));
        Assert.Equal(sheet.Length, catalogue.MissingBytes("avatars"));
    }

    /// <summary>
    /// Each call makes a new catalogue over the same folder, as a restart of the program would. The
    /// address ends with a slash, since root and file name are appended to it.
    /// </summary>
    RemoteCatalogue Start()
    {
        var catalogue = new RemoteCatalogue(folder.Path, web, new PictureLibrary(folder.Path, main.Log)) { Address = server.Address + "V13/" };
        catalogue.Load(folder["catalogue.json"]);
        return catalogue;
    }

    /// <summary>
    /// PNG keeps colours exactly, so the tests can compare them without a tolerance.
    /// </summary>
    static byte[] Sheet(SKColor inLeft, SKColor inRight)
    {
        using var bitmap = new SKBitmap(16, 8);
        bitmap.Erase(inLeft);
        bitmap.Erase(inRight, SKRectI.Create(8, 0, 8, 8));
        return bitmap.Encode(SKEncodedImageFormat.Png, 100).ToArray();
    }

    static SKColor ColourOf(Picture inPicture)
    {
        using var bitmap = new SKBitmap(4, 4);
        using var canvas = new SKCanvas(bitmap);
        inPicture.Draw(canvas, SKRect.Create(4, 4));
        // This pixel is at the right edge, where the blue neighbour of avatar_0 would show first
        // if the cut were too wide.
        return bitmap.GetPixel(3, 0);
    }
}
