using System.Numerics;
using Norvel.App;
using Norvel.Pet.Figure;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Accounts.Children;

/// <summary>One row with a card for every child. It scrolls when there are more than fit.</summary>
public sealed class StudentListPanel : AppPanel
{
    /// <summary>From the side of the screen to title and cards.</summary>
    public const float Edge = 120;
    const float CardHeight = 560, Around = 48, BarRoom = 30;

    EmptyNote emptyNote = null!;

    public CustomGridLayout studentsHolder = null!;
    public ScrollView studentsScrollRect = null!;

    /// <summary>In the order of the parent's children.</summary>
    public List<StudentAccountCard> GeneratedCards { get; } = [];

    public static StudentListPanel Build(Builder inScene)
    {
        var panel = inScene.Add<StudentListPanel>("Children").Fill();
        var place = panel.Inside().Group("Place").Edge(Anchor.Center, 1080).Inside();
        panel.studentsScrollRect = place.ScrollAcross("Row").Edge(Anchor.Top, CardHeight + 2 * Around + BarRoom, inDistance: 368 - Around);
        panel.studentsScrollRect.HorizontalBar!.Edge(Anchor.Bottom, 14, Edge, Edge);
        var row = panel.studentsScrollRect.Content.Object.Add<CustomGridLayout>();
        row.alignment = Alignment.MiddleLeft;
        row.padding = new Vector2(Edge, 0);
        row.spacing = new Vector2(32, 0);
        panel.studentsHolder = row;
        panel.emptyNote = EmptyNote.Build(place, "No children", TumboState.Asleep, "", "", " ").At(Anchor.Bottom, 0, -60).Scaled(0.85f).Hidden();
        panel.emptyNote.Button.Dress().Colours = Look.Adult;
        return panel;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        // The children may only have failed to arrive.
        emptyNote.Button.OnClick += static () => Application.LoadPlayerScene(PlayerSceneName.ParentHomeLoading);
    }

    public void AddStudent(StudentAccountCard inNewStudent)
    {
        GeneratedCards.Add(inNewStudent);
        inNewStudent.Object.SetParent(studentsHolder.Object);
        inNewStudent.Rect.Scale = Vector2.One;
    }

    /// <summary>Gives the row the width of its cards and sets them side by side.</summary>
    public void FixDisplay()
    {
        emptyNote.Object.Active = GeneratedCards.Count == 0;
        if (GeneratedCards.Count == 0)
        {
            var isMissing = Application.GetPlayerModel()?.parentChildren == null;
            emptyNote.Title.Value = UiTexts.Get(isMissing ? "ParentHomeFailed" : "ParentHomeEmpty");
            emptyNote.Tumbo.Play(isMissing ? TumboState.WrongAnswer : TumboState.Asleep);
            emptyNote.Button.Dress().Label!.Value = UiTexts.Get("ButtonTryAgain");
            return;
        }
        var width = GeneratedCards[0].Rect.Width;
        // A short row lies where reading begins.
        var reading = Reading.Program;
        var start = reading.FromRight ? 1 : 0;
        studentsHolder.Rect.AnchorMin = new Vector2(start, 0);
        studentsHolder.Rect.AnchorMax = studentsHolder.Rect.Pivot = new Vector2(start, 1);
        studentsHolder.layout = reading.Layout;
        studentsHolder.Rect.Width = studentsHolder.spacing.X * (GeneratedCards.Count - 1) + width * GeneratedCards.Count + studentsHolder.padding.X * 2;
        studentsHolder.UpdateLayout();
    }

    /// <summary>To where reading begins.</summary>
    public void ScrollToFirst() => studentsScrollRect.HorizontalPosition = Reading.Program.FromRight ? 1 : 0;

    public override void UpdateLanguageLayout()
    {
        base.UpdateLanguageLayout();
        if (GeneratedCards.Count == 0 || Application.GetPlayerModel()?.parentChildren is not { } children) return;
        for (var i = 0; i < Math.Min(children.Count, GeneratedCards.Count); i++) GeneratedCards[i].BindData(children[i]);
        FixDisplay();
        ScrollToFirst();
    }

    public void UpdateCardsVisuals()
    {
        foreach (var card in GeneratedCards) card.SetActiveBorder();
    }
}
