/*
 * Puts a box for inner fields below the field's own controls, with a button that asks the
 * container for another child. AttachField supplies the place for a child, while GetChild and
 * RemoveChildField change the list, then rearrange the box and check the data again. Filled adds
 * the state of the inner fields to what the base class reports.
 */
using Norvel.Ui.Staff;

namespace Norvel.Editor.Fields;

/// <summary>A field that contains other fields.</summary>
public abstract class ComposedQuizFieldBase(params FieldPart[] inParts) : QuizFieldBase(inParts)
{
    const float Inset = 14;

    Component holder = null!;

    internal Button AddButton { get; private set; } = null!;

    public List<QuizFieldBase> children { get; } = [];

    /// <summary>Whether the field is only complete with inner fields.</summary>
    protected internal virtual bool NeedsOthers => true;

    /// <summary>
    /// Counts the question's models that name this field as parent, not the children list. With a
    /// lower bound of 2, one child leaves Inside unset; if NeedsOthers is false, Inside is set even
    /// without children.
    /// </summary>
    protected override QuizFieldDataType Filled() =>
        base.Filled() | (!NeedsOthers || question.Fields.Count(field => field.isChild && field.parentId == model.id) >= template.childrenFieldsBoundaries.x
            ? QuizFieldDataType.Inside : QuizFieldDataType.None);

    public override void SpecificInitialize(List<FieldsValidation>? inValidation, FieldHeading inHeading)
    {
        base.SpecificInitialize(inValidation, inHeading);
        var ground = this.Inside().Box("Inside", StaffLook.Page, StaffLook.Corner).Edge(Anchor.Top, 0, Edge + NumberRoom, Edge);
        var column = ground.Object.Add<ColumnGroup>();
        (column.Spacing, column.Padding) = (10, new(0, Inset, 0, Inset));
        holder = ground;
        AddButton = ground.Inside().AddButton("Add inside", "Add inside").Edge(Anchor.Top, 54, Inset, Inset);
        ground.Fitted(inWidth: false);
        AddButton.OnClick += () => container.AddNewChildField(this);
        // Needs holder and AddButton, so it comes after both are set.
        Arrange();
    }

    /// <summary>Creates the place for the next inner field.</summary>
    internal Component AttachField() => holder.Inside().Group("Field").Edge(Anchor.Top, 0, Inset, Inset);

    public void GetChild(QuizFieldBase inChild)
    {
        children.Add(inChild);
        Arrange();
        CheckData();
    }

    public void RemoveChildField(QuizFieldBase inChild)
    {
        children.Remove(inChild);
        Arrange();
        CheckData();
    }

    void Arrange()
    {
        // Letters follow the list position: once "b" is removed, the former "c" becomes "b".
        for (var i = 0; i < children.Count; i++) children[i].Number = ((char)('a' + i)).ToString();
        AddButton.Name(children, container.HeadingAt(children.Count, true), "Add inside");
        AddButton.ShowFull(children.Count >= container.MostInside);
        FieldColumn.Arrange(holder, children, AddButton, StaffLook.CaptionSize, Inset);
    }
}
