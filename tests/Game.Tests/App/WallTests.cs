using System.Text.RegularExpressions;

namespace Norvel.Tests;

public class WallTests
{
    /// <summary>Records know only the engine. Requests tell what happened and leave it to the screens to speak. Controls and the pet's figure serve every screen and know none.</summary>
    [Theory]
    [InlineData("Data")]
    [InlineData("Server", "Data", "App")]
    [InlineData("Ui", "Data", "App", "Presentation", "Figure")]
    [InlineData("Figure", "Data", "Presentation", "Ui")]
    public void WhatOthersStandOnKnowsNobodyAbove(string inRoom, params string[] inKnown) => Assert.Empty(Reaches(inRoom, room => room == inRoom || inKnown.Contains(room)));

    [Theory]
    [InlineData("Exercises")]
    [InlineData("Templates")]
    [InlineData("Play")]
    public void WhatPupilsPlayKnowsNoAuthoringTool(string inRoom) => Assert.Empty(Reaches(inRoom, static room => room != "Editor"));

    /// <summary>The lines of a folder that reach into folders it may not know.</summary>
    static IEnumerable<string> Reaches(string inRoom, Func<string, bool> inMayKnow)
    {
        var strangers = typeof(LumoraGame).Assembly.GetTypes().Where(type => !type.IsNested && type.Namespace?.Split('.') is ["Norvel", .. var path] && !inMayKnow(path.FirstOrDefault(""))).ToList();
        var spaces = strangers.Select(static type => type.Namespace!).Where(static space => space != "Norvel").Distinct();
        // A global using line brings a name into reach, and one that is written out needs none.
        var everywhere = Regex.Matches(File.ReadAllText(Repository.PathOf("src/Game/Game.csproj")), "<Using Include=\"(.+?)\"").Select(static found => found.Groups[1].Value).ToHashSet();
        var names = strangers.Select(type => (everywhere.Contains(type.Namespace!) ? type.Name : type.FullName!["Norvel.".Length..]).Split('`')[0]);
        var reach = new Regex($@"^(global )?using .*\b({string.Join('|', spaces)})\b|\b({string.Join('|', names)})\b");
        return Directory.GetFiles(Repository.PathOf("src/Game/" + inRoom), "*.cs", SearchOption.AllDirectories)
            .SelectMany(file => File.ReadLines(file).Where(line => !line.Contains("///", StringComparison.Ordinal) && reach.IsMatch(line)).Select(line => $"{Path.GetFileName(file)}: {line.Trim()}"));
    }
}
