using Norvel.Accounts.SignIn;
using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;

namespace Norvel.Accounts.SignUp;

/// <summary>Asks a new parent for the code that was sent to the phone, and for consent to the privacy policy.</summary>
public sealed partial class EnterCodeSectionPanel : AppPanel
{
    const float PatientSeconds = 20;

    public CodeRow accessCodeFields = null!;
    public AgreeBox privacyPolicy = null!;
    public Button submitAccessCodeButton = null!, returnButton = null!;
    public ResendButton getAccessCodeButton = null!;
    public HandIndicator handIndicator = null!;
    public VirtualKeyboardDialog virtualKeyboardDialog = null!;
    public string verifyEnteredAccessCodeMessageId = "SignUpCodeWrong";

    static SignInSystem SignIn => Need<SignInSystem>();

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        virtualKeyboardDialog.Initialize();
        accessCodeFields.Initialize(virtualKeyboardDialog);
        accessCodeFields.OnChanged += _ => VerifyAccessCodeField();
        accessCodeFields.OnCompleted += _ => ShowPrivacyPolicy();
        accessCodeFields.OnSubmitted += _ =>
        {
            ShowPrivacyPolicy();
            SubmitAccessCode();
        };
        keysDone.OnClick += ShowPrivacyPolicy;
        Host.Input.OnPress += Pressed;
        foreach (var field in accessCodeFields.fields) field.OnSelect += () =>
        {
            ShowKeys(true);
            PutHandAway();
        };
        getAccessCodeButton.button.OnClick += RequestAccessCode;
        getAccessCodeButton.OnTimeUp += SignIn.ShowPasswordPopUp;
        privacyPolicy.OnChanged += () =>
        {
            SetSubmitButton();
            // After ticking the box, the parent may press the Enter key to go on. It must not remove the tick.
            if (submitAccessCodeButton.IsInteractable) Host.Keyboard.Focus(submitAccessCodeButton);
        };
        privacyPolicy.link.OnClick += () => Need<PolicyDialog>().Open(privacyPolicy.Set);
        submitAccessCodeButton.OnClick += SubmitAccessCode;
        returnButton.OnClick += ReturnToPhone;
    }

    /// <summary>Opens the section for a phone number that was just checked.</summary>
    /// <param name="inPhone">The phone number, formatted for reading.</param>
    /// <param name="inCode">See <see cref="CheckPhoneResult.accessCode"/>.</param>
    public void Open(string inPhone, string inCode)
    {
        SayPhone(inPhone, inCode);
        OpenPanel();
        WaitForRequest();
    }

    public void TypeCode() => accessCodeFields.Focus();

    /// <summary>
    /// Called when the parent has closed the card with the last code. If no digits follow, a hand points at the button that shows the code again.
    /// </summary>
    public void HoverGetAccess()
    {
        TypeCode();
        CallLater(nameof(HoverGetAccess), Point, PatientSeconds);
    }

    /// <summary>
    /// Lets the parent enter the code that was sent, and starts a countdown. After half of it, the parent can request another code. At its end,
    /// the last code is shown if no more codes can be sent.
    /// </summary>
    public void WaitForRequest()
    {
        accessCodeFields.Clear();
        TypeCode();
        var seconds = Application.GetPlayerModel()!.remoteConfig?.smsTimeDown ?? 0;
        getAccessCodeButton.Wait(seconds, seconds / 2f);
    }

    public void RequestAccessCode()
    {
        PutHandAway();
        SignIn.ResendCode();
    }

    void VerifyAccessCodeField()
    {
        SayWrong(false);
        if (!accessCodeFields.IsComplete) ShowKeys(true);
        keysDone.Object.Active = accessCodeFields.IsComplete;
        SetSubmitButton();
    }

    /// <summary>
    /// A parent who corrects a digit finishes with the tick, with the Enter key or, as checked here, with a press beside the digits.
    /// </summary>
    void Pressed(SceneObject? inObject)
    {
        if (!IsOpen || !accessCodeFields.IsComplete || !virtualKeyboardDialog.Object.Active) return;
        if (inObject?.IsWithin(accessCodeFields.Object) != true && inObject?.IsWithin(virtualKeyboardDialog.Object) != true) ShowPrivacyPolicy();
    }

    /// <summary>Hides the keys, so that the privacy policy and the button become visible.</summary>
    void ShowPrivacyPolicy()
    {
        ShowKeys(false);
        SetSubmitButton();
    }

    void SetSubmitButton()
    {
        var isAsked = accessCodeFields.IsComplete && !virtualKeyboardDialog.Object.Active;
        submitAccessCodeButton.Interactable = accessCodeFields.IsComplete && privacyPolicy.IsAgreed;
        PutHandAway();
        if (isAsked && !privacyPolicy.IsAgreed) Point();
    }

    void PutHandAway()
    {
        CancelCall(nameof(HoverGetAccess));
        handIndicator.StopAnimation(false);
    }

    public void SubmitAccessCode()
    {
        if (!IsOpen || !submitAccessCodeButton.IsInteractable) return;
        this.LeaveTrace("Submit Access Code");
        SignIn.CheckCode(accessCodeFields.Value, isRight =>
        {
            if (isRight)
            {
                // When the countdown ends, it would show the last code above the next panels.
                getAccessCodeButton.Stop();
                AddressableScenesSystem.OpenScene(AddressableScenesList.AccessCodePopUp, () => Need<SavePasswordPanel>().Open(accessCodeFields.Value, OpenSelectLevel));
                return;
            }
            accessCodeFields.SetAsWrong();
            SayWrong(true);
        });
    }

    void OpenSelectLevel() => AddressableScenesSystem.OpenScene(AddressableScenesList.SelectLevelAdditive, () =>
    {
        // The telephone that shows the code isn't needed any more. It would cover the card of the first school year.
        Application.GetSystem<SampleTelephone>()?.PutAway();
        Need<SelectLevelSystem>().ShowAvailableLevels();
    });

    public void ReturnToPhone()
    {
        if (!IsOpen) return;
        PutHandAway();
        getAccessCodeButton.Stop();
        SignIn.CancelRequest();
        Need<PhoneSectionPanel>().OpenPanel();
        ClosePanel();
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        Host.Input.OnPress -= Pressed;
    }
}
