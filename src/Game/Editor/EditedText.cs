using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor;

/// <summary>
/// A text that authors change. It wraps and grows up to three lines, tells of a change as soon as the typing rests, and says so
/// when that could not be saved.
/// </summary>
public sealed class EditedText : Component
{
    const float Rest = 0.8f, Lines = 3, Line = StaffLook.TextSize * 1.35f, NoteWidth = 310;

    string told = "";
    bool isLast;
    AppModel? record;
    CanvasGroup? note;

    public InputDress Dress { get; private init; } = null!;
    public InputField Field => Dress.Field;

    /// <summary>The text became another one than before, and nobody is typing at this moment.</summary>
    public event Action<string>? OnEdited;

    /// <summary>More or fewer lines than before.</summary>
    public event Action? OnGrown;

    static SavingDesk? Desk => Application.GetSystem<SavingDesk>();

    public static EditedText Build(Builder inInside, string inName, string inPlaceholder)
    {
        var root = inInside.Group(inName).Size(420, StaffLook.Control);
        var dress = root.Inside().StaffEntry("Entry", inPlaceholder).Fill();
        dress.Field.Text.Wrap = true;
        return root.Object.Add(new EditedText { Dress = dress });
    }

    /// <summary>Shows a text of this record, without telling anybody.</summary>
    public void Show(string inText, AppModel inRecord)
    {
        CancelCall(nameof(End));
        (told, record, isLast) = (inText, inRecord, false);
        Field.SetSilently(inText);
        Grow();
        ShowSaving();
    }

    /// <summary>Ends the edit now; the keyboard stays where it is.</summary>
    public void End()
    {
        CancelCall(nameof(End));
        if (Field.Value == told) return;
        told = Field.Value;
        isLast = true;
        OnEdited?.Invoke(told);
    }

    protected override void OnCreated()
    {
        Field.OnChanged += _ =>
        {
            CallLater(nameof(End), End, Rest);
            Grow();
        };
        Field.OnFinished += _ => End();
        if (Desk is { } desk) desk.OnChanged += ShowSaving;
    }

    void Grow()
    {
        var height = StaffLook.Control + (Math.Clamp(MathF.Round(Field.Text.PreferredHeight / Line), 1, Lines) - 1) * Line;
        if (MathF.Abs(height - Rect.Height) < 1) return;
        this.Height(height);
        OnGrown?.Invoke();
    }

    // Of the texts of one record the one that was typed last says what is wrong.
    void ShowSaving()
    {
        var isRefused = isLast && record != null && Desk?.IsRefused(record) == true;
        if (isRefused == (note?.Object.Active == true)) return;
        note ??= BuildNote();
        note.Object.Active = isRefused;
        Dress.Fill(0, 0, isRefused ? NoteWidth : 0, 0);
        Dress.Frame.Color = isRefused ? StaffLook.WrongGround : Look.Paper;
        Dress.State = isRefused ? EntryState.Wrong : EntryState.Plain;
    }

    CanvasGroup BuildNote()
    {
        var group = this.Inside().Group("NotSaved").Edge(Anchor.Right, NoteWidth);
        group.Inside().Text("Word", "Not saved", StaffLook.TextSize - 2, 700, Look.CoralLip).At(Anchor.Left, 10).Size(116, StaffLook.Control);
        group.Inside().StaffPush("TryAgain", "Try again", inGlyph: "retry").At(Anchor.Right).OnClick += () => Desk?.TryAgain(record);
        return group;
    }

    protected override void OnDestroyed()
    {
        if (Desk is { } desk) desk.OnChanged -= ShowSaving;
    }
}
