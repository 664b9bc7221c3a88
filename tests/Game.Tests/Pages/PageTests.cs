using Norvel.App;
using Norvel.Engine;
using Norvel.Pages;
using Norvel.Rewards.Contests;

namespace Norvel.Tests;

public class PageTests
{
    [Theory]
    [InlineData("<h1>Lina &amp; Sami</h1><p>Time:\n 0:25</p>", "1 Lina & Sami|0 Time: 0:25")]
    [InlineData("<html dir=rtl><head><title>No</title></head><body>أهلا<br>بك</body></html>", "0 أهلا بك")]
    [InlineData("<p>One<p>two <b>three</b> &lt;b&gt; 3 < 4</p>", "0 One|0 two three <b> 3 < 4")]
    [InlineData("<script>if (a < b) document.write('<p>x</p>')</script><p>Safe</p><form><p>Password?</p></form><a href='x'>Click</a><img src=x>", "0 Safe")]
    [InlineData("<!-- <p>no</p> --><table><tr><th>A<th>B<tr><td><p>1</p></td><td></td></table><p>End", "head A,B;1,|0 End")]
    [InlineData("<mark>x</mark><table><tr><td><mark>Sums &amp; more</mark></td><td>2</td></tr></table>", "0 x|*Sums & more,2")]
    [InlineData("<table><tr><td>1<script>never closed <p>x", "1")]
    [InlineData("", "")]
    public void APageIsReadWithoutWhatCouldRunOrAsk(string inHtml, string inExpected)
    {
        static string Show(PageBlock inBlock) => inBlock switch
        {
            PageText text => $"{text.Level} {text.Words}",
            PageTable table => (table.HasHead ? "head " : "") + string.Join(';', table.Rows.Select(static row => string.Join(',', row.Select(static cell => (cell.IsMarked ? "*" : "") + cell.Words)))),
            _ => "?"
        };
        var page = PageReader.Read(inHtml);
        Assert.Equal(inExpected, string.Join('|', page.Blocks.Select(Show)));
        Assert.Equal(inHtml.Contains("rtl", StringComparison.Ordinal), page.FromRight);
    }

    [Theory]
    [InlineData("fr")]
    [InlineData("ar")]
    public void ParentsReadAboutTheChildAndTryAgainWhenThePageDoesNotCome(string inLanguage)
    {
        using var game = HubGame.Open(inLanguage);
        var token = Server.DataBaseManager.GetToken()!;
        game.Server.Fault("/*/dashboard", "cut", inDelayMs: 60000);
        game.Tap("My card");
        game.Pass(0.5f);
        game.Picture("page-way-in-" + inLanguage);
        game.Tap("For parents");
        game.WaitFor(() => game.Find("Waiting") != null, "the lamps");
        game.Pass(0.3f);
        game.Picture("page-waiting-" + inLanguage);
        game.WaitFor(() => game.Server.HasFaulted, "the request");
        game.Server.EndFaults();
        game.WaitFor(() => game.Find("Failed") != null, "the failure");
        game.Pass(0.5f);
        game.Picture("page-failed-" + inLanguage);
        game.Tap("On");
        game.WaitFor(() => game.Find("Table") != null, "the page");
        game.Pass(0.5f);
        game.Picture("page-" + inLanguage);
        Assert.True(game.Sees("Adam Haddad"));
        var (heading, page) = (game.Find("Heading")!.Rect, game.Host.Scenes.Active.GetAll<PageView>().Single().Rect);
        Assert.True(heading.ToWorld(heading.Max).Y <= page.ToWorld(page.Max).Y + 0.5f);
        // All six subjects are visible without scrolling.
        Assert.False(page.Object.Get<ScrollView>()!.VerticalBar!.Object.ActiveInTree);
        game.Tap("Close page");
        game.WaitFor(() => game.Find("Table") == null, "the hub");
        game.Host.Resize(1280, 800);
        game.Tap("For parents", 2);
        game.WaitFor(() => game.Find("Table") != null, "the page again");
        // On a lower screen, the rows become lower.
        game.Host.Resize(1280, 720);
        game.Pass(0.5f);
        game.Picture("page-resized-" + inLanguage);
        var (table, view) = (game.Find("Table")!.Rect, game.Host.Scenes.Active.GetAll<PageView>().Single().Rect);
        Assert.True(table.ToWorld(table.Min).Y >= view.ToWorld(view.Min).Y - 0.5f);
        Assert.NotNull(game.Find("Mark"));
        Assert.NotNull(game.Find("Bar"));
        Assert.Single(game.Host.Scenes.Active.GetAll<WebViewWindow>());
        Assert.DoesNotContain(game.Lines, line => line.Contains(token, StringComparison.Ordinal));
    }

    /// <summary>The address comes from the content, and only a web address is opened.</summary>
    [Fact]
    public void AContestMayHaveAPageOfItsOwn()
    {
        using var game = HubGame.Open("en");
        var page = $"{game.Server.Address}/1002/dashboard?token={game.Server.SignIn("20000001")}";
        game.Tap("Contest");
        var asked = game.Models.currentCompetition;
        game.WaitFor(() => game.Models.currentCompetition != asked, "the newest state");
        game.Pass(0.5f);
        void Show(string inAddress)
        {
            game.Models.currentCompetition!.url = inAddress;
            Application.GetPanel<EventsPanel>()!.UpdateSection();
            game.Pass(0.5f);
            game.Picture("contest-page-way-in");
            game.Tap("Contest page");
        }
        Show("file:///etc/hostname");
        game.WaitFor(() => game.Find("Failed") != null, "the failure");
        game.Tap("Close page");
        Show(page);
        game.WaitFor(() => game.Find("Table") != null, "the page");
        game.Pass(0.5f);
        game.Picture("contest-page");
        game.Tap("Close page");
        game.WaitFor(() => game.Find("Table") == null, "the contest");
    }
}
