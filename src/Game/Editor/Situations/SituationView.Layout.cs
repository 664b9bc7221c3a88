/*
 * Builds the form of the situation dialog and keeps its look in step with what is entered. Build
 * creates the fields at the left, the picture and voice column at the right and the buttons at the
 * foot, while Initialize in the other half of the class connects most of their events. After that,
 * ShowState is the one place that derives the enabled buttons, the picture and the message from
 * the model and the form. ShowWaiting locks and unlocks the form around a request.
 */
using System.Numerics;
using Norvel.App;
using Norvel.Editor.Pickers;
using Norvel.Exercises;
using Norvel.Ui;
using Norvel.Ui.Staff;
using SkiaSharp;

namespace Norvel.Editor.Situations;

partial class SituationView
{
    /// <summary>
    /// The right column is stacked by these numbers: the picture ends at 132 + 270 = 402, and the
    /// button below it starts at 423.
    /// </summary>
    const float Width = 1500, Height = 860, Side = 460, Between = 36, FieldsTop = 132, TextTop = 250, PictureHeight = 270, Foot = 24, FootHeight = 68;

    static readonly SKColor emptyGround = new(0xFFF4F6FB);

    CanvasGroup form = null!;
    PictureFrame picture = null!;
    Box plate = null!;
    Component noPicture = null!, exchange = null!;
    StaffBusy busy = null!;

    public InputDress situationTitle = null!, inputField = null!;
    public Toggle isMathematicalToggle = null!, isTextToggle = null!;
    public Button selectImage = null!, previewBtn = null!, selectSituationBtn = null!, clearButton = null!, saveButton = null!, deleteSituationBtn = null!;
    public VoiceButton selectAudio = null!;

    public static SituationView Build(Builder inScene)
    {
        // The fields get what the margins, the side column and the gap leave over: 1500 - 460 - 36
        // = 1004, less two times Edge.
        const float Wide = Width - 2 * Edge - Side - Between;
        var view = inScene.StaffDialog<SituationView>("Situation", "Situation", Width, Height, 8);
        // All inputs and foot buttons go into this group, so that ShowWaiting can lock them
        // together.
        view.form = view.Card.Inside().Group("Form").Fill();
        var inside = view.form.Inside();
        view.situationTitle = Entry(inside.StaffEntry("Situation title", "Name of the story or picture")).Size(Wide, 72).At(Anchor.UpperLeft, Edge, -FieldsTop).Labelled("Title");
        view.inputField = Entry(inside.StaffEntry("Situation text", "What the pupil can read while answering"), true).Size(Wide, 430).At(Anchor.UpperLeft, Edge, -TextTop).Labelled("Text");
        view.isMathematicalToggle = Switch(inside, "Situation maths", "Maths text, such as (1/2)", Edge);
        view.isTextToggle = Switch(inside, "Picture at the side", "Picture at the side", Edge + 440);
        view.BuildSide(inside);
        view.BuildFoot(inside);
        // The cross is added to the dialog and not to the form, so it can still be pressed while
        // the form is locked.
        view.Cross(view.AskToClose);
        return view;
    }

    /// <summary>Sets up an input field that is aligned for the direction of its text.</summary>
    internal static InputDress Entry(InputDress inEntry, bool inIsLong = false)
    {
        var field = inEntry.Field;
        field.EndsOnEscape = true;
        EditedText.SayWhenFull(field);
        field.Text.Size = field.Placeholder!.Size = 30;
        if (inIsLong)
        {
            field.MultiLine = field.Text.Wrap = true;
            field.Text.Object.Parent!.Get<CanvasGroup>()!.Fill(24, 16, 24, 16);
        }
        // An empty field is read from left to right, whatever the text before it was. With text,
        // the direction follows the layout, and a long field also moves its text and placeholder
        // to the matching upper corner.
        void Arrange()
        {
            inEntry.Reading = new(field.Value.Length > 0 && field.Text.Layout.RightToLeft);
            if (inIsLong) field.Text.Anchor = field.Placeholder.Anchor = inEntry.Reading.Of(TextAnchor.UpperLeft);
        }
        field.OnChanged += _ => Arrange();
        // Sets the direction once for the empty field, since OnChanged has not been raised yet.
        Arrange();
        return inEntry;
    }

