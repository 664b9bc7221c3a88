/*
 * Builds the visible line of one field and connects its controls to the record. Build creates the
 * line with its status mark, Lay sends each part through Put to the method that makes its control,
 * and the remove button comes last. A control starts with the record's value; its callback writes
 * the new value into the record first and only then checks, saves or reports it. CheckData in the
 * other half of the class later refreshes these controls through ShowGoing and ShowMissing, so
 * Build has to run before it.
 */
using Norvel.Editor.Pickers;
using Norvel.Exercises.Pieces;
using Norvel.Ui;
using Norvel.Ui.Staff;
using SkiaSharp;

namespace Norvel.Editor.Fields;

// The controls that a field can contain.
partial class QuizFieldBase
{
    protected const float Edge = 16;
    /// <summary>The room for the field's number and for the mark on its corner.</summary>
    protected const float NumberRoom = StatusMark.Side + 20;

    FieldRow row = null!;
    StatusMark statusMark = null!;
    /// <summary>
    /// These stay null when the field has no such part or when Put skips it, so later access has to
    /// be null-conditional.
    /// </summary>
    EditedText? textA, textB;
    PictureButton? pictureA, pictureB;
    VoiceButton? voiceA;
    /// <summary>
    /// The cover that hides the controls during a deletion; null at other times, which ShowGoing
    /// uses as its state.
    /// </summary>
    Component? going;

    /// <summary>
    /// The number is kept only in the status mark, so it can't be set before Build.
    /// </summary>
    public string Number { set => statusMark.Number = value; }

    /// <summary>Whether the field is inside another one. It then has no frame of its own.</summary>
    bool IsInside => parent != null;
    SKColor Ground => IsInside ? Look.Paper : StaffLook.Page;

    /// <summary>The field's line, to which <see cref="Lay"/> adds its controls.</summary>
    protected FieldRow Row => row;

    void Build(FieldHeading inHeading)
    {
        var column = Object.Add<ColumnGroup>();
        column.Spacing = FieldRow.Gap;
        if (!IsInside) column.Padding = new(0, Edge, 0, Edge);
        var edge = IsInside ? 0 : Edge;
        row = FieldRow.Build(this.Inside(), "Line", edge + NumberRoom, edge);
        // The negative offset moves the mark out of the line into the room kept free on its left.
        // Half the height difference centres it on a control of normal height.
        statusMark = StatusMark.Build(row.Inside(), Ground).At(Anchor.UpperLeft, -NumberRoom, (StatusMark.Side - StaffLook.Control) / 2);
        Lay(inHeading);
        var bin = row.Put(row.Inside().StaffTool("Remove", "trash", StaffLook.Remove with { Face = Ground }));
        bin.OnClick += AskToRemoveField;
        row.Arrange();
        this.Fitted(inWidth: false);
    }

    /// <summary>
    /// OrderBy is stable, so parts of equal rank keep their declared order. Outside an answer,
    /// Switch, TextA, VoiceA becomes TextA, Switch, VoiceA; in an answer, all rank 0 and nothing
    /// moves.
    /// </summary>
    protected virtual void Lay(FieldHeading inHeading)
    {
        // A switch for right and wrong comes first. Any other switch follows the text or picture that it refers to.
        foreach (var part in parts.OrderBy(part => inHeading.IsAnswer ? 0 : part switch
        {
            FieldPart.VoiceA => 2,
            FieldPart.Switch => 1,
            _ => 0,
        })) Put(part, inHeading);
    }

    void Put(FieldPart inPart, FieldHeading inHeading)
    {
        switch (inPart)
        {
            // If the guard doesn't hold, the voice part goes on to its own case below.
            case FieldPart.VoiceA or FieldPart.VoiceB when inHeading.IsSilent: break;
            case FieldPart.Font when !inHeading.HasFont: break;
            case FieldPart.TextA or FieldPart.Paragraph: textA = Text("Text", nameof(model.textA), model.textA, text => model.textA = text, inPart == FieldPart.Paragraph); break;
            case FieldPart.TextB: textB = Text("Text B", nameof(model.textB), model.textB, text => model.textB = text); break;
            // The picture gets extra room only as the last part of an answer, where the declared
            // order is also the order on screen.
            case FieldPart.PictureA: pictureA = Picture("Picture", model.iconA, icon => model.iconA = icon, QuizFieldEvents.OnSpriteAChanged, parts[^1] == inPart && inHeading.IsAnswer); break;
            case FieldPart.PictureB: pictureB = Picture("Picture B", model.iconB, icon => model.iconB = icon, QuizFieldEvents.OnSpriteBChanged, false); break;
            // The words are passed as a function because the text can change after the button is
            // built.
            case FieldPart.VoiceA: voiceA = Voice("Voice", () => model.textA, model.textAVocal, clip => model.textAVocal = clip); break;
            case FieldPart.VoiceB: Voice("Voice B", () => model.textB, model.textBVocal, clip => model.textBVocal = clip); break;
            case FieldPart.Switch: if (!inHeading.HidesSwitch) Switch(inHeading); break;
            case FieldPart.Font: TakeFont(FontButton.Build(row.Inside(), "Font", model.fontFamily)); break;
            case FieldPart.FontName: TakeFont(FontButton.BuildNamed(row.Inside(), "Font", model.fontFamily, row.Arrange)); break;
            case FieldPart.Column: Columns(); break;
            // A new FieldPart needs a case here, or building a field with it fails.
            default: throw new InvalidOperationException($"Nothing says here how the part {inPart} looks");
        }
    }

