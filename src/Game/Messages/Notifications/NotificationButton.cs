/*
 * Draws one row of the message list and reports a press on it. A row is made for reuse: Initialize
 * connects its button, BindData fills it with a message, and Release empties the event before the
 * row goes back to the pool. The row doesn't change the message but reads isSeen from it, so
 * SetIndicator has to run again after isSeen has changed.
 */
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Messages.Notifications;

/// <summary>A row in the list of messages. Its picture shows whether the message brings a present, and a dot marks an unread one.</summary>
public sealed class NotificationButton : SceneBehaviour
{
    public const float Height = 120;
    const float Round = 24;

    static readonly SkiaSharp.SKColor readColour = new(0xFFFBF6EC);

    Text label = null!;
    Image picture = null!, onward = null!;
    Box background = null!, isSeenIndicator = null!;
    Button mainButton = null!;
    /// <summary>
    /// Initialize is called at every spawn, also for a row that comes back from the pool. Without
    /// this flag, a second click handler would raise the event twice for one press.
    /// </summary>
    bool isInitialized;

    public event Action<NotificationButton>? OnSelectNotificationBtn;

    public NotificationModel? Model { get; private set; }

    public static NotificationButton Build(Builder inParent)
    {
        var button = inParent.Button("Row", Look.Paper, Round).Size(1200, Height);
        var row = button.Object.Add(new NotificationButton { mainButton = button });
        row.background = button.Get<Box>()!;
        (row.background.Border, row.background.Lip) = (4, 6);
        row.background.BorderColor = row.background.LipColor = Look.Line;
        var inside = button.Inside();
        row.picture = inside.Image("Picture").Size(68, 68).Untouchable();
        row.isSeenIndicator = inside.Box("New", Look.Coral, 16).Size(32, 32).Untouchable();
        row.isSeenIndicator.Border = 4;
        row.isSeenIndicator.BorderColor = Look.Paper;
        row.label = inside.Text("Title", "", 40, 700, Look.Ink);
        row.label.Overflow = TextOverflow.Shrink;
        row.onward = inside.Image("Onward").Size(48, 48).Untouchable();
        button.OnStateChanged += state => row.Show(state.HasFlag(ControlState.Hovered));
        return row;
    }

    public void Initialize()
    {
        if (isInitialized) return;
        isInitialized = true;
        mainButton.OnClick += () => OnSelectNotificationBtn?.Invoke(this);
    }

    public void BindData(NotificationModel inNotification)
    {
        Model = inNotification;
        var reading = Reading.Program;
        label.Value = inNotification.title;
        label.Anchor = reading.Start;
        // The picture covers 30 to 98 from the starting side and the dot 81 to 113, so the title
        // begins at 128. At the other end, 100 clears the arrow, which needs 36 + 48 = 84.
        label.Fill(reading, 128, 0, 100, 0);
        picture.Picture = Host.Pictures.Get(inNotification.amount > 0 ? "wrapped-gift" : "envelope");
        picture.At(reading, Anchor.Left, 30);
        isSeenIndicator.At(reading, Anchor.Left, 81, 26);
        onward.Picture = Host.Pictures.Glyph(reading.Onward, Look.InkSoft);
        onward.At(reading, Anchor.Right, -36);
        SetIndicator();
        Object.Active = true;
    }

    public void SetIndicator()
    {
        isSeenIndicator.Object.Active = Model is { isSeen: false };
        Show(false);
    }

    void Show(bool inIsHovered)
    {
        var isRead = Model is { isSeen: true };
        // Hovering takes precedence over the colour of a read row, while the label still shows
        // that it was read.
        background.Color = inIsHovered ? Look.LagoonPale : isRead ? readColour : Look.Paper;
        label.Color = isRead ? Look.InkSoft : Look.Ink;
        label.Weight = isRead ? 500 : 700;
    }

    /// <summary>
    /// The row keeps its model and its handler, and BindData makes it visible again.
    /// </summary>
    public void Hide() => Object.Active = false;

    /// <summary>Removes the event handlers before the row returns to the pool.</summary>
    public void Release() => OnSelectNotificationBtn = null;

    public override void ReleaseReferences()
    {
        Release();
        Model = null;
    }
}