    /// <summary>
    /// Places a switch with its words beside it. The words span 84 to 384 from inX, so they end
    /// before the second switch, which is 440 further right than the first.
    /// </summary>
    static Toggle Switch(Builder inInside, string inName, string inText, float inX)
    {
        const float Top = 700;
        var toggle = inInside.StaffSwitch(inName).At(Anchor.UpperLeft, inX, -Top);
        inInside.Text(inName + " word", inText, StaffLook.TextSize, 500, Look.Ink, TextAnchor.MiddleLeft).Size(300, 40).At(Anchor.UpperLeft, inX + 84, -Top);
        return toggle;
    }

    void BuildSide(Builder inInside)
    {
        plate = inInside.Box("Situation picture", emptyGround, StaffLook.Corner).Size(Side, PictureHeight).At(Anchor.UpperRight, -Edge, -FieldsTop).Labelled("Picture");
        noPicture = plate.Inside().Group("No picture").Fill();
        noPicture.Inside().Image("Glyph", Host.Pictures.Glyph("image", StaffLook.Off)).At(Anchor.Center, 0, 20).Size(56, 56).Untouchable();
        noPicture.Inside().Text("Word", "No picture yet", StaffLook.CaptionSize + 2, 600, Look.InkSoft).At(Anchor.Center, 0, -34).Size(Side, 36);
        picture = PictureFrame.Build(plate.Inside()).At(Anchor.Center);
        selectImage = Push("Choose picture", "Choose a picture", "image", StaffLook.Outline, 423);
        // lastSelectedIcon is read at the press, so the picker starts from the current picture.
        selectImage.OnClick += () => Need<SelectIconDialogSystem>().OpenChaptersIconsDialog(this, lastSelectedIcon);
        var voice = Push("Choose voice", "Choose a voice", "sound", null, 533).Labelled("Voice");
        (voice.Dress().Label!.Overflow, voice.Dress().Label!.Wrap) = (TextOverflow.Ellipsis, false);
        // ShowVoice sets this image, so it is created before that callback is handed to the voice
        // button.
        exchange = voice.Inside().Image("Exchange", Host.Pictures.Glyph("swap", Look.Lagoon)).At(Anchor.Right, -22).Size(30, 30).Untouchable();
        selectAudio = VoiceButton.On(voice, hasClip => ShowVoice(voice, hasClip));
        // Passed as a function, so the voice button gets the text as it is when it asks, including
        // unsaved typing.
        selectAudio.Words = () => inputField.Field.Value;
        previewBtn = Push("Preview situation", "Preview", "eye", null, 681);

        Button Push(string inName, string inText, string inGlyph, ButtonLook? inLook, float inTop)
        {
            var button = inInside.StaffPush(inName, inText, inLook, inGlyph).Size(Side, StaffLook.Control).At(Anchor.UpperRight, -Edge, -inTop);
            button.Dress().ShowGlyph(inGlyph, inSize: 34, inReading: new(FromRight: false));
            return button;
        }
    }

