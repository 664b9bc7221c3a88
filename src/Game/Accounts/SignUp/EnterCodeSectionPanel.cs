using Norvel.Accounts.SignIn;
using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;

namespace Norvel.Accounts.SignUp;

/// <summary>Where somebody new types the code that came to the phone, and agrees to what happens to the family's data.</summary>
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
            // Whoever presses Enter after the tick wants to go on, not to take it away.
            if (submitAccessCodeButton.IsInteractable) Host.Input.Focus(submitAccessCodeButton);
        };
        privacyPolicy.link.OnClick += () => Need<PolicyDialog>().Open(privacyPolicy.Set);
        submitAccessCodeButton.OnClick += SubmitAccessCode;
        returnButton.OnClick += ReturnToPhone;
    }

    /// <summary>For a number that has just been checked.</summary>
    /// <param name="inPhone">As people read it.</param>
    public void Open(string inPhone)
    {
        SayPhone(inPhone);
        OpenPanel();
        WaitForRequest();
    }

    public void TypeCode() => accessCodeFields.Focus();

    /// <summary>The digits were read and put away. Who doesn't type them may have forgotten them: the button brings them back.</summary>
    public void HoverGetAccess()
    {
        TypeCode();
        CallLater(nameof(HoverGetAccess), Point, PatientSeconds);
    }

    /// <summary>A code is on its way, and the digits of any other are void. Another one can be asked for after half the time.</summary>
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

    /// <summary>Whoever corrects a digit is done when they say so: with the tick, the Enter key, or a press beside the digits.</summary>
    void Pressed(SceneObject? inObject)
    {
        if (!IsOpen || !accessCodeFields.IsComplete || !virtualKeyboardDialog.Object.Active) return;
        if (inObject?.IsWithin(accessCodeFields.Object) != true && inObject?.IsWithin(virtualKeyboardDialog.Object) != true) ShowPrivacyPolicy();
    }

    /// <summary>With the last digit the keys make room for what else is asked.</summary>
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
                // The last code would be shown over the next steps.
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
        // The code is known by now, and its message would lie over the first year.
        Application.GetSystem<SampleTelephone>()?.PutAway();
        Need<SelectLevelSystem>().ShowAvailableLevels();
    });

    public void ReturnToPhone()
    {
        if (!IsOpen) return;
        PutHandAway();
        getAccessCodeButton.Stop();
        SignIn.Forget();
        Need<PhoneSectionPanel>().OpenPanel();
        ClosePanel();
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        Host.Input.OnPress -= Pressed;
    }
}
