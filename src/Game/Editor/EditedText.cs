using System.Globalization;
using Norvel.App;
using Norvel.Editor.Pickers;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor;

/// <summary>
/// An input field for a text of a question. Each key changes the record at once, and the <see cref="SavingDesk"/> sends the text when the
/// author pauses. The input field grows with the text, is aligned for the direction of its text, and shows when a change could not be saved.
/// </summary>
public sealed class EditedText : Component, IReadsWithChapter
{
    const float Margin = 20, Lines = 3, ParagraphLines = 8, Line = StaffLook.TextSize * 1.35f, NoteWidth = 342, VoiceSide = 48;

    bool isFull;
    AppModel? record;
    string key = "";
    CanvasGroup? note;
    VoiceButton? voice;
    string hint = "";

    public InputDress Dress { get; private init; } = null!;
    public InputField Field => Dress.Field;

    /// <summary>Whether the text is marked as missing.</summary>
    public bool IsNeeded { get; set { field = value; ShowState(); } }

    /// <summary>Whether the input field shows several lines from the start. The Enter key then begins a new line.</summary>
    public bool IsParagraph
    {
        get;
        set
        {
            field = Field.MultiLine = value;
            Field.Placeholder!.Anchor = value ? TextAnchor.UpperLeft : TextAnchor.MiddleLeft;
            PlaceVoice();
        }
    }

    /// <summary>Adds a button at the end of the input field, with which the author chooses a voice clip for the text.</summary>
    public VoiceButton AddVoice()
    {
        var button = Dress.Inside().Button("Voice", default, 10).Size(VoiceSide, VoiceSide);
        var glyph = button.Inside().Image("Glyph").Size(30, 30).Untouchable();
        voice = VoiceButton.On(button, hasClip => glyph.Picture = Host.Pictures.Glyph("sound", hasClip ? Look.Lagoon : StaffLook.Off));
        voice.Words = () => Field.Value;
        PlaceVoice();
        return voice;
    }

    /// <summary>Raised for every typed key, with the new text. The listener writes it into the record.</summary>
    public event Action<string>? OnTyped;

    /// <summary>Raised when the input field has grown or shrunk by a line.</summary>
    public event Action? OnGrown;

    // Input fields are created before their scene has its systems, so the system is looked up outside the scene.
    static SavingDesk? Desk => PermanentController.GetSystem<SavingDesk>();

    public static EditedText Build(Builder inInside, string inName, string inPlaceholder)
    {
        var root = inInside.Group(inName).Size(420, StaffLook.Control);
        var dress = root.Inside().StaffEntry("Entry", inPlaceholder).Fill();
        dress.Field.Text.Wrap = dress.Field.EndsOnEscape = true;
        SayWhenFull(dress.Field);
        return root.Object.Add(new EditedText { Dress = dress, hint = inPlaceholder });
    }

    /// <summary>Shows a message when a typed or pasted text doesn't fit completely into the input field.</summary>
    internal static void SayWhenFull(InputField inField) => inField.OnFull += () =>
        Application.Need<EditorPopupsSystem>().Toast(string.Create(CultureInfo.InvariantCulture, $"Only {inField.Limit:N0} letters fit here"));

    /// <summary>Shows a text of this record.</summary>
    /// <param name="inKey">The text's key in the record's form.</param>
    public void Show(string inText, AppModel inRecord, string inKey)
    {
        (record, key) = (inRecord, inKey);
        Field.SetSilently(inText);
        Fit();
        ShowState();
    }

    /// <summary>Saves the typed text now. The input field keeps the focus.</summary>
    public void End() => Desk?.SaveTyped();

    protected override void OnCreated()
    {
        Field.OnChanged += text =>
        {
            OnTyped?.Invoke(text);
            if (record != null) Desk?.NoteTyping(record);
            Fit();
            ShowState();
            // Keeps the line that is being typed inside the window. The page only has its new height after the controls below have moved.
            if (Field.HasFocus) this.CallLater(nameof(ScrollView.Reveal), () => Object.GetUpwards<ScrollView>()?.Reveal(Rect), 0);
        };
        Field.OnFinished += _ => End();
        if (Desk is { } desk) desk.OnChanged += ShowState;
    }

    /// <summary>Sets the height that the text needs at the present width.</summary>
    public void Fit()
    {
        // An empty input field is aligned for its hint, which is English.
        var reading = new Reading(Field.Value.Length > 0 && Field.Text.Layout.RightToLeft);
        if (Dress.Reading != reading)
        {
            Dress.Reading = reading;
            PlaceVoice();
        }
        if (IsParagraph) Field.Text.Anchor = reading.Of(TextAnchor.UpperLeft);
        // Without the focus, the beginning of the text is shown.
        if (!Field.HasFocus) Field.Caret = 0;
        var lines = Field.Text.PreferredHeight / Line;
        // Line includes some space around the letters. Rounding the quotient down would cut the last line of a paragraph.
        var (wanted, most) = IsParagraph ? (MathF.Ceiling(lines), ParagraphLines) : (MathF.Round(lines), Lines);
        if (isFull != wanted > most)
        {
            isFull = !isFull;
            PlaceVoice();
        }
        var height = StaffLook.Control + (Math.Clamp(wanted, IsParagraph ? Lines : 1, most) - 1) * Line;
        if (MathF.Abs(height - Rect.Height) < 1) return;
        this.Height(height);
        Field.ShowAgain();
        OnGrown?.Invoke();
    }

    void PlaceVoice()
    {
        // A text that scrolls needs a larger distance from the frame.
        var above = IsParagraph || isFull ? 12 : 4;
        Field.Text.Object.Parent!.Get<CanvasGroup>()!.Fill(Dress.Reading, Margin, above, voice == null ? Margin : 62, above);
        if (voice == null) return;
        voice.At(Dress.Reading, Anchor.Right, -8);
        voice.Rect.Scale = new(Dress.Reading.Way, 1);
    }

    void ShowState()
    {
        var isRefused = record != null && Desk?.IsRefused(record, key) == true;
        if (isRefused != (note?.Object.Active == true))
        {
            note ??= BuildNote();
            note.Object.Active = isRefused;
            Dress.Fill(0, 0, isRefused ? NoteWidth : 0, 0);
            Fit();
        }
        Dress.Frame.Color = isRefused || IsNeeded ? StaffLook.WrongGround : Look.Paper;
        Dress.State = isRefused || IsNeeded ? EntryState.Wrong : EntryState.Plain;
        Field.Placeholder!.Value = IsNeeded ? "Text missing" : hint;
        Field.Placeholder.Color = IsNeeded ? Look.CoralLip : StaffLook.Off;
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
        if (Desk is { } desk) desk.OnChanged -= ShowState;
    }
}
