using Norvel.App;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Editor;

/// <summary>
/// Three small lamps and a text, shown while a response is awaited. The text also says when there is
/// no connection, or when the back-end refuses a change. In both cases the request is retried automatically.
/// </summary>
public sealed class StaffBusy : Component
{
    Text label = null!;
    string text = "";

    internal static StaffBusy Build(Builder inInside, string inName, string inText)
    {
        var busy = inInside.Add<StaffBusy>(inName).Size(420, 44);
        busy.text = inText;
        busy.Inside().BusyLamps(inRadius: 7).At(Anchor.Left);
        busy.label = busy.Inside().Text("Label", inText, 24, 600, Look.InkSoft, TextAnchor.MiddleLeft).Fill(78, 0, 0, 0);
        busy.label.Overflow = TextOverflow.Shrink;
        return busy;
    }

    /// <summary>Builds the lamps on a card of their own, in the middle of the area that waits for a response.</summary>
    internal static void BuildCard(Builder inInside, string inText)
    {
        var card = inInside.Card("Busy", 24, inFloats: true).Size(390, 136);
        var busy = card.Object.Add<StaffBusy>();
        busy.text = inText;
        card.Inside().BusyLamps(inRadius: 13).At(Anchor.Top, 0, -24);
        busy.label = card.Inside().Text("Label", inText, 28, 700, Look.Ink).Edge(Anchor.Bottom, 44, 16, 16, 20);
    }

    protected override void OnUpdate() => label.Value = Application.GetSystem<SavingDesk>() is { IsOffline: true } ? "Waiting for the connection"
        : DataBaseManager.Changes.Any(static change => change.IsRefused) ? "The server refuses. Trying again" : text;
}

public static class StaffBusyVerb
{
    public static StaffBusy StaffBusy(this Builder inInside, string inName, string inText = "One moment") => Editor.StaffBusy.Build(inInside, inName, inText);
    public static void StaffBusyCard(this Builder inInside, string inText = "One moment") => Editor.StaffBusy.BuildCard(inInside, inText);
}
