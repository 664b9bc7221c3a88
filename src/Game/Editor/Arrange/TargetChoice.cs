using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Editor.Tree;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Arrange;

/// <summary>The target as the author has chosen it. When the request is sent, the lists may already show another one.</summary>
public sealed record ChosenPlace(int ChapterId, int ExerciseId, string Label);

/// <summary>
/// Lets the author choose a chapter or an exercise anywhere in the content tree,
/// step by step: each choice fills the next list and empties the later ones.
/// </summary>
public sealed class TargetChoice : SceneBehaviour
{
    const int Level = 0, Subject = 1, ChapterType = 2, Chapter = 3, Exercise = 4;
    const float Gap = 16, Row = 102, ExerciseWidth = 170;
    const string Open = "Choose";

    readonly int[] chosen = [-1, -1, -1, -1, -1];
    CustomDropDown[] steps = [];
    float width;
    int turn;

    /// <summary>Raised when another target is chosen, or when the choice is no longer complete.</summary>
    public event Action? OnChanged;

    /// <summary>True to choose an exercise, false to choose a chapter.</summary>
    public bool IsExercise { get; private set; }
    public int ChapterId => chosen[Chapter];
    public int ExerciseId => chosen[Exercise];
    public ChosenPlace Chosen => new(ChapterId, ExerciseId, steps[IsExercise ? Exercise : Chapter].SelectedItem?.Label ?? "");
    public bool IsComplete => chosen[IsExercise ? Exercise : Chapter] > 0;
    public IReadOnlyList<CustomDropDown> Steps => steps;

    static ArrangeSystem Arranger => Need<ArrangeSystem>();

    internal static TargetChoice Build(Builder inInside, float inWidth)
    {
        var group = inInside.Group("Target").Size(inWidth, Row + StaffLook.Control);
        var choice = group.Object.Add(new TargetChoice { width = inWidth });
        var half = (inWidth - Gap) / 2;
        var inside = group.Inside();
        // The upper lists are built last, so that they cover the lower ones when they are open.
        CustomDropDown exercise = List(inside, "Exercise"), chapter = List(inside, "Chapter"), type = List(inside, "Chapter type"), subject = List(inside, "Subject"), level = List(inside, "Level");
        choice.steps = [level, subject, type, chapter, exercise];
        level.At(Anchor.UpperLeft).Width(half);
        subject.At(Anchor.UpperRight).Width(half);
        exercise.At(Anchor.UpperRight, 0, -Row).Width(ExerciseWidth);
        return choice;
    }

    static CustomDropDown List(Builder inInside, string inName) => inInside.DropDown(inName).Labelled(inName);

    public void Initialize()
    {
        for (var i = 0; i < steps.Length; i++)
        {
            var step = i;
            steps[i].Initialize();
            steps[i].OnSelectNewElement += item => Choose(step, item.Id);
        }
    }

    /// <summary>Chooses the chapter that is open, because most copies stay there.</summary>
    public void Reset()
    {
        turn++;
        var models = Application.GetEditorModel()!;
        var (level, subject, type, chapter) = (models.selectedLevel!, models.selectedSubject!, models.selectedChapterType!, models.selectedChapter!);
        Show(Level, models.levels.OrderBy(static level => level.index).Select(static level => (level.id, level.name)), level.id);
        Show(Subject, level.subjects.Select(subject => (subject.id, EditDataSystem.NameOf(subject, level.subjects))), subject.id);
        Show(ChapterType, subject.ChapterTypes.OrderBy(static type => type.index).Select(static type => (type.id, type.name)), type.id);
        Show(Chapter, type.chapters.OrderBy(static chapter => chapter.index).Select(static chapter => (chapter.id, chapter.title)), chapter.id);
    }

    void Show(int inStep, IEnumerable<(int, string)> inEntries, int inChosen)
    {
        steps[inStep].SetItems(inEntries, inChosen, Open);
        chosen[inStep] = inChosen;
    }

    public void AskFor(bool inIsExercise)
    {
        IsExercise = inIsExercise;
        var room = inIsExercise ? width - ExerciseWidth - Gap : width;
        steps[Exercise].Object.Active = inIsExercise;
        steps[ChapterType].At(Anchor.UpperLeft, 0, -Row).Width((room - Gap) / 2);
        steps[Chapter].At(Anchor.UpperLeft, (room + Gap) / 2, -Row).Width((room - Gap) / 2);
        Empty(Exercise);
        var menu = Need<MenuSystem>();
        if (inIsExercise && ChapterId == menu.SelectedChapter.id)
            Show(Exercise, menu.SelectedChapter.Exercises.Select(static exercise => (exercise.id, GroupQuestionButton.TargetNameOf(exercise))), menu.SelectedGroupQuestion!.Model.id);
        else if (inIsExercise && ChapterId > 0) Fill(Exercise);
        OnChanged?.Invoke();
    }

    public bool CloseOpenList()
    {
        var open = Array.Find(steps, static list => list.IsExpanded);
        open?.CloseDropList();
        return open != null;
    }

    void Choose(int inStep, int inId)
    {
        if (chosen[inStep] == inId) return;
        Empty(inStep + 1);
        chosen[inStep] = inId;
        if (inStep < (IsExercise ? Exercise : Chapter)) Fill(inStep + 1);
        OnChanged?.Invoke();
    }

    void Empty(int inFrom)
    {
        turn++;
        for (var i = inFrom; i < steps.Length; i++)
        {
            chosen[i] = -1;
            steps[i].SetItems([]);
            steps[i].ResetDropList(Open);
        }
    }

    void Fill(int inStep)
    {
        var mine = turn;
        steps[inStep].ResetDropList("One moment");
        void Take(List<(int id, string label)>? inFound)
        {
            // If the author has chosen something else since the request was sent, the response is ignored.
            if (!this.IsAlive() || mine != turn) return;
            steps[inStep].ResetDropList(Open);
            if (inFound == null)
            {
                // Clears the choice, so that the author can repeat the request by choosing the same entry again.
                chosen[inStep - 1] = -1;
                steps[inStep - 1].ResetDropList(Open);
                OnChanged?.Invoke();
                return;
            }
            steps[inStep].SetItems(inFound);
            if (inFound.Count == 0) Need<EditorPopupsSystem>().QuickInfo(inStep switch
            {
                Subject => "This level has no subjects",
                ChapterType => "subject has no chapter types",
                Chapter => "chapter type has no chapters",
                _ => "This chapter has no exercises",
            });
        }
        switch (inStep)
        {
            case Subject: Arranger.LoadSubjects(chosen[Level], Take); break;
            case ChapterType: Arranger.LoadChapterTypes(chosen[Level], chosen[Subject], Take); break;
            case Chapter: Arranger.LoadChapters(chosen[Level], chosen[Subject], chosen[ChapterType], Take); break;
            case Exercise: Arranger.LoadExercises(chosen[Level], chosen[Subject], ChapterId, Take); break;
        }
    }

    public override void ReleaseReferences() => OnChanged = null;
}
