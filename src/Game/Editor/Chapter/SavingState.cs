using Norvel.App;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using Norvel.Ui.Staff;
using SkiaSharp;

namespace Norvel.Editor.Chapter;

/// <summary>Shows the state of saving, in a box that is as wide as its text.</summary>
public sealed class SavingState : Component
{
    /// <summary>Seconds until the text "Saving" appears. Most saves take less time, and the text would only flicker.</summary>
    const float Moment = 0.3f;

    Box ground = null!;
    Image glyph = null!;
    Component lamps = null!;
    Text label = null!;
    Button tryAgain = null!;
    SavingDesk desk = null!;

    internal static SavingState Build(Builder inInside)
    {
        var ground = inInside.Box("Saving", default, StaffLook.Corner).Untouchable();
        var state = ground.Object.Add(new SavingState { ground = ground });
        var inside = ground.Inside();
        state.glyph = inside.Image("Glyph").At(Anchor.Left, 18).Size(28, 28).Untouchable();
        state.lamps = inside.BusyLamps(inRadius: 7).At(Anchor.Left);
        state.label = inside.Text("Label", "", 24, 600, Look.Ink, TextAnchor.MiddleLeft);
        state.tryAgain = inside.StaffPush("Try again", "Try again", new(Look.Paper, SKColors.Transparent, Look.CoralLip)).At(Anchor.Right, -8);
        state.tryAgain.Height(44).OnClick += () => state.desk.TryAgain();
        return state;
    }

    protected override void OnCreated()
    {
        desk = PermanentController.GetSystem<SavingDesk>()!;
        desk.OnChanged += Show;
        Show();
    }

    void Show()
    {
        CancelCall(nameof(ShowSaving));
        var (unsaved, refused) = (desk.Unsaved, desk.Refused);
        if (desk.IsOffline) Say("offline", unsaved == 0 ? "No connection" : $"No connection. {Changes(unsaved)} {(unsaved == 1 ? "waits" : "wait")}", StaffLook.WarningText, StaffLook.Warning);
        else if (refused > 0) Say("warn", $"{Changes(refused)} {(refused == 1 ? "is" : "are")} not saved", Look.CoralLip, Look.CoralPale);
        else if (Application.GetSystem<EditModeSystem>()?.IsLeaving == true) Say(null, "Reloading the chapter", Look.InkSoft, default);
        else if (unsaved == 0) Say("check", "Saved", Look.LeafLip, default);
        // After a press on "Try again", the author sees at once that the changes are being saved.
        else if (tryAgain.Object.Active) ShowSaving();
        else CallLater(nameof(ShowSaving), ShowSaving, Moment);
    }

    internal static string Changes(int inCount) => inCount == 1 ? "1 change" : $"{inCount} changes";

    /// <summary>
    /// Returns the message that asks whether to leave with unsaved changes. Those that are
    /// stored on this device are sent when the chapter is opened again; the others are given up.
    /// </summary>
    internal static string LeaveAllTheSame(SavingDesk inDesk)
    {
        var (count, fate) = inDesk.Unkept > 0 ? (inDesk.Unkept, " and may get lost") : (inDesk.Unsaved, "");
        return $"{Changes(count)} {(count == 1 ? "is" : "are")} not saved yet{fate}. Leave anyway?";
    }

    /// <summary>
    /// Returns the message that asks whether to close the window or to sign out while changes are
    /// only stored on this device. None is lost, but colleagues don't get them yet.
    /// </summary>
    internal static string LeaveForNow(SavingDesk inDesk, string inQuestion)
    {
        var (count, chapter) = (inDesk.Unsaved, Application.GetEditorModel()!.selectedChapter!.title);
        return $"{Changes(count)} {(count == 1 ? "waits" : "wait")} on this computer.\nEverything will be there when you open {Quotation.Of(chapter)} here again.\n{inQuestion}";
    }

    void ShowSaving() => Say(null, "Saving", Look.InkSoft, default);

    void Say(string? inGlyph, string inText, SKColor inInk, SKColor inGround)
    {
        const float Start = 56;
        var isNote = inGround.Alpha > 0;
        ground.Color = inGround;
        lamps.Object.Active = inGlyph == null;
        glyph.Object.Active = inGlyph != null;
        if (inGlyph != null) glyph.Picture = Host.Pictures.Glyph(inGlyph, inGlyph == "check" ? Look.Leaf : inInk);
        tryAgain.Object.Active = inGlyph == "warn";
        label.Weight = isNote ? 700 : 600;
        label.Value = inText;
        label.Color = inInk;
        var start = inGlyph == null ? 78 : Start;
        var word = label.PreferredWidth + 1;
        label.At(Anchor.Left, start).Size(word, 48);
        this.Size(start + word + (tryAgain.Object.Active ? 18 + tryAgain.Rect.Width + 8 : isNote ? 20 : 0), StaffLook.Control);
    }

    protected override void OnDestroyed() => desk.OnChanged -= Show;
}
