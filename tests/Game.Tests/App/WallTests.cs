using System.Text.RegularExpressions;
using Norvel.Tests.Data;

namespace Norvel.Tests;

public class WallTests
{
    /// <summary>Records know only the engine. Requests tell what happened and leave it to the screens to speak.</summary>
    [Theory]
    [InlineData("Data")]
    [InlineData("Server", "Data", "App")]
    public void WhatOthersStandOnKnowsNobodyAbove(string inRoom, params string[] inKnown)
    {
        var rooms = string.Join('|', ["Engine", inRoom, .. inKnown]);
        var known = new Regex($@"^Norvel\.({rooms})\b");
        var everywhere = Regex.Matches(File.ReadAllText(Repository.PathOf("src/Game/Game.csproj")), "<Using Include=\"(.+?)\"").Select(static found => found.Groups[1].Value).ToHashSet();
        // A global using line brings a name into reach, and one that is written out needs none.
        var strangers = typeof(LumoraGame).Assembly.GetTypes().Where(type => !type.IsNested && type.Namespace?.StartsWith("Norvel", StringComparison.Ordinal) == true && !known.IsMatch(type.Namespace))
            .Select(type => (everywhere.Contains(type.Namespace!) ? type.Name : type.FullName!["Norvel.".Length..]).Split('`')[0]);
        var reach = new Regex($@"^(global )?using .*\bNorvel\.(?!({rooms})\b)|\b({string.Join('|', strangers)})\b");
        Assert.Empty(Directory.GetFiles(Repository.PathOf("src/Game/" + inRoom), "*.cs", SearchOption.AllDirectories)
            .SelectMany(file => File.ReadLines(file).Where(line => !line.Contains("///", StringComparison.Ordinal) && reach.IsMatch(line)).Select(line => $"{Path.GetFileName(file)}: {line.Trim()}")));
    }
}
