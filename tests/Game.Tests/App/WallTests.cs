using System.Text.RegularExpressions;
using Norvel.Shell.PopUps;
using Norvel.Tests.Data;

namespace Norvel.Tests;

public class WallTests
{
    /// <summary>Requests tell what happened and leave it to the screens to speak.</summary>
    [Fact]
    public void RequestsKnowNoScreens()
    {
        // Pop-ups are in reach of every file without a using line.
        var popUps = typeof(PopupsView).Assembly.GetTypes().Where(static t => !t.IsNested && t.Namespace == typeof(PopupsView).Namespace).Select(static t => t.Name);
        var screens = new Regex($@"\b(Norvel\.Shell|{string.Join('|', popUps)})\b");
        Assert.Empty(Directory.GetFiles(Repository.PathOf("src/Game/Server"), "*.cs")
            .SelectMany(file => File.ReadLines(file).Where(static line => !line.Contains("///", StringComparison.Ordinal)).Where(line => screens.IsMatch(line)).Select(line => $"{Path.GetFileName(file)}: {line.Trim()}")));
    }
}
