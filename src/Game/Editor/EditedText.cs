using System.Globalization;
using Norvel.App;
using Norvel.Editor.Pickers;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor;

/// <summary>
/// A text that authors change. It wraps and grows up to three lines, reads in the direction of its letters, and says so when a
/// change could not be saved. Its record has each letter at once, and the <see cref="SavingDesk"/> saves it when the typing rests.
/// </summary>
public sealed class EditedText : Component, IReadsWithChapter
{
    const float Margin = 20, Lines = 3, ParagraphLines = 8, Line = StaffLook.TextSize * 1.35f, NoteWidth = 342, VoiceSide = 48;

    bool isFull;
    AppModel? record;
    CanvasGroup? note;
    VoiceButton? voice;
    string hint = "", early = "";

    public InputDress Dress { get; private init; } = null!;
    public InputField Field => Dress.Field;

    /// <summary>The text is marked as missing: the record can't do without it.</summary>
    public bool IsNeeded { get; set { field = value; ShowState(); } }

    /// <summary>Several lines from the start; Enter begins a new one.</summary>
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

    /// <summary>A button at the end of the text chooses who speaks it.</summary>
    public VoiceButton AddVoice()
    {
        var button = Dress.Inside().Button("Voice", default, 10).Size(VoiceSide, VoiceSide);
        var glyph = button.Inside().Image("Glyph").Size(30, 30).Untouchable();
        voice = VoiceButton.On(button, hasClip => glyph.Picture = Host.Pictures.Glyph("sound", hasClip ? Look.Lagoon : StaffLook.Off));
        PlaceVoice();
        return voice;
    }

    /// <summary>With every letter: whoever listens writes it into the record.</summary>
    public event Action<string>? OnTyped;

    /// <summary>The text needs more or fewer lines than before.</summary>
    public event Action? OnGrown;

    // Texts are made with their scene, before that has any systems of its own.
    static SavingDesk? Desk => PermanentController.GetSystem<SavingDesk>();

    public static EditedText Build(Builder inInside, string inName, string inPlaceholder)
    {
        var root = inInside.Group(inName).Size(420, StaffLook.Control);
        var dress = root.Inside().StaffEntry("Entry", inPlaceholder).Fill();
        dress.Field.Text.Wrap = dress.Field.EndsOnEscape = true;
        SayWhenFull(dress.Field);
        return root.Object.Add(new EditedText { Dress = dress, hint = inPlaceholder });
    }

    /// <summary>Who pastes a whole book hears that only its beginning is there.</summary>
    internal static void SayWhenFull(InputField inField) => inField.OnFull += () =>
        Application.Need<EditorPopupsSystem>().Toast(string.Create(CultureInfo.InvariantCulture, $"Only {inField.Limit:N0} letters fit here"));

    /// <summary>Shows a text of this record.</summary>
    public void Show(string inText, AppModel inRecord)
    {
        (record, early) = (inRecord, inText);
        Field.SetSilently(inText);
        Fit();
        ShowState();
    }

    /// <summary>Ends the edit now; the keyboard stays where it is.</summary>
    public void End() => Desk?.SaveTyped();

    protected override void OnCreated()
    {
        Field.OnChanged += text =>
        {
            OnTyped?.Invoke(text);
            if (record?.GetId() > 0) Desk?.Note(record, Name);
            else if (record != null) KeepEarly(text);
            Fit();
            ShowState();
            // Nobody writes below the edge of the window. The page is longer once all below has moved on.
            if (Field.HasFocus) this.CallLater(nameof(ScrollView.Reveal), () => Object.GetUpwards<ScrollView>()?.Reveal(Rect), 0);
        };
        Field.OnFinished += _ => End();
        if (Desk is { } desk) desk.OnChanged += ShowState;
    }

    /// <summary>The back-end doesn't have the record yet. Should it never come, its author is offered the words.</summary>
    void KeepEarly(string inText)
    {
        LostWords.Drop([early]);
        LostWords.Add([early = inText]);
    }

    /// <summary>Takes the height that the text needs at the present width.</summary>
    public void Fit()
    {
        // An empty field shows its hint as it was written.
        var reading = new Reading(Field.Value.Length > 0 && Field.Text.Layout.RightToLeft);
        if (Dress.Reading != reading)
        {
            Dress.Reading = reading;
            PlaceVoice();
        }
        if (IsParagraph) Field.Text.Anchor = reading.Of(TextAnchor.UpperLeft);
        // Of a text that nobody works on the beginning is shown.
        if (!Field.HasFocus) Field.Caret = 0;
        var (wanted, most) = (MathF.Round(Field.Text.PreferredHeight / Line), IsParagraph ? ParagraphLines : Lines);
        if (isFull != wanted > most)
        {
            isFull = !isFull;
            PlaceVoice();
        }
        var lines = Math.Clamp(wanted, IsParagraph ? Lines : 1, most);
        var height = StaffLook.Control + (lines - 1) * Line;
        if (MathF.Abs(height - Rect.Height) < 1) return;
        this.Height(height);
        Field.ShowAgain();
        OnGrown?.Invoke();
    }

    void PlaceVoice()
    {
        // Lines that scroll keep clear of the frame.
        var above = IsParagraph || isFull ? 12 : 4;
        Field.Text.Object.Parent!.Get<CanvasGroup>()!.Fill(Dress.Reading, Margin, above, voice == null ? Margin : 62, above);
        if (voice == null) return;
        voice.At(Dress.Reading, Anchor.Right, -8);
        voice.Rect.Scale = new(Dress.Reading.Way, 1);
    }

    void ShowState()
    {
        // Of the texts of one record only those say it that were changed since the back-end had it last.
        var isRefused = record != null && Desk is { } desk && desk.IsRefused(record) && desk.IsUnsaved(record, Name);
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
