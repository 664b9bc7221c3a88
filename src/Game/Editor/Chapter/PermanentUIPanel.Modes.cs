using Norvel.Editor.Arrange;
using Norvel.Editor.Trial;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Chapter;

/// <summary>Switches between writing a question and playing it.</summary>
partial class PermanentUIPanel
{
    public Button editModeBtn = null!, designModeBtn = null!, arrangeBtn = null!;

    static DesignModeSystem Trial => Need<DesignModeSystem>();

    void BuildModes()
    {
        arrangeBtn = End.StaffPush("Arrange", "Arrange", StaffLook.White, "grid");
        arrangeBtn.OnClick += static () => Need<MenuElementEditor>().Open();
        editModeBtn = End.StaffPush("Edit", "Edit", StaffLook.White, "pen").LeadsOut().Hidden();
        designModeBtn = End.StaffPush("Try it", "Try it", StaffLook.Next, "play");
        editModeBtn.OnClick += static () => Trial.CloseDesignMode();
        designModeBtn.OnClick += OpenDesignMode;
    }

    public void OpenDesignMode()
    {
        var popups = Need<EditorPopupsSystem>();
        if (Need<EditModeSystem>().SelectedQuestion is not { } question) popups.Toast("Selected Question is null !!");
        else if (!Need<EditModePanel>().IsTemplateDone) popups.Toast("This template can’t be tried yet · " + EditorPopUpText.TemplateUnderConstruction);
        else if (Need<MenuSystem>().SelectedGroupQuestion is { } entry)
        {
            EndEdit();
            Need<MenuElementEditor>().Leave();
            Need<MenuPanel>().ClosePanelImmediately();
            Need<EditModePanel>().ClosePanelImmediately();
            Trial.OpenDesignMode(entry.Model, question);
        }
    }

    /// <summary>Returns from playing to writing, and opens the question that was played last.</summary>
    public void OpenEditMode(ExerciseModel? inExercise, QuestionModel? inQuestion)
    {
        UpdateMainButtonsStatus(true);
        Need<MenuPanel>().OpenPanel();
        Need<EditModePanel>().OpenPanel();
        if (inExercise != null && inQuestion != null) Need<MenuSystem>().OpenSelectedExercise(inExercise, inQuestion);
        // The question's layout may have been changed while it was played.
        Need<EditModeSystem>().Refresh();
    }

    /// <summary>Shows or hides the buttons that switch between writing and playing.</summary>
    public void UpdateMainButtonsStatus(bool active)
    {
        designModeBtn.Object.Active = active;
        arrangeBtn.Object.Active = active && !Trial.IsOpen;
        designModeBtn.Dress().Colours = Trial.IsOpen ? StaffLook.Chosen : StaffLook.Next;
        editModeBtn.Object.Active = active && Trial.IsOpen;
        // While a question is being played, the Escape key returns to writing instead of leaving the chapter.
        closeBtn.IsWayOut = !Trial.IsOpen;
    }
}
