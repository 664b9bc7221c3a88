/*
 * Builds the controls of the question form once, and places them again when its width or the
 * height of a text changes. Build fills the fields that OnCreated subscribes to, so they must be
 * set before that runs. Arrange then stacks the texts and the lower row from the top down and ends
 * with the form's height. It is called for a new width by OnLateUpdate, for a longer text through
 * OnGrown, and after a question is bound.
 */
using Norvel.Editor.Pickers;
using Norvel.Figure;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Chapter;

partial class QuestionForm
{
    const float Edge = 26, Caption = 41, Gap = 18, TemplateHeight = 72, RowGap = 28, MarksWidth = 72;

    Text templateCaption = null!, templateName = null!, timeAdvice = null!, successCaption = null!;
    InputDress timeEntry = null!;
    FontButton fontButton = null!;
    Image templateIcon = null!;
    PictureButton successIconButton = null!;
    VoiceButton audioMainQuestion = null!, audioSubQuestion = null!, audioSuccessButton = null!;
    RowGroup bottom = null!;
    /// <summary>
    /// The width that Arrange last worked with. OnLateUpdate compares it with the current one, so
    /// the form is not laid out again in every frame.
    /// </summary>
    float arrangedFor;
    /// <summary>
    /// Stands in the order of the parts in ShowSituation, which colours the marks by index; a part
    /// added there needs a mark here.
    /// </summary>
    readonly List<Box> situationMarks = [];

    internal static QuestionForm Build(Builder inInside)
    {
        // The height of 405 only lasts until Arrange sets the real one.
        var form = inInside.StaffPanel("Form").Edge(Anchor.Top, 405).Object.Add<QuestionForm>();
        var inside = form.Inside();
        form.BuildTemplate(inside);
        // Has the same height and the same distance of 22 from the top as the template button, so
        // both stand in one line.
        form.BuildTop(inside.Row("Settings", RowGap, Anchor.Right).Edge(Anchor.Top, TemplateHeight, Edge, Edge, 22).Inside());
        form.mainQuestion = EditedText.Build(inside, "Main question", "What pupils have to do").Labelled("Main question");
        form.subQuestion = EditedText.Build(inside, "Sub question", "Second line, if it needs one").Labelled("Sub question");
        form.successMessage = EditedText.Build(inside, "Success message", "Message after a right answer").Labelled("Success message");
        (form.audioMainQuestion, form.audioSubQuestion, form.audioSuccessButton) = (form.mainQuestion.AddVoice(), form.subQuestion.AddVoice(), form.successMessage.AddVoice());
        // Only the success message can have a font of its own.
        form.fontButton = FontButton.Build(inside, "Font", "");
        form.BuildBottom(inside);
        return form;
    }

    void BuildTemplate(Builder inInside)
    {
        templateBtn = inInside.Push("Template", "", StaffLook.Quiet, StaffLook.Size(TemplateHeight)).At(Anchor.UpperLeft, Edge, -22);
        var inside = templateBtn.Dress().Content.Inside();
        templateIcon = inside.Image("Picture").At(Anchor.Left, 12).Size(44, 44).Untouchable();
        templateCaption = inside.Text("Caption", "Template", StaffLook.CaptionSize, 600, Look.InkSoft, TextAnchor.MiddleLeft).At(Anchor.UpperLeft, 70, -6).Size(200, 28);
        // Has no width yet; ShowTemplateName sets it for each name.
        templateName = inside.Text("Name", "", StaffLook.TextSize, 800, Look.Ink, TextAnchor.MiddleLeft).At(Anchor.UpperLeft, 70, -29).Size(0, 36);
        inside.Image("Exchange", inInside.Host.Pictures.Glyph("swap", Look.Lagoon)).At(Anchor.Right, -18).Size(28, 28).Untouchable();
    }

    void BuildTop(Builder inRow)
    {
        useMathExpressionsToggle = Switch(inRow, "Maths text, such as (1/2)");
        isAutoPlay = Switch(inRow, "Auto play");
        situationBtn = inRow.StaffPush("Situation", "Situation", inGlyph: "book");
        var dress = situationBtn.Dress();
        // Leaves room behind the label for the marks that show what the situation contains.
        situationBtn.Width(situationBtn.Rect.Width + MarksWidth);
        // Moves both by 36, half of the added 72, so that centred content leaves the whole extra
        // room on its right.
        foreach (var part in (Component[])[dress.Label!, dress.Picture!]) part.Rect.AnchoredPosition -= new System.Numerics.Vector2(MarksWidth / 2, 0);
        // Runs from left to right: the marks lie 71, 54, 37 and 20 from the right edge, which
        // leaves 5 between squares of 12.
        for (var i = 0; i < 4; i++)
            situationMarks.Add(situationBtn.Inside().Box("Part", StaffLook.Frame, 6).At(Anchor.Right, -20 - (3 - i) * 17).Size(12, 12).Untouchable());
    }

