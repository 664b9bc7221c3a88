using System.Numerics;
using Norvel.Engine;
using Norvel.Presentation.Extensions;
using Norvel.Ui;

namespace Norvel.Tests;

public class ExtensionTests
{
    [Theory]
    [InlineData("42", 42)]
    [InlineData(" -7 ", -7)]
    [InlineData("4x", 5)]
    [InlineData("2147483648", 5)]
    [InlineData("", 5)]
    [InlineData(null, 5)]
    public void NumbersAreReadOrReplaced(string? inText, int inNumber) => Assert.Equal(inNumber, inText.ToInt(5));

    [Theory]
    [InlineData("first.last+x@mail.example.org", true)]
    [InlineData("\"a b\"@example.org", true)]
    [InlineData("two..dots@example.org", false)]
    [InlineData("a@b", false)]
    [InlineData("a@-b.org", false)]
    [InlineData("a b@example.org", false)]
    public void AddressesAreChecked(string inText, bool inIsValid) => Assert.Equal(inIsValid, inText.IsValidEmailFormat());

    [Theory]
    [InlineData(344, 345, 99)]
    [InlineData(359_999, 360_000, 99)]
    [InlineData(57, 100, 57)]
    [InlineData(29, 29, 100)]
    public void OnlyACompleteCountIsAHundredPercent(int inDone, int inAll, int inPercent) => Assert.Equal(inPercent, Percent.Of((float)inDone / inAll));

    [Fact]
    public void PiecesOfTextsAreFound()
    {
        Assert.Equal("b", "a[b]c[d]".GetBetween("[", "]"));
        Assert.Equal("", "a]b[c".GetBetween("[", "]"));
        Assert.Equal(["one", "", "two"], "one  two".SplitWhitespace());
        Assert.Equal("a-bc", "a123bc".Replace(1, 3, "-"));
        Assert.True("x>y".HasSpecialChar("<>=") && !"xy".HasSpecialChar("<>="));
        Assert.True("Abc".EqualsIgnoreCase("aBC") && ((string?)null).EqualsIgnoreCase("") && !"Abc".EqualsIgnoreCase(null));
    }

    [Fact]
    public void WhatWasEncryptedOnThisDeviceCanBeReadAfterARestart()
    {
        var folder = Directory.CreateTempSubdirectory("keys-").FullName;
        string secret;
        using (var host = new GameHost(new HostOptions { DataFolder = folder }))
        {
            secret = "سرّ 1".Encrypt("parent");
            host.Settings.Flush();
        }
        Assert.Matches("^([0-9A-F]{2}-)+[0-9A-F]{2}$", secret);
        using (new GameHost(new HostOptions { DataFolder = folder })) Assert.Equal("سرّ 1", secret.Decrypt("parent"));
        Directory.Delete(folder, true);
    }

    [Fact]
    public void APressAnimationDoesNotBlockTheNext()
    {
        using var app = new TestApp(static _ => { });
        Box first = app.Make<Box>(), second = app.Make<Box>(), gone = app.Make<Box>(), pooled = app.Make<Box>();
        var heard = new List<string>();
        first.Rect.PlayScaleAnimation(() => heard.Add("first"));
        second.Rect.PlayScaleAnimation(() => heard.Add("second"));
        app.Pass(0.5f);
        Assert.Equal((Vector2.One, Vector2.One), (first.Rect.Scale, second.Rect.Scale));
        gone.Rect.PlayScaleAnimation(() => heard.Add("gone"));
        gone.Object.Destroy();
        pooled.Rect.PlayScaleAnimation(() => heard.Add("pooled"));
        app.Host.Tweens.KillTree(pooled.Object);
        second.Rect.PlayScaleAnimation(() => heard.Add("second"));
        app.Pass(0.5f);
        Assert.Equal(["first", "second"], heard);
    }

    [Fact]
    public void NullListsAreLoggedAndAFailingElementStopsTheLoop()
    {
        using var app = new TestApp(static _ => { });
        ((List<string>?)null).AddIfNotContains("x");
        Assert.Contains("collection", Assert.Single(app.Lines));
        var seen = new List<int>();
        Assert.Throws<InvalidOperationException>(() => new[] { 1, 2, -1, 3 }.Assert(static n => n > 0).ForEach(seen.Add));
        Assert.Equal([1, 2], seen);
        var list = new List<string> { "a", "b", "a" };
        list.Swap("a", "c");
        Assert.Equal("c, b, c", list.ToString(", "));
    }
}
