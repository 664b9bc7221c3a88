using System.Text.RegularExpressions;

namespace Norvel.Tests;

public class WallTests
{
    /// <summary>
    /// The folders of the game in layers, called floors, from the lowest to the highest. Folders on one floor may use each other.
    /// </summary>
    static readonly string[][] floors =
    [
        ["Data"],
        ["App", "Presentation", "Server"],
        ["Figure", "PopUps", "Ui"],
        ["Exercises", "Pupil", "Templates"],
        ["Accounts", "Messages", "Pages", "Pet", "Play", "Rewards", "Shell"],
        ["Editor", "Tools"],
        ["Scenes"]
    ];

    [Fact]
    public void AFolderKnowsItsOwnFloorAndThoseBelow()
    {
        Assert.Equal(Directory.GetDirectories(Repository.PathOf("src/Game")).Select(static folder => Path.GetFileName(folder)).Except(["bin", "obj"]).Order(), floors.SelectMany(static floor => floor).Order());
        // The check goes by folder, so every file must have the namespace of its folder.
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

    /// <summary>
    /// Some folders may use less than their floor allows: requests report results and leave the messages to the screens; controls and the pet's
    /// figure are used by every screen and use none.
    /// </summary>
    [Theory]
    [InlineData("Server", "Data", "App")]
    [InlineData("Ui", "Data", "App", "Presentation", "Figure")]
    [InlineData("Figure", "Data", "App", "Presentation", "Ui")]
    [InlineData("Pupil", "Data", "App", "Presentation", "Server", "Figure", "PopUps", "Ui")]
    public void SharedFoldersUseOnlyAFewOthers(string inRoom, params string[] inKnown) => KnowsNoStranger(Reaches(inRoom, room => room == inRoom || inKnown.Contains(room)));

    /// <summary>The hub opens the screens of these folders, and they lead back to it. All others are used in one direction only.</summary>
    [Fact]
    public void OnlyTheHubAndItsScreensUseEachOther()
    {
        var screens = floors.Single(static floor => floor.Contains("Shell"));
        var uses = screens.SelectMany(one => screens.Where(other => other != one && Reaches(one, room => room != other).Any()).Select(other => (one, other))).ToHashSet();
        Assert.Equal([("Accounts", "Shell"), ("Messages", "Shell"), ("Pet", "Shell"), ("Rewards", "Shell")],
            uses.Where(pair => string.CompareOrdinal(pair.one, pair.other) < 0 && uses.Contains((pair.other, pair.one))).Order());
    }

    static void KnowsNoStranger(IEnumerable<string> inReaches)
    {
        var reaches = string.Join('\n', inReaches);
        Assert.True(reaches.Length == 0, "These folders may not know each other (docs/architecture.md, \"The floors\"):\n" + reaches);
    }

    /// <summary>Returns the lines of a folder that use types from folders that it may not know.</summary>
    static IEnumerable<string> Reaches(string inRoom, Func<string, bool> inMayKnow)
    {
        var strangers = typeof(LumoraGame).Assembly.GetTypes().Where(type => !type.IsNested && type.Namespace?.Split('.') is ["Norvel", .. var path] && !inMayKnow(path.FirstOrDefault(""))).ToList();
        var spaces = strangers.Select(static type => type.Namespace!).Where(static space => space != "Norvel").Distinct().DefaultIfEmpty("(?!)");
        // Types of a global using can appear by their short name alone. All others need a using line or their full name.
        var everywhere = Regex.Matches(File.ReadAllText(Repository.PathOf("src/Game/Game.csproj")), "<Using Include=\"(.+?)\"").Select(static found => found.Groups[1].Value).ToHashSet();
        var names = strangers.Select(type => (everywhere.Contains(type.Namespace!) ? type.Name : type.FullName!["Norvel.".Length..]).Split('`')[0]);
        var reach = new Regex($@"^(global )?using .*\b({string.Join('|', spaces)})\b|\b({string.Join('|', names)})\b");
        return Files(inRoom).SelectMany(file => File.ReadLines(file).Where(line => !line.Contains("///", StringComparison.Ordinal) && reach.IsMatch(line)).Select(line => $"{inRoom}/{Path.GetFileName(file)}: {line.Trim()}"));
    }

    static string[] Files(string inRoom) => Directory.GetFiles(Repository.PathOf("src/Game/" + inRoom), "*.cs", SearchOption.AllDirectories);
}
