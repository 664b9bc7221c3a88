using Norvel.App;
using Norvel.Figure;
using Norvel.Ui;

namespace Norvel.Accounts.Children;

/// <summary>A row with a card for each child, and a button for another child. It scrolls when they don't all fit.</summary>
public sealed partial class StudentListPanel : AppPanel
{
    public Button addNewStudentBtn = null!;
    public CustomGridLayout studentsHolder = null!;
    public ScrollView studentsScrollRect = null!;

    /// <summary>The cards in the order of the parent's children.</summary>
    public List<StudentAccountCard> GeneratedCards { get; } = [];

    protected override bool FadesIn => false;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        addNewStudentBtn.OnClick += AddNewStudent;
        inviteButton.OnClick += AddNewStudent;
        failedNote.Button.OnClick += static () => Application.LoadPlayerScene(PlayerSceneName.ParentHomeLoading);
    }

    static void AddNewStudent() => Need<StudentListSystem>().OpenAddStudentPanel();

    public void AddStudent(StudentAccountCard inNewStudent)
    {
        GeneratedCards.Add(inNewStudent);
        inNewStudent.Object.SetParent(studentsHolder.Object);
        inNewStudent.Rect.Scale = System.Numerics.Vector2.One;
    }

    /// <summary>Updates the card of a child that has changed.</summary>
    public void BindStudent(UserModel inStudent) => GeneratedCards.Find(card => card.Data?.id == inStudent.id)?.BindData(inStudent);

    /// <summary>Shows the children, an invitation to add the first one, or the message that they couldn't be loaded.</summary>
    public void FixDisplay()
    {
        var isMissing = Application.GetPlayerModel()?.parentChildren == null;
        var isEmpty = GeneratedCards.Count == 0;
        failedNote.Object.Active = isMissing;
        if (isMissing) failedNote.Tumbo.Play(TumboState.WrongAnswer);
        invitation.Object.Active = isEmpty && !isMissing;
        if (invitation.Object.Active) (waiting ??= MeetingPlace.Build(invitePlate.Inside())).Show(null);
        studentsScrollRect.Object.Active = !isEmpty;
        Need<ParentHomePanel>().Greet(isEmpty && !isMissing);
        Arrange();
    }

    /// <summary>Scrolls to the side where reading begins.</summary>
    public void ScrollToFirst() => studentsScrollRect.HorizontalPosition = Reading.Program.FromRight ? 1 : 0;

    /// <summary>Scrolls to the child that was just added.</summary>
    public void ScrollToLast() => studentsScrollRect.Reveal(GeneratedCards[^1].Rect, Gap);
}
