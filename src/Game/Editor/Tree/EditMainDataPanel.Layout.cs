/*
 * Builds the edit form and fits it to the kind of record that is open. Build creates the groups
 * for all three kinds, some of them in the same spot, and Arrange activates those that suit the
 * record. For a level, GenerateSubjects makes one button per subject, and Show redraws a button
 * from the ids in subjectListLevel. If a list can't be loaded, ShowFailure brings up a row whose
 * button repeats that load.
 */
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Tree;

partial class EditMainDataPanel
{
    /// <summary>
    /// Half leaves a gap of 16 between two fields side by side. SubjectsHeight is three control
    /// heights, two gaps of 12 and 2 more.
    /// </summary>
    const float NextTop = MoreTop + 108, Half = (Inner - 16) / 2, SubjectsHeight = 3 * StaffLook.Control + 2 * 12 + 2;

    SceneObject subjectLevel = null!, subjectHolder = null!, placeHolder = null!;
    ScrollView subjects = null!;
    StaffChips chips = null!;
    Text levelName = null!, subjectName = null!;
    Component failure = null!;
    Action? tryAgain;

    public static EditMainDataPanel Build(Builder inScene)
    {
        var panel = Build<EditMainDataPanel>(inScene, "Edit", 617, "Save it", "Save", "check");
        var inside = panel.Card.Inside();
        var level = inside.Group("Subjects").At(Anchor.UpperLeft, Edge, -MoreTop).Size(Inner, SubjectsHeight).Labelled("Subjects");
        panel.subjectLevel = level.Object;
        panel.subjects = level.Inside().StaffColumn("List", 16).Fill();
        panel.chips = panel.subjects.Content.Object.Inside().StaffChips("Chips").Edge(Anchor.Top, 0);

        // This form can't change the place of a subject in the tree, so it only shows it.
        var place = inside.Group("Stands").At(Anchor.UpperLeft, Edge, -NextTop).Size(Inner, StaffLook.Control);
        panel.placeHolder = place.Object;
        panel.levelName = Told(place.Inside(), "Level", Anchor.Left);
        panel.subjectName = Told(place.Inside(), "Subject", Anchor.Right);

        panel.AddChapterTypes(NextTop);
        var belongs = inside.Group("Belongs").At(Anchor.UpperLeft, Edge, -MoreTop).Size(Inner, StaffLook.Control);
        panel.subjectHolder = belongs.Object;
        panel.levelsDropDown = belongs.Inside().DropDown("Level").At(Anchor.Left).Size(Half, StaffLook.Control).Labelled("Level");
        panel.subjectDropDown = belongs.Inside().DropDown("Subject").At(Anchor.Right).Size(Half, StaffLook.Control).Labelled("Subject");

        panel.failure = inside.Group("Failure").At(Anchor.LowerLeft, Edge, 108).Size(Inner, 48).Hidden();
        panel.failure.Inside().Text("Text", "The subjects did not load", StaffLook.CaptionSize, 600, Look.CoralLip, TextAnchor.MiddleLeft).Fill(0, 0, 170, 0);
        var again = panel.failure.Inside().StaffPush("Try again", "Try again").At(Anchor.Right);
        again.Height(48);
        // Looks up tryAgain at the click, so this one handler serves whichever load failed last.
        again.OnClick += () => panel.tryAgain?.Invoke();
        return panel;
    }

    static Text Told(Builder inInside, string inName, Anchor inSide)
    {
        var ground = inInside.Box(inName, StaffLook.Page, StaffLook.Corner).At(inSide).Size(Half, StaffLook.Control).Labelled(inName);
        var text = ground.Inside().Text("Label", "", StaffLook.TextSize, 500, Look.InkSoft, TextAnchor.MiddleLeft).Fill(18, 0, 18, 0);
        text.Overflow = TextOverflow.Ellipsis;
        return text;
    }

    void Arrange()
    {
        Title.Value = record switch { LevelModel => "Level details", SubjectModel => "Subject details", _ => "Chapter details" };
        // The time is in seconds, so an exam with 2700 is said to take 45 minutes. Other chapters,
        // and exams without a time, get no explanation.
        Explain(record is ChapterModel { ChapterCategory: ChapterCategories.Exam, chapterTime: > 0 and var seconds } ? $"Pupils have {seconds / 60} minutes for all exercises" : "");
        subjectLevel.Active = record is LevelModel;
        languageHolder.Active = placeHolder.Active = record is SubjectModel;
        subjectHolder.Active = chapterTypeHolder.Active = record is ChapterModel;
        // Load hides this row too, but opening a subject doesn't go through Load, so a failure
        // from an earlier opening has to be cleared here.
        failure.Object.Active = false;
        // A level must be selected for each kind of record, while the subject may be missing, as
        // when a level is edited.
        levelName.Value = Models.selectedLevel!.name;
        subjectName.Value = Models.selectedSubject?.title ?? "";
    }

    /// <summary>
    /// Load calls this with the method that asks again. The text in the dropdown matters only for a
    /// chapter, since its group is inactive for a level.
    /// </summary>
    void ShowFailure(Action inTryAgain)
    {
        tryAgain = inTryAgain;
        subjectDropDown.ResetDropList("Unknown");
        failure.Object.Active = true;
    }

    /// <summary>
    /// Needed before each load, because GenerateSubjects only adds and would otherwise list the
    /// subjects twice.
    /// </summary>
    void ClearSubjects() => chips.Object.DestroyChildren();

    void GenerateSubjects(List<SubjectModel> inSubjects)
    {
        foreach (var subject in inSubjects)
        {
            var button = SubjectButtonEditor.Build(chips.Inside());
            button.OnSelect += OnSelectSubject;
            button.OnUnSelect += OnUnSelectSubject;
            Show(button, subject);
        }
        if (inSubjects.Count == 0) chips.Inside().Text("Hint", "No subject yet", StaffLook.CaptionSize, 500, Look.InkSoft, TextAnchor.MiddleLeft).Size(Inner, StaffLook.Control);
        chips.Arrange();
        subjects.VerticalPosition = 1;
    }

    /// <summary>
    /// A new button gets its subject passed in; after a click it is left out and the button's own
    /// Data is used. The fields before and subjectListLevel must be filled first, since the name
    /// and the chosen state come from them.
    /// </summary>
    void Show(SubjectButtonEditor inButton, SubjectModel? inSubject = null)
    {
        var subject = inSubject ?? inButton.Data;
        inButton.BindData(subject, EditDataSystem.NameOf(subject, before.All), subjectListLevel.Contains(subject.id), chips.Rect.Width);
    }
}
