using Norvel.App;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Tree;

/// <summary>The types of records in the content tree. Staff can create all except chapter types.</summary>
public enum CreationSectionType { Level = 0, Subject = 1, ChapterType = 2, Chapter = 3 }

/// <summary>The button that creates a new record in its column.</summary>
public sealed class CreateButton : SceneBehaviour
{
    public CreationSectionType sectionType;
    public Button button = null!;

    public event Action<CreateButton>? OnClickCreateOption;

    public CreationSectionType SectionType => sectionType;

    internal static CreateButton Build(Builder inColumn, CreationSectionType inType)
    {
        var button = inColumn.StaffTool("New " + inType, "plus", StaffLook.Outline, 48).At(Anchor.UpperRight, -22, -22);
        return button.Object.Add(new CreateButton { sectionType = inType, button = button });
    }

    public void Initialize() => button.OnClick += () => OnClickCreateOption?.Invoke(this);
    public void SetButtonStatus(bool inCanBePressed) => button.Interactable = inCanBePressed;

    public override void ReleaseReferences() => OnClickCreateOption = null;
}
