/*
 * Wraps a chip that stands for one subject and reports clicks on it through two events, while
 * BindData sets the subject, the name and the state that the chip shows.
 */
using Norvel.App;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Tree;

/// <summary>A subject that a level can have. The form that shows it decides what a click means.</summary>
public sealed class SubjectButtonEditor : SceneBehaviour
{
    StaffChip chip = null!;

    public SubjectModel Data { get; private set; } = null!;
    public bool IsSelected => chip.IsOn;

    public event Action<SubjectButtonEditor>? OnSelect, OnUnSelect;

    internal static SubjectButtonEditor Build(Builder inInside)
    {
        var chip = inInside.StaffChip(nameof(SubjectButtonEditor), "plus");
        var button = chip.Object.Add(new SubjectButtonEditor { chip = chip });
        // The state at the time of the call picks the event: OnUnSelect if the chip is on,
        // otherwise OnSelect. The button passes itself, so one listener can serve many subjects
        // through Data.
        chip.Button.OnToggle += () => (button.IsSelected ? button.OnUnSelect : button.OnSelect)?.Invoke(button);
        return button;
    }

    public void BindData(SubjectModel inSubject, string inName, bool inIsSelected, float inWidest)
    {
        Data = inSubject;
        chip.Show(inName, inIsSelected, inWidest);
    }

    public void RemoveEvents() => OnSelect = OnUnSelect = null;
    public override void ReleaseReferences() => RemoveEvents();
}
