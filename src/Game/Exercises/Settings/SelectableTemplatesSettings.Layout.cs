/*
 * Creates the panel's objects, fills its list with one row per setting, and works out how two
 * panels share the height. Build leaves the body hidden and the list empty; BuildRows refills the
 * list when the panel gets settings that have rows. A row reads its value from its LayoutRow and
 * passes edits to Change, which stores them and marks them as unsaved. Height, HasRoomFor and
 * Stack place the piece's panel below this one, so they rely on the body height that BuildRows
 * sets.
 */
using System.Globalization;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Exercises.Settings;

partial class SelectableTemplatesSettings
{
    const float Width = 434, Inner = 24, Top = 92, Bottom = 100, RowHeight = 90, MostHeight = 840, MessageStart = 30, WholeHeight = 955, Gap = 16, NoteHeight = 76;

    /// <summary>Creates the panel. While it is closed, only its gear button is visible.</summary>
    public static SelectableTemplatesSettings Build(Builder inBeside)
    {
        var root = inBeside.Group("Layout").Size(Width, MostHeight);
        var panel = root.Object.Add<SelectableTemplatesSettings>();
        panel.settingsButton = root.Inside().StaffTool("Gear", "gear", inSide: 64).At(Anchor.UpperLeft);
        panel.body = root.Inside().StaffPanel("Body").Edge(Anchor.Top, Top + Bottom).Hidden();
        var inside = panel.body.Inside();
        var plate = inside.Box("Plate", StaffLook.Page, StaffLook.Corner).Size(52, 52).At(Anchor.UpperLeft, Inner, -20).Untouchable();
        plate.Inside().Image("Glyph", inBeside.Host.Pictures.Glyph("gear", Look.Ink)).Size(32, 32).Untouchable();
        panel.title = inside.Text("Title", "", 30, 800, Look.Ink, TextAnchor.MiddleLeft).Edge(Anchor.Top, 52, Inner + 66, 96, 20);
        panel.title.Overflow = TextOverflow.Ellipsis;
        panel.closeButton = inside.StaffTool("Close", "close", StaffLook.Quiet).At(Anchor.UpperRight, -Inner, -16);
        panel.rows = inside.Scroll("Rows").Fill(Inner, Top, 6, Bottom);
        inside.Box("Line", StaffLook.Line).Edge(Anchor.Bottom, 2, inDistance: Bottom - 2).Untouchable();
        // Created before the message, the mark and the buttons, so that it is drawn behind them.
        panel.refusal = inside.Box("Refusal", Look.CoralPale, StaffLook.Corner).Edge(Anchor.Bottom, 64, 16, 16, 16).Untouchable().Hidden();
        // Gets no position here, because Say moves it to the right when the mark is shown.
        panel.saveMessage = inside.Text("Message", "", 24, 600, Look.InkSoft, TextAnchor.MiddleLeft);
        panel.mark = inside.Image("Mark").Size(26, 26).At(Anchor.LowerLeft, MessageStart, 35).Untouchable();
        panel.saveButton = inside.StaffPush("Save", UiTexts.Get("SettingsSave"), StaffLook.Next, "check").At(Anchor.LowerRight, -Inner, 18);
        // Takes the same place as the save button; Say shows only one of the two at a time.
        panel.againButton = inside.StaffPush("Again", UiTexts.Get("SettingsAgain"), StaffLook.White).At(Anchor.LowerRight, -Inner, 18).Hidden();
        return panel;
    }