    EditedText Text(string inName, string inKey, string inValue, Action<string> inWrite, bool inIsParagraph = false)
    {
        var text = row.Put(EditedText.Build(row.Inside(), inName, heading.Hint), inStretches: true);
        text.IsParagraph = inIsParagraph;
        text.Show(inValue, model, inKey);
        text.OnGrown += row.Arrange;
        text.OnTyped += value =>
        {
            // The record has to be written first, because CheckData reads it to find what is
            // missing.
            inWrite(value);
            CheckData();
        };
        text.Field.OnSubmitted += _ => Need<FieldsContainer>().GoOn(text);
        return text;
    }

    PictureButton Picture(string inName, int inIcon, Action<int> inWrite, QuizFieldEvents inEvent, bool inHasRoom)
    {
        var picture = row.Put(PictureButton.Build(row.Inside(), inName, inIcon, inHasRoom, parts.Length == 1));
        picture.OnChosen += icon =>
        {
            inWrite(icon);
            ReportChange(inEvent, icon);
        };
        return picture;
    }

    void Switch(FieldHeading inHeading)
    {
        var toggle = row.Put(row.Inside().StaffSwitch("Switch", model.toggleA));
        var word = row.Put(row.Inside().Text("Word", "", StaffLook.CaptionSize, 700, Look.InkSoft, TextAnchor.MiddleLeft));
        // The width fits the longer of the switch's two texts, so that nothing moves when the switch is pressed.
        var width = 0f;
        // Both texts are set in turn just to measure them; Show then puts the right one back.
        foreach (var said in (string[])[inHeading.WordFor(!model.toggleA), inHeading.WordFor(model.toggleA)])
        {
            word.Value = said;
            width = MathF.Max(width, word.PreferredWidth + 2);
        }
        word.Size(width, StaffLook.Control);
        void Show(bool inIsOn)
        {
            word.Value = inHeading.WordFor(inIsOn);
            word.Color = inIsOn ? Look.LeafLip : Look.InkSoft;
        }
        Show(model.toggleA);
        toggle.OnShown += Show;
        // OnShown only updates the word, while this handler changes the record and reports it.
        toggle.OnChanged += isOn =>
        {
            model.toggleA = isOn;
            ReportChange(QuizFieldEvents.OnToggleAChanged, isOn);
        };
        // Only answers join the group, and only if the container has one.
        if (inHeading.IsAnswer && container.ToggleGroup is { } group) toggle.Group = group;
    }

    VoiceButton Voice(string inName, Func<string> inWords, int inClip, Action<int> inWrite)
    {
        var voice = row.Put(VoiceButton.Build(row.Inside(), inName, inClip));
        voice.Words = inWords;
        voice.OnChosen += clip =>
        {
            inWrite(clip);
            // No event is reported for a voice, so saving and both status updates are done here.
            UpdateDataBase();
            CheckData();
            container.UpdateQuestionStatusMark();
        };
        return voice;
    }

    /// <summary>
    /// A font doesn't count towards completeness, so it is saved without a new check.
    /// </summary>
    void TakeFont(FontButton inButton) => row.Put(inButton).OnChosen += font =>
    {
        model.fontFamily = font;
        UpdateDataBase();
    };

    /// <summary>Lets the author choose the column to which the picture belongs.</summary>
    void Columns()
    {
        var choice = row.Put(ChoiceRow.Build(row.Inside(), "Column", "1", "2"));
        // If the record names no column, none is chosen.
        choice.Chosen = ColSelect1ImageBlock.ColumnOf(model) - 1;
        choice.OnChosen += place =>
        {
            // Places count from 0 but columns from 1, and the column is stored as text: place 1
            // writes "2" into textA.
            model.textA = place == 0 ? "1" : "2";
            ReportChange(QuizFieldEvents.OnTextAChanged, model.textA);
        };
    }

    /// <summary>Locks the field while the back-end is deleting it, and shows a busy indicator in place of its controls.</summary>
    void ShowGoing(bool inIsGoing)
    {
        // CheckData calls this each time, so without this return a second cover would be built
        // over the first.
        if (inIsGoing == (going != null)) return;
        (Get<CanvasGroup>() ?? Object.Add<CanvasGroup>()).Interactable = !inIsGoing;
        going?.Object.Destroy();
        going = inIsGoing ? row.Inside().Box("Going", IsInside ? StaffLook.Page : Look.Paper).Fill() : null;
        going?.Inside().StaffBusy("Busy", "Deleting").At(Anchor.Left, Edge);
    }

    void ShowMissing(QuizFieldDataType inMissing)
    {
        textA?.IsNeeded = inMissing.HasFlag(QuizFieldDataType.TextA);
        textB?.IsNeeded = inMissing.HasFlag(QuizFieldDataType.TextB);
        voiceA?.IsMissing = inMissing.HasFlag(QuizFieldDataType.VoiceA);
        // Whether a voice can be chosen may depend on the switch, so this is worked out again at
        // each check.
        voiceA?.Get<Button>()!.Interactable = heading.IsHeard(model.toggleA);
        pictureA?.IsMissing = inMissing.HasFlag(QuizFieldDataType.SpriteA);
        pictureB?.IsMissing = inMissing.HasFlag(QuizFieldDataType.SpriteB);
    }
}
