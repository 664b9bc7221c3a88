using System.Globalization;
using Norvel.App;

namespace Norvel.Pages;

/// <summary>Shows the page for parents about a pupil, above the pupil's own screen.</summary>
public sealed class ParentWebView : PageDialog
{
    public static ParentWebView Build(Builder inInside) => Build<ParentWebView>(inInside, "Parents’ page");

    public void OpenWebView(int inStudentId, string inToken, string inWaiting) =>
        OpenPage(string.Create(CultureInfo.InvariantCulture, $"{Application.Parameters.database.DashboardUrl}/{inStudentId}/dashboard?token={Uri.EscapeDataString(inToken)}"), inWaiting);
}