    void BuildRows(LayoutSettings inSettings)
    {
        var content = rows.Content.Object;
        // ToList copies the children first, so that destroying them can't disturb the loop.
        foreach (var old in content.Children.ToList()) old.Destroy();
        var inside = content.Inside();
        for (var i = 0; i < inSettings.Rows.Count; i++) Row(inside, inSettings.Rows[i], i * RowHeight);
        var height = inSettings.Rows.Count * RowHeight;
        if (inSettings.IsOfPiece)
        {
            var note = inside.Group("Note").Edge(Anchor.Top, NoteHeight, inDistance: height).Inside();
            note.Image("Glyph", Host.Pictures.Glyph("move", Look.InkSoft)).Size(30, 30).At(Anchor.Left, 4).Untouchable();
            note.Text("Text", UiTexts.Get("SettingDrag"), StaffLook.CaptionSize, 500, Look.InkSoft, TextAnchor.MiddleLeft).Fill(50, 0, 8, 0);
            height += NoteHeight;
        }
        rows.Content.SizeDelta = rows.Content.SizeDelta with { Y = height };
        // Seven rows without the note give 630 + 192 = 822. Eight would give 912, so the body
        // stops at 840 and the rows scroll.
        body.Edge(Anchor.Top, MathF.Min(height + Top + Bottom, MostHeight));
        rows.VerticalPosition = 1;
    }

    /// <summary>
    /// The space taken at the top, with the gap below it. It is 0 if neither body nor gear is
    /// visible, so the piece's panel then moves to the top.
    /// </summary>
    float Height => body.Object.Active ? body.Rect.Height + Gap : settingsButton.Object.Active ? settingsButton.Rect.Height + Gap : 0;

    /// <summary>
    /// A missing or hidden piece needs no room. Two open panels of three rows, without the note,
    /// take 462 + 16 + 462 = 940 and fit; a fourth row in one makes 1030, which doesn't.
    /// </summary>
    bool HasRoomFor(SelectableTemplatesSettings? inPiece) => inPiece is not { Object.Active: true } || Height + inPiece.body.Rect.Height <= WholeHeight;

    void Stack() => piece?.At(Anchor.UpperLeft, 0, -Height);

    void Row(Builder inInside, LayoutRow inRow, float inTop)
    {
        var row = inInside.Group(inRow.TextId).Edge(Anchor.Top, RowHeight, 0, 0, inTop);
        var inside = row.Inside();
        inside.Text("Name", UiTexts.Get(inRow.TextId), StaffLook.TextSize, 600, Look.Ink, TextAnchor.MiddleLeft).Edge(Anchor.Top, 40, 0, 120);
        if (inRow.IsSwitch)
        {
            var toggle = inside.StaffSwitch("Switch", inRow.Get() != 0).At(Anchor.UpperRight);
            toggle.OnChanged += isOn => Change(inRow, isOn ? 1 : 0);
            return;
        }
        var number = inside.Text("Number", "", StaffLook.TextSize, 800, Look.Ink, TextAnchor.MiddleRight).Size(110, 40).At(Anchor.UpperRight);
        var reset = inside.Button("Reset").Size(40, 40).At(Anchor.UpperRight);
        reset.Inside().Image("Glyph", inInside.Host.Pictures.Glyph("retry", Look.Lagoon)).Size(24, 24).Untouchable();
        var slider = inside.StaffSlider("Slider", inRow.Min, inRow.Max).Edge(Anchor.Top, 40, 18, 18, 38);
        slider.WholeSteps = inRow.IsWhole;
        // A stored value outside the limits stays unchanged until the author moves the slider.
        slider.SetSilently(inRow.Get());
        // Change must come first, because Show reads the value back from the row.
        slider.OnChanged += value => { Change(inRow, value); Show(); };
        reset.OnClick += () =>
        {
            slider.SetSilently(inRow.Default);
            Change(inRow, inRow.Default);
            Show();
        };
        Show();

        void Show()
        {
            // At most one decimal is shown: -12.34 with the unit "°" becomes "−12.3°".
            number.Value = inRow.Get().ToString("0.#", CultureInfo.InvariantCulture).Replace('-', '−') + inRow.Unit;
            reset.Object.Active = inRow.Get() != inRow.Default;
            // The button stands left of the number, so it must be placed after the text, and thus
            // its width, has changed.
            reset.At(Anchor.UpperRight, -number.PreferredWidth - 8);
        }
    }
}
