using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Fields;

/// <summary>The column with the fields of the open question. It is as high as its fields, so it can be part of a longer page.</summary>
public sealed class FieldsContainer : AppPanel
{
    const float Gap = 12;

    Button addFieldBtn = null!;
    Component? making;

    /// <summary>Used for questions in which only one switch may be on.</summary>
    public ToggleGroup ToggleGroup { get; private init; } = null!;

    /// <summary>Builds the column at the top of its parent, with the same width.</summary>
    public static FieldsContainer Build(Builder inInside)
    {
        var rows = inInside.Column("Fields", Gap).Edge(Anchor.Top, 0).Fitted(inWidth: false);
        var panel = rows.Object.Add(new FieldsContainer { ToggleGroup = rows.Object.Add<ToggleGroup>() });
        panel.addFieldBtn = rows.Inside().AddButton("Add a field", "Add one more").Edge(Anchor.Top, StaffLook.Control).Hidden();
        panel.addFieldBtn.OnClick += static () => Need<QuizFieldContainerSystem>().AddNewField();
        return panel;
    }

    /// <summary>Creates the place for a new field at the end, with a frame of its own.</summary>
    internal Component AttachField() => this.Inside().StaffPanel("Field").Edge(Anchor.Top, 0);

    /// <param name="inNext">The heading of the field that the button adds.</param>
    internal void Arrange(IReadOnlyList<QuizFieldBase> inFields, int inMost, FieldHeading? inNext)
    {
        for (var i = 0; i < inFields.Count; i++) inFields[i].Number = (i + 1).ToString();
        addFieldBtn.Name(inFields, inNext, inNext?.Title.StartsWith("Answers", StringComparison.Ordinal) == true ? "Add an answer" : "Add one more");
        addFieldBtn.ShowFull(inFields.Count >= inMost);
        var count = $"{inFields.Count} of {inMost}";
        FieldColumn.Arrange(this, inFields, addFieldBtn, 30, inCount: inFields.Count < inMost ? count : count + ", no more can be added");
    }

    /// <summary>Shows beside the first heading what is missing before the question can be played.</summary>
    internal void ShowMissing(string? inMissing)
    {
        if (Object.Children is not [{ Tag: FieldColumn.Heading } heading, ..]) return;
        heading.Find(PieceHolder.Word)?.Destroy();
        if (inMissing != null) PieceHolder.AddNote(heading.Inside(), inMissing, true, heading.Rect.Height).At(Anchor.Right);
    }

    /// <summary>Moves the focus to a new field, and scrolls so that the button for the next one is visible, too.</summary>
    internal void GoTo(QuizFieldBase inField)
    {
        Reveal((inField.parent?.AddButton ?? addFieldBtn).Rect, inField.Rect);
        inField.Object.GetAll<InputField>().FirstOrDefault()?.Focus();
    }

    void Reveal(params ReadOnlySpan<RectTransform> inPlaces)
    {
        var page = Object.GetUpwards<ScrollView>()!;
        page.Content.Object.Get<ColumnGroup>()!.Layout();
        foreach (var place in inPlaces) page.Reveal(place);
    }

    /// <summary>
    /// Called for the Enter key. It moves the focus to the next text of the page, and after
    /// the last answer it adds a new one, so that a question can be typed without the mouse.
    /// If no more can be added, the button below gets the focus: what is typed next must not change the last answer.
    /// </summary>
    internal void GoOn(EditedText inText)
    {
        var page = Object.GetUpwards<ScrollView>()!;
        var next = page.Content.Object.GetAll<EditedText>().SkipWhile(text => text != inText).Skip(1).FirstOrDefault(static text => text.Object.ActiveInTree);
        var field = inText.Object.GetUpwards<QuizFieldBase>();
        var isLast = field != null && next?.Object.IsWithin((field.parent ?? (Component)this).Object) != true;
        if (isLast && !string.IsNullOrWhiteSpace(inText.Field.Value) && field!.container.AddAfter(field)) return;
        if (next == null && field?.container.CanAddField == false && inText.Field.Value.Length > 0 && addFieldBtn.CanFocus)
        {
            page.Reveal(addFieldBtn.Rect);
            Host.Keyboard.Focus(addFieldBtn, inByKeyboard: true);
            return;
        }
        next ??= inText;
        page.Reveal(next.Rect);
        next.Field.Focus();
        next.Field.Caret = next.Field.Value.Length;
    }

    /// <summary>Shows or hides the button for new fields. It is hidden, for example, while the question gets another exercise kind.</summary>
    internal bool CanAdd { set => addFieldBtn.Object.Active = value; }

    /// <summary>Shows grey lines in place of the fields that the question will get with its new exercise kind.</summary>
    internal void ShowMaking(int inCount)
    {
        HideMaking();
        CanAdd = false;
        var panel = this.Inside().StaffPanel("Being made").Edge(Anchor.Top, 0);
        making = panel;
        var column = panel.Object.Add<ColumnGroup>();
        (column.Spacing, column.Padding, column.Alignment) = (FieldRow.Gap, new(0, 16, 0, 16), Anchor.Top);
        for (var i = 0; i < inCount; i++)
        {
            var row = FieldRow.Build(panel.Inside(), "Line", 16, 16);
            var number = row.Put(row.Inside().Box("Number", StaffLook.Page, 12).Size(StatusMark.Side, StatusMark.Side));
            number.Inside().Text("Label", (i + 1).ToString(), StaffLook.CaptionSize, 800, StaffLook.Off).Fill();
            row.Put(row.Inside().Box("Text", StaffLook.Page, StaffLook.Corner).Height(StaffLook.Control), inStretches: true);
            row.Put(row.Inside().Box("Remove", StaffLook.Page, StaffLook.Corner).Size(StaffLook.Control, StaffLook.Control));
            row.Arrange();
        }
        panel.Inside().StaffBusy("Busy").Width(200);
        panel.Fitted(inWidth: false);
    }

    internal void HideMaking()
    {
        making?.Object.Destroy();
        making = null;
    }

    /// <summary>Shows a message below the fields: the back-end has created none of them, or not all.</summary>
    internal void ShowFailure(Action inTryAgain)
    {
        Explain("The fields of this question could not be created", "Try again", "retry", inTryAgain);
        Reveal(making!.Rect);
    }

    /// <summary>Shows that this program doesn't know the exercise kind of the question, which may come from a newer version.</summary>
    internal void ShowUnknownTemplate(Action inChooseAnother)
    {
        OpenPanelImmediately();
        Explain("This program doesn’t know this template. A newer one may. Or choose another template.", "Choose", "swap", inChooseAnother);
    }

    void Explain(string inWord, string inLabel, string inGlyph, Action inHelp)
    {
        HideMaking();
        var panel = this.Inside().StaffPanel("Explanation").Edge(Anchor.Top, StaffLook.Control + 32);
        making = panel;
        var help = panel.Inside().StaffPush("Help", inLabel, inGlyph: inGlyph).At(Anchor.Right, -16);
        help.OnClick += inHelp;
        panel.Inside().Text("Word", inWord, StaffLook.TextSize, 700, Look.CoralLip, TextAnchor.MiddleLeft).Fill(24, 0, help.Rect.Width + 32, 0).Overflow = TextOverflow.Shrink;
    }
}
