using System.Text.RegularExpressions;

namespace Norvel.Tests;

public class WallTests
{
    /// <summary>From the ground up. Folders on one floor may know each other, for children go from any screen to the next.</summary>
    static readonly string[][] floors =
    [
        ["Data"],
        ["App", "Presentation", "Server"],
        ["Figure", "PopUps", "Ui"],
        ["Exercises", "Templates"],
        ["Accounts", "Messages", "Pages", "Pet", "Play", "Rewards", "Shell", "Tools"],
        ["Editor"],
        ["Scenes"]
    ];

    [Fact]
    public void AFolderKnowsItsOwnFloorAndThoseBelow()
    {
        Assert.Equal(Directory.GetDirectories(Repository.PathOf("src/Game")).Select(static folder => Path.GetFileName(folder)).Except(["bin", "obj"]).Order(), floors.SelectMany(static floor => floor).Order());
        // A file that names another folder would be measured by what that one may know.
        foreach (var room in floors.SelectMany(static floor => floor))
            Assert.All(Files(room), file => Assert.Contains($"\nnamespace Norvel.{room}", '\n' + File.ReadAllText(file)));
        var known = new HashSet<string>();
        var reaches = new List<string>();
        foreach (var floor in floors)
        {
            known.UnionWith(floor);
            reaches.AddRange(floor.SelectMany(room => Reaches(room, known.Contains)));
        }
        KnowsNoStranger(reaches);
    }

    /// <summary>Some know less than their floor allows: requests tell what happened and leave it to the screens to speak, controls and the pet's figure serve every screen and know none.</summary>
    [Theory]
    [InlineData("Server", "Data", "App")]
    [InlineData("Ui", "Data", "App", "Presentation", "Figure")]
    [InlineData("Figure", "Data", "App", "Presentation", "Ui")]
    public void WhatOthersStandOnKnowsFew(string inRoom, params string[] inKnown) => KnowsNoStranger(Reaches(inRoom, room => room == inRoom || inKnown.Contains(room)));

    static void KnowsNoStranger(IEnumerable<string> inReaches)
    {
        var reaches = string.Join('\n', inReaches);
        Assert.True(reaches.Length == 0, "These folders may not know each other (docs/architecture.md, \"The floors\"):\n" + reaches);
    }

    /// <summary>The lines of a folder that reach into folders it may not know.</summary>
    static IEnumerable<string> Reaches(string inRoom, Func<string, bool> inMayKnow)
    {
        var strangers = typeof(LumoraGame).Assembly.GetTypes().Where(type => !type.IsNested && type.Namespace?.Split('.') is ["Norvel", .. var path] && !inMayKnow(path.FirstOrDefault(""))).ToList();
        var spaces = strangers.Select(static type => type.Namespace!).Where(static space => space != "Norvel").Distinct().DefaultIfEmpty("(?!)");
        // A global using line brings a name into reach, and one that is written out needs none.
        var everywhere = Regex.Matches(File.ReadAllText(Repository.PathOf("src/Game/Game.csproj")), "<Using Include=\"(.+?)\"").Select(static found => found.Groups[1].Value).ToHashSet();
        var names = strangers.Select(type => (everywhere.Contains(type.Namespace!) ? type.Name : type.FullName!["Norvel.".Length..]).Split('`')[0]);
        var reach = new Regex($@"^(global )?using .*\b({string.Join('|', spaces)})\b|\b({string.Join('|', names)})\b");
        return Files(inRoom).SelectMany(file => File.ReadLines(file).Where(line => !line.Contains("///", StringComparison.Ordinal) && reach.IsMatch(line)).Select(line => $"{inRoom}/{Path.GetFileName(file)}: {line.Trim()}"));
    }

    static string[] Files(string inRoom) => Directory.GetFiles(Repository.PathOf("src/Game/" + inRoom), "*.cs", SearchOption.AllDirectories);
}
