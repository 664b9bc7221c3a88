using System.Globalization;
using Norvel.Ui;
using Norvel.Ui.Staff;
using SkiaSharp;

namespace Norvel.Editor.Families;

/// <summary>A conversation in the list: who writes, when, and how the message begins. A red dot shows that it waits for an answer.</summary>
public sealed class TalkEntry : Component
{
    internal const float Height = 104;
    const float Edge = 20, TimeWidth = 150;

    Talk talk = null!;
    Box ground = null!, dot = null!;
    Text name = null!, time = null!, message = null!;

    internal static TalkEntry Build(Builder inInside, Action<Talk> inOpen)
    {
        var button = inInside.Button("Conversation entry", default, StaffLook.Corner);
        var inside = button.Inside();
        var entry = button.Object.Add(new TalkEntry
        {
            ground = button.Get<Box>()!,
            dot = inside.Box("Waiting", Look.Coral, 8).Size(16, 16).At(Anchor.UpperLeft, Edge, -26).Untouchable(),
            name = inside.Text("Name", "", StaffLook.TextSize, 700, Look.Ink, TextAnchor.MiddleLeft),
            time = inside.Text("Time", "", StaffLook.CaptionSize, 500, Look.InkSoft, TextAnchor.MiddleRight).Size(TimeWidth, 40).At(Anchor.UpperRight, -Edge, -14),
            message = inside.Text("Message", "", StaffLook.CaptionSize, 500, Look.InkSoft).Edge(Anchor.Bottom, 32, Edge, Edge, 14),
        });
        entry.name.Overflow = entry.message.Overflow = TextOverflow.Ellipsis;
        button.OnClick += () => inOpen(entry.talk);
        return entry;
    }

    internal void BindData(Talk inTalk, bool inIsOpen)
    {
        talk = inTalk;
        ground.Color = inIsOpen ? Look.LagoonPale : SKColors.Transparent;
        dot.Object.Active = inTalk.isWaiting;
        name.Value = NameOf(inTalk);
        name.Edge(Anchor.Top, 40, Edge + (inTalk.isWaiting ? 28 : 0), Edge + TimeWidth + 12, 14);
        time.Value = TimeOf(inTalk.sentAt);
        message.Value = inTalk.message.ReplaceLineEndings(" ");
        message.Anchor = new Reading(message.Layout.RightToLeft).Start;
    }

    /// <summary>Returns the name. A family that has just signed up has none yet, and gets its phone number.</summary>
    internal static string NameOf(Talk inTalk) => inTalk.phone.Length == 0 ? "Not signed in" : inTalk.name.Length == 0 ? inTalk.phone : inTalk.name;

    /// <summary>Returns a time of the back-end as it is on the teacher's clock, such as "1 Sep 08:00".</summary>
    internal static string TimeOf(string inTime) =>
        DateTimeOffset.TryParse(inTime, CultureInfo.InvariantCulture, out var time) ? time.ToLocalTime().ToString("d MMM HH:mm", CultureInfo.InvariantCulture) : "";
}