    void BuildFoot(Builder inInside)
    {
        deleteSituationBtn = inInside.StaffPush("Delete situation", "Delete", StaffLook.White with { Text = Look.CoralLip }, "trash").Height(FootHeight).At(Anchor.LowerLeft, Edge, Foot);
        // The buttons at the left follow each other by their measured widths, so a longer word on
        // "Delete" moves "Clear" and the busy lamps along.
        clearButton = inInside.StaffPush("Clear situation", "Clear", inGlyph: "erase").Height(FootHeight).At(Anchor.LowerLeft, Edge + deleteSituationBtn.Rect.Width + 16, Foot);
        saveButton = inInside.StaffPush("Save situation", "Save", StaffLook.Next, "check").Size(180, FootHeight).At(Anchor.LowerRight, -Edge, Foot);
        // 196 is the width of "Save", 180, and a gap of 16.
        selectSituationBtn = inInside.StaffPush("Copy from this chapter", "Copy from this chapter", inGlyph: "book").Height(FootHeight).At(Anchor.LowerRight, -Edge - 196, Foot);
        // The lamps are 44 high and the buttons 68, so raising them by 12 puts both on the same
        // middle line.
        busy = inInside.StaffBusy("Saving situation").At(Anchor.LowerLeft, clearButton.Rect.AnchoredPosition.X + clearButton.Rect.Width + 24, Foot + 12).Hidden();
    }

    /// <summary>Shows the name of the chosen voice clip on the button.</summary>
    void ShowVoice(Button inButton, bool inHasClip)
    {
        var dress = inButton.Dress();
        dress.Colours = inHasClip ? StaffLook.Outline : StaffLook.White;
        // The clip may be missing from the list or have no name. The button then says "Change",
        // which still shows that a voice is chosen.
        var name = inHasClip ? Application.GetDataModel()!.audioModelHolder.AudioClips.Find(clip => clip.id == selectAudio.GetCurrentAudio)?.name : null;
        exchange.Object.Active = inHasClip;
        dress.Label!.Value = !inHasClip ? "Choose a voice" : string.IsNullOrEmpty(name) ? "Change" : name;
        dress.Label.Anchor = inHasClip ? TextAnchor.MiddleLeft : TextAnchor.MiddleCenter;
        dress.ShowGlyph("sound", inSize: 34, inReading: new(FromRight: false));
        if (!inHasClip) return;
        dress.Picture!.At(Anchor.Left, 22);
        // The 70 at both sides keeps a long name clear of the glyphs. The exchange glyph at the
        // right needs 22 + 30 = 52.
        dress.Label.Fill(70, 0, 70, 0);
    }

    void ShowState()
    {
        // Show tells whether a picture could be shown, which is not the same as an icon being
        // chosen. If its file isn't there yet, the empty plate stays while the button already says
        // "Change"; ShowFiles calls this method again later.
        var hasPicture = picture.Show(lastSelectedIcon, new Vector2(Side, PictureHeight));
        noPicture.Object.Active = !hasPicture;
        (plate.Border, plate.BorderColor, plate.Dash) = hasPicture ? (0, default, 0) : (2, StaffLook.Frame, 8);
        selectImage.Dress().Label!.Value = lastSelectedIcon > 0 ? "Change" : "Choose a picture";
        selectImage.Dress().ShowGlyph("image", inSize: 34, inReading: new(FromRight: false));
        // A stored situation can be saved once it differs, even if it was emptied, because Save
        // then asks about deleting it. A new one must be complete: with a picture but no title,
        // Lacking has a message and the button stays off.
        saveButton.Interactable = model.id > 0 ? IsChanged : HoldsSomething && Lacking == null;
        Explain(Lacking ?? news);
        deleteSituationBtn.Interactable = model.id > 0;
        // "Clear" empties only the title and the text, so a picture or voice alone doesn't enable
        // it.
        clearButton.Interactable = HasWords;
        // The preview shows model and not the form, so model decides here.
        previewBtn.Interactable = model.IsValid;
    }

    /// <summary>Locks the form while a response is awaited. Only the cross that closes the dialog still works.</summary>
    void ShowWaiting(bool inIsWaiting)
    {
        // AskToClose and Leave read this flag: while it is set, the dialog closes without a
        // question and the draft is kept.
        isWaiting = inIsWaiting;
        busy.Object.Active = inIsWaiting;
        form.LetPress(!inIsWaiting);
    }
}
