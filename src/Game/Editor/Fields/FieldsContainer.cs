using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Fields;

/// <summary>The fields of the question being written, one below the other. It is as high as they are, so it can lie in a longer page.</summary>
public sealed class FieldsContainer : AppPanel
{
    const float Gap = 12;

    Button addFieldBtn = null!;
    Component? making;

    /// <summary>Takes what is typed while the back-end still has to make the fields.</summary>
    internal EditedText? Early { get; private set; }

    /// <summary>For questions of which only one switch may be on.</summary>
    public ToggleGroup ToggleGroup { get; private init; } = null!;

    /// <summary>As wide as what it is put into; hangs from its top.</summary>
    public static FieldsContainer Build(Builder inInside)
    {
        var rows = inInside.Column("Fields", Gap).Edge(Anchor.Top, 0).Fitted(inWidth: false);
        var panel = rows.Object.Add(new FieldsContainer { ToggleGroup = rows.Object.Add<ToggleGroup>() });
        panel.addFieldBtn = rows.Inside().AddButton("Add a field", "Add one more").Edge(Anchor.Top, StaffLook.Control).Hidden();
        panel.addFieldBtn.OnClick += static () => Need<QuizFieldContainerSystem>().AddNewField();
        return panel;
    }

    /// <summary>The place of a new field: at the end, with a frame of its own.</summary>
    internal Component AttachField() => this.Inside().StaffPanel("Field").Edge(Anchor.Top, 0);

    /// <param name="inNext">What the button adds.</param>
    internal void Arrange(IReadOnlyList<QuizFieldBase> inFields, int inMost, FieldHeading? inNext)
    {
        for (var i = 0; i < inFields.Count; i++) inFields[i].Number = (i + 1).ToString();
        addFieldBtn.Name(inFields, inNext, inNext?.Title == "Answers" ? "Add an answer" : "Add one more");
        addFieldBtn.ShowFull(inFields.Count >= inMost);
        var count = $"{inFields.Count} of {inMost}";
        FieldColumn.Arrange(this, inFields, addFieldBtn, 30, inCount: inFields.Count < inMost ? count : count + ", no more can be added");
    }

    /// <summary>Beside the first heading, until the question can be played.</summary>
    internal void ShowMissing(string? inMissing)
    {
        if (Object.Children is not [{ Tag: FieldColumn.Heading } heading, ..]) return;
        heading.Find(PieceHolder.Word)?.Destroy();
        if (inMissing != null) PieceHolder.Say(heading.Inside(), inMissing, true, heading.Rect.Height).At(Anchor.Right);
    }

    /// <summary>A new field is written at once, and the button for the next one stays in sight where it can. Who does something else by now isn't interrupted.</summary>
    internal void GoTo(QuizFieldBase inField)
    {
        if (Need<MenuSystem>().IsOccupied) return;
        var page = Object.GetUpwards<ScrollView>()!;
        page.Content.Object.Get<ColumnGroup>()!.Layout();
        page.Reveal((inField.parent?.AddButton ?? addFieldBtn).Rect);
        page.Reveal(inField.Rect);
        inField.Object.GetAll<InputField>().FirstOrDefault()?.Focus();
    }

    /// <summary>Enter leads from one text of the page to the next, and after the last answer to a new one, so that a question is typed without the mouse.</summary>
    internal void GoOn(EditedText inText)
    {
        var page = Object.GetUpwards<ScrollView>()!;
        var next = page.Content.Object.GetAll<EditedText>().SkipWhile(text => text != inText).Skip(1).FirstOrDefault(static text => text.Object.ActiveInTree);
        var field = inText.Object.GetUpwards<QuizFieldBase>();
        var isLast = field != null && next?.Object.IsWithin((field.parent ?? (Component)this).Object) != true;
        if (isLast && !string.IsNullOrWhiteSpace(inText.Field.Value) && field!.container.AddAfter(field)) return;
        // Where nothing follows, the keyboard stays.
        next ??= inText;
        page.Reveal(next.Rect);
        next.Field.Focus();
        next.Field.Caret = next.Field.Value.Length;
    }

    /// <summary>Goes on in this text with what was typed before it was there. Each Enter leads where it always does.</summary>
    internal void TypeOn(EditedText inText, string inTyped)
    {
        var writer = Host.Input.Focused;
        var isElsewhere = writer != inText.Field && Need<MenuSystem>().IsOccupied;
        inText.Field.Focus();
        foreach (var (place, line) in inTyped.Split('\n').Index())
        {
            if (place > 0) Host.Input.Focused?.OnKey(new(InputKind.KeyDown) { Key = Key.Enter });
            if (Host.Input.Focused is InputField field) field.Value += line;
        }
        if (isElsewhere) Host.Input.Focus(writer);
    }

    /// <summary>Off while fields are still being made.</summary>
    internal bool CanAdd { set => addFieldBtn.Object.Active = value; }

    /// <summary>Grey lines stand where the back-end still has to make the fields.</summary>
    /// <param name="inBuildText">Builds a text in the first of them; none where nothing can be typed.</param>
    internal void ShowMaking(int inFirst, int inCount, Func<Builder, EditedText>? inBuildText)
    {
        // Its author may be typing there.
        if (inCount > 0 && Early != null) return;
        HideMaking();
        CanAdd = false;
        if (inCount == 0) return;
        var panel = this.Inside().StaffPanel("Being made").Edge(Anchor.Top, 0);
        making = panel;
        var column = panel.Object.Add<ColumnGroup>();
        (column.Spacing, column.Padding, column.Alignment) = (FieldRow.Gap, new(0, 16, 0, 16), Anchor.Top);
        for (var i = 0; i < inCount; i++)
        {
            var row = FieldRow.Build(panel.Inside(), "Line", 16, 16);
            var number = row.Put(row.Inside().Box("Number", StaffLook.Page, 12).Size(StatusMark.Side, StatusMark.Side));
            number.Inside().Text("Label", (inFirst + i + 1).ToString(), StaffLook.CaptionSize, 800, StaffLook.Off).Fill();
            if (i == 0 && inBuildText != null)
            {
                Early = row.Put(inBuildText(row.Inside()), inStretches: true);
                Early.OnGrown += row.Arrange;
            }
            else row.Put(row.Inside().Box("Text", StaffLook.Page, StaffLook.Corner).Height(StaffLook.Control), inStretches: true);
            row.Put(row.Inside().Box("Remove", StaffLook.Page, StaffLook.Corner).Size(StaffLook.Control, StaffLook.Control));
            row.Arrange();
        }
        panel.Inside().StaffBusy("Busy").Width(200);
        panel.Fitted(inWidth: false);
    }

    internal void HideMaking()
    {
        making?.Object.Destroy();
        (making, Early) = (null, null);
    }

    /// <summary>The back-end made no fields, or not all of them.</summary>
    internal void ShowFailure(Action inTryAgain) => Explain("The fields of this question could not be created", "Try again", "retry", inTryAgain);

    /// <summary>It came with a newer program.</summary>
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
