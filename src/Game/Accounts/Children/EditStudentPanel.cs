/*
 * Lets the parent type a name for the child of a card, then save it or put it off. BindData has to
 * come first, as it stores the card that the later steps read. Saving sends a changed copy through
 * EditStudentSystem, and the reply updates the student list and closes the panel. Putting it off
 * closes the panel and goes on with the child through StudentListSystem.
 */
using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts.Children;

/// <summary>Asks for the name of a child who has none, before the child plays. The parent can also enter it later.</summary>
public sealed class EditStudentPanel : CardScreen, IForm
{
    const float Width = 840, Edge = 48, Inner = Width - 2 * Edge;

    StudentAccountCard? studentAccountCard;
    RefusedNote note = null!;

    public Button submit = null!, refuseButton = null!;
    public StylizedInputField fullName = null!;
    public Text userLevel = null!;

    public static EditStudentPanel Build(Builder inScene)
    {
        var panel = inScene.CardScreen<EditStudentPanel>("Name of the child", 12, Width, 830);
        var (inside, reading) = (panel.Card.Inside(), Reading.Program);
        panel.Head(UiTexts.Get("PupilNameQuestion"));
        inside.Text("Text", UiTexts.Get("PupilNameQuestionText"), 34, 500, Look.InkSoft, reading.Start).Edge(Anchor.Top, 52, Edge, Edge, 116);
        inside.FieldLabel("Label", UiTexts.Get("AccountFullName")).Edge(Anchor.Top, FieldVerbs.LabelText, Edge, Edge, 260 - FieldVerbs.LabelHeight);
        panel.fullName = inside.FormField("Full name", inMinLength: 2).Edge(Anchor.Top, 88, Edge, Edge, 260);
        panel.fullName.advice = UiTexts.Get("PupilNameMissing");
        var level = inside.Box("Class", Look.Sand, 24).Edge(Anchor.Top, 72, Edge, Edge, 400).Untouchable();
        panel.userLevel = level.Inside().Text("Name", "", 34, 600, Look.Ink, reading.Start).Fill(32, 0, 32, 0);
        panel.note = RefusedNote.Build(inside, Inner).At(Anchor.Top, 0, -508);
        panel.refuseButton = inside.Push("Later", UiTexts.Get("ButtonLater"), Look.White).Framed().At(reading, Anchor.LowerLeft, Edge, 46).Width(280);
        // The two buttons and the gap fill the inner width: 280 + 24 + 440 = 744.
        panel.submit = inside.Push("Save", "", Look.Adult).At(reading, Anchor.LowerRight, -Edge, 46).Width(Inner - 280 - 24);
        return panel;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        // Closing the card and choosing "later" both pass through UnsavedForms with this form,
        // whose IsUnsaved tells whether a typed name would be lost.
        CloseWith(() => UnsavedForms.Leave(() => ClosePanel(), this));
        fullName.Initialize(() => fullName.CheckTyped(false, true), () =>
        {
            fullName.CheckTyped(false, false);
            Say("");
            submit.Interactable = fullName.IsCorrect;
        });
        // Submitting from the field doesn't go through the button, so OnClickSubmit has to check
        // for itself whether the button is enabled.
        fullName.InputField.OnSubmitted += _ => OnClickSubmit();
        submit.OnClick += OnClickSubmit;
        refuseButton.OnClick += () => UnsavedForms.Leave(OnRefuseClicked, this);
    }

    /// <summary>
    /// Compares with the card's current data, so a name typed and then changed back counts as
    /// saved.
    /// </summary>
    public bool IsUnsaved => fullName.GetString() != studentAccountCard?.Data?.fullName;

    public void BindData(StudentAccountCard inCard)
    {
        studentAccountCard = inCard;
        fullName.ResetField(inCard.Data!.fullName, false);
        userLevel.Value = inCard.userLevel.Value;
        // Saving stays disabled until the field reports a correct name, so an untouched form can't
        // be sent.
        submit.Interactable = false;
        Say("");
        OpenPanel();
        Host.Keyboard.Focus(fullName.InputField, false);
        // The second tap of a double tap on the child's card lands beside the field. Typed letters must reach the field all the same.
        Host.Keyboard.Typist = fullName.InputField;
    }

    /// <summary>
    /// An empty text means that there is no refusal, and the button then reads as "save" again.
    /// With a refusal it offers another try.
    /// </summary>
    void Say(string inRefusal)
    {
        note.Show(inRefusal);
        submit.Dress().Label!.Value = UiTexts.Get(inRefusal.Length > 0 ? "ButtonTryAgain" : "ButtonSave");
    }

    public void OnClickSubmit()
    {
        if (!IsOpen || !submit.IsInteractable) return;
        Say("");
        var child = studentAccountCard!.Data!;
        // The name goes into a copy, so the card's child keeps its old name if the request fails,
        // and IsUnsaved still sees the typed one as unsaved.
        var typed = child.Copy();
        typed.fullName = fullName.GetString();
        Need<EditStudentSystem>().RequestStudentEdit(child, typed, OnRequestCompeted, Say);
    }

    /// <summary>
    /// The list takes over the saved child before the panel closes. Unlike putting the name off,
    /// saving doesn't go on to load a scene from here.
    /// </summary>
    void OnRequestCompeted(UserModel inStudent)
    {
        Need<StudentListPanel>().BindStudent(inStudent);
        ClosePanel();
    }

    /// <summary>
    /// Does nothing once the panel is closed, so a repeated call can't start loading the scene
    /// twice.
    /// </summary>
    public void OnRefuseClicked()
    {
        if (!IsOpen) return;
        // The panel closes without a fade, during which it would cover the choice of a pet.
        ClosePanelImmediately();
        Need<StudentListSystem>().CheckTumboAndLoadScene(studentAccountCard!.Data!);
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        studentAccountCard = null;
    }
}
