using System.Globalization;
using Norvel.Data;

namespace Norvel.Tests;

public class FormTests
{
    static string Text(Form inForm) => string.Join('|', inForm.Select(pair => $"{pair.Key}={pair.Value}"));

    [Fact]
    public void NumbersAndDatesIgnoreTheCultureOfTheDevice()
    {
        var device = CultureInfo.CurrentCulture;
        try
        {
            CultureInfo.CurrentCulture = new CultureInfo("ar-SA");
            var form = new Form { { "x", -2.5f }, { "n", -7 } };
            form.AddList("scores", [1.5f, 2f]);
            Assert.Equal("x=-2.5|n=-7|scores[0]=1.5|scores[1]=2", Text(form));

            var log = new LogsModel { loggedAt = new DateTime(2026, 3, 5, 14, 7, 9) };
            Assert.Contains("\"loggedAt\":\"03/05/2026 14:07:09\"", log.ToJson());
            Assert.Equal(log.loggedAt, Json.Read<LogsModelSerialized>(log.ToJson()).ToLogsModel().loggedAt);
        }
        finally { CultureInfo.CurrentCulture = device; }
    }
}