    /// <summary>
    /// The group gets its width from the measured label, because the row needs a size to line it
    /// up: a label of 200 makes a group of 284.
    /// </summary>
    static Toggle Switch(Builder inInside, string inText)
    {
        var group = inInside.Group(inText);
        var toggle = group.Inside().StaffSwitch(inText).At(Anchor.Left);
        var label = group.Inside().Text("Label", inText, StaffLook.TextSize, 500, Look.Ink, TextAnchor.MiddleLeft).At(Anchor.Left, 84);
        group.Size(84 + label.PreferredWidth, StaffLook.Control);
        label.Size(label.PreferredWidth + 1, 48);
        return toggle;
    }

    void BuildBottom(Builder inInside)
    {
        bottom = inInside.Row("More", 12).Edge(Anchor.Top, StaffLook.Control, Edge, Edge);
        var inside = bottom.Inside();
        Word(inside, "Language");
        mlDropDown = MLDropDown.Build(inside, "Language").Size(190, StaffLook.Control);
        // The row already keeps 12 between its parts, so 16 more separates this pair from the
        // language by RowGap, 28.
        Word(inside, "Timer", RowGap - 12);
        timeEntry = inside.StaffEntry("Timer").Size(130, StaffLook.Control);
        time = timeEntry.Field;
        time.Content = InputContent.WholeNumber;
        time.Limit = 5;
        time.EndsOnEscape = true;
        timeEntry.Inside().Text("Unit", "s", StaffLook.TextSize, 500, StaffLook.Off, TextAnchor.MiddleRight).Fill(0, 0, 20, 0);
        // Stays hidden until MarkTime reports a number that can't be used.
        timeAdvice = Word(inside, $"{QuestionModel.LeastTime} to {QuestionModel.MostTime}, or 0").Hidden();
        timeAdvice.Color = Look.CoralLip;
        successCaption = Word(inside, "Success picture", RowGap - 12);
        successIconButton = PictureButton.Build(inside, "Success picture", 0);
        // Belongs to the form and not to the row, so Arrange has to place it at the row's height
        // itself.
        additionalDataButton = inInside.StaffPush("Reset layout", "Reset layout", inGlyph: "retry");
    }

    /// <summary>
    /// The text is aligned to the right, so the extra width of inBefore appears as space in front
    /// of it.
    /// </summary>
    static Text Word(Builder inInside, string inText, float inBefore = 0)
    {
        var word = inInside.Text("Caption", inText, StaffLook.CaptionSize, 600, Look.InkSoft, TextAnchor.MiddleRight);
        return word.Size(word.PreferredWidth + 1 + inBefore, 40);
    }

    protected override void OnLateUpdate()
    {
        // Arrange has to come before Fit, because it gives the texts the new widths in which their
        // lines are counted.
        if (MathF.Abs(Rect.Width - arrangedFor) < 0.5f) return;
        Arrange();
        // At another width, the texts may need more or fewer lines.
        foreach (var text in (EditedText[])[mainQuestion, subQuestion, successMessage]) text.Fit();
    }

    /// <summary>Places the controls below each other, because a longer text moves down all that follows it.</summary>
    void Arrange()
    {
        var width = arrangedFor = Rect.Width;
        // At a width of 1000, half is 466: the sub question ends at 492 and the success message
        // starts at 508. The font button takes its room from the message's half.
        var half = (width - 2 * Edge - 16) / 2;
        // Counts downwards from the top and starts at 139; At takes it negated, Edge as it is.
        var y = 22 + TemplateHeight + Caption + 4;
        mainQuestion.At(Anchor.UpperLeft, Edge, -y).Width(width - 2 * Edge);
        y += mainQuestion.Rect.Height + Caption;
        subQuestion.At(Anchor.UpperLeft, Edge, -y).Width(half);
        fontButton.At(Anchor.UpperRight, -Edge, -y);
        successMessage.At(Anchor.UpperRight, -Edge - StaffLook.Control - 12, -y).Width(half - StaffLook.Control - 12);
        // The taller of the two texts decides where the lower row starts, so neither can run into
        // it.
        y += MathF.Max(subQuestion.Rect.Height, successMessage.Rect.Height) + Gap;
        bottom.Edge(Anchor.Top, StaffLook.Control, Edge, Edge, y);
        additionalDataButton.At(Anchor.UpperRight, -Edge, -y);
        Rect.Height = y + StaffLook.Control + Edge;
    }

    void ShowTemplateName(string inName)
    {
        templateName.Value = inName;
        var width = MathF.Min(templateName.PreferredWidth + 1, 420);
        templateName.Width(width);
        templateName.Overflow = TextOverflow.Shrink;
        // 70 is where the texts start, and 62 keeps room for the exchange picture. A name of 151
        // gives 283, unless the caption is wider; names above 420 shrink instead.
        templateBtn.Width(70 + MathF.Max(width, templateCaption.PreferredWidth) + 62);
    }
}
