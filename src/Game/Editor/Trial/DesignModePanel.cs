using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Exercises.Settings;
using Norvel.Play;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Trial;

/// <summary>
/// The panel for trying questions out: the pupil's screen, slightly smaller, buttons
/// to the exercises before and after, and the layout settings of the question.
/// </summary>
public sealed class DesignModePanel : AppPanel
{
    const float Edge = 20, Rim = 7, Scale = 1410 / Display.LeastWidth, FrameWidth = 1410 + 2 * Rim, FrameHeight = Display.LeastHeight * Scale + 2 * Rim;

    Text place = null!, note = null!;

    public Button previousExercise = null!, nextExercise = null!;
    public SelectableTemplatesSettings settings = null!;

    /// <summary>The pupil's screen. Controls that are added here are laid out as if it were the whole screen.</summary>
    public SceneObject Screen { get; private set; } = null!;

    public static DesignModePanel Build(Builder inScene)
    {
        var panel = inScene.Group("Trial").Fill(0, PermanentUIPanel.Height, 0, 0).Object.Add<DesignModePanel>();
        var desk = panel.Inside().Group("Desk").Size(Display.LeastWidth - 2 * Edge, 955).At(Anchor.Top, 0, -Edge).Inside();
        var frame = desk.Box("Frame", Look.Ink, 24).Size(FrameWidth, FrameHeight).At(Anchor.UpperLeft);
        var screen = frame.Inside().Group("Screen").Size(Display.LeastWidth, Display.LeastHeight).At(Anchor.Center).Scaled(Scale);
        screen.Object.Add(new Canvas { IsScreen = true });
        screen.Object.Add<ClipArea>().Corner = 23;
        panel.Screen = screen.Object;

        var below = desk.StaffPanel("Exercises").Size(FrameWidth, 127).At(Anchor.UpperLeft, 0, -FrameHeight - Edge).Inside();
        panel.previousExercise = below.StaffPush("Exercise before", "", inGlyph: "back").At(Anchor.Left, 26);
        panel.nextExercise = below.StaffPush("Exercise after", "", inGlyph: "next", inLeadsOn: true).At(Anchor.Right, -26);
        panel.place = below.Text("Place", "", 30, 800, Look.Ink).Size(800, 44).At(Anchor.Top, 0, -24);
        panel.note = below.Text("Note", "", 24, 500, Look.InkSoft).Size(800, 36).At(Anchor.Top, 0, -68);
        panel.settings = SelectableTemplatesSettings.Build(desk).At(Anchor.UpperRight);
        return panel;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        previousExercise.OnClick += static () => Need<GameplaySystem>().PreviousExercise();
        nextExercise.OnClick += static () => Need<GameplaySystem>().NextExercise();
    }

    /// <param name="inMissing">The reason why the question can't be played yet; null if it can.</param>
    /// <param name="inBefore">The previous exercise. If there is none, the button leads back to writing.</param>
    public void ShowPlace(ExerciseModel inExercise, int inQuestionIndex, string? inMissing, ExerciseModel? inBefore, ExerciseModel? inAfter)
    {
        place.Value = GroupQuestionButton.PlaceOf(inExercise, inQuestionIndex);
        (note.Value, note.Color) = inMissing == null ? ("Play as often as you like. No stars or mistakes are kept.", Look.InkSoft) : (inMissing, Look.CoralLip);
        Label(previousExercise, inBefore, "back", false);
        Label(nextExercise, inAfter, "next", true);
    }

    static void Label(Button inButton, ExerciseModel? inExercise, string inGlyph, bool inLeadsOn)
    {
        var dress = inButton.Dress();
        dress.Label!.Value = inExercise == null ? "Edit" : GroupQuestionButton.NameOf(inExercise);
        inButton.Width(dress.Label.PreferredWidth + 92);
        dress.ShowGlyph(inGlyph, inLeadsOn, 34, new(FromRight: false));
    }
}
