using System.Globalization;
using Norvel.Accounts.Care;
using Norvel.Accounts.SignUp;
using Norvel.App;
using Norvel.Server;
using Norvel.Tools;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts.SignIn;

/// <summary>What the back-end knows about a phone number.</summary>
public sealed class CheckPhoneResult
{
    /// <summary>As the account has it: that may be with or without a 0 before it. Empty for somebody new.</summary>
    public string phone = "";
    /// <summary>Where that account is. The wrong country may have been chosen.</summary>
    public int countryId;
    /// <summary>Sent to the phone of somebody new; empty for an account that exists.</summary>
    public string accessCode = "";
    public int resendSmsCount;
}

/// <summary>Signs parents in: first the phone number, then the four digits. It leads from one section of the screen to the next.</summary>
public sealed class SignInSystem : AppSystem, IAssignable
{
    const string NothingPending = "404";
    /// <summary>After this many refusals the number is hardly what is wrong.</summary>
    const int DoubtsNumber = 2;

    PhoneSectionPanel? phoneSection;
    PasswordSectionPanel? passwordSection;
    PlayerPopUpsSystem? popUps;
    ResetPasswordDialog? resetDialog;
    int resendSmsCount, retryCount;
    /// <summary>Of the request whose answer is awaited. Whoever gives up hears no more of it.</summary>
    int turn;
    CancellationTokenSource patience = new();

    // Entries of the text table.
    public string invalidNumberMessageId = "SignInPhoneInvalid", unexpectedErrorMessageId = "SignInFailed";
    public string verifyEnteredDataId = "SignInCheckData", spamErrorMessageId = "SignInTooMany", phoneNumberId = "SignInPhoneIs";
    public string correctNumberId = "SignInNumberRight", inCorrectId = "SignInNumberWrong", noMoreCodesMessageId = "SignUpNoMoreCodes";

    // Status codes of the back-end.
    public string errorCode = "401", spamErrorCode = "429", invalidNumberCode = "422";

    /// <summary>Number and country of the last check that was answered.</summary>
    public string Phone { get; private set; } = "";
    public int CountryId { get; private set; }
    public string CountryCode => CodeOf(CountryId);
    /// <summary>The code that came to the phone of somebody new.</summary>
    public string AccessCode { get; private set; } = "";

    static PlayerModels Models => Application.GetPlayerModel()!;
    PhoneSectionPanel PhoneSection => phoneSection = phoneSection.OrNull() ?? Need<PhoneSectionPanel>();
    PasswordSectionPanel PasswordSection => passwordSection = passwordSection.OrNull() ?? Need<PasswordSectionPanel>();
    PlayerPopUpsSystem PopUps => popUps ??= Need<PlayerPopUpsSystem>();

    public void Assign()
    {
        PhoneSection.Countries.Begin(InReadingOrder(Models.availableCountries));
        this.LetScriptGoOn();
    }

    /// <summary>By name, after the country that this computer is set to or else the one that the back-end begins with.</summary>
    List<Country> InReadingOrder(List<Country> inCountries)
    {
        var here = Host.Service<ProgramSettings>().Country;
        var first = Math.Max(0, inCountries.FindIndex(country => country.countryCode == here));
        var language = CultureInfo.GetCultureInfo(Host.Settings.Get(Models.playerPrefKeys.languageSettingsKey, "en"));
        return [.. inCountries.Take(first..(first + 1)), .. inCountries.Where((_, i) => i != first).OrderBy(static country => country.name, StringComparer.Create(language, true))];
    }

    static string CodeOf(int inCountry) => Models.availableCountries.Find(country => country.id == inCountry).countryCode ?? "";

    static RestRequest AskAbout(string inPhone, int inCountry)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.VerifyEnteredPhone());
        request.form.Add("phone", inPhone);
        request.form.Add("countryId", inCountry);
        request.form.Add("countryCode", CodeOf(inCountry));
        return request;
    }

    /// <param name="inThen">Once it is known whether the number has an account, and the next section is open.</param>
    /// <param name="inIsNew">An account with these digits in another country is somebody else's.</param>
    public void LoginPhone(string inPhone, int countryId, Action? inThen = null, bool inIsNew = false)
    {
        var section = PhoneSection;
        section.CloseDropDown();
        var request = AskAbout(inPhone, countryId);
        if (!inIsNew) request.form.Add("elsewhere", 1);
        Await(request);
        section.OpenLoadingScreen(() => GiveUp(section.CloseLoadingScreen, section.TypePhone));
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequestGeneric<CheckPhoneResult>(request, reply =>
        {
            CountryId = countryId;
            Phone = reply.data is { phone.Length: > 0 } account ? account.phone : inPhone;
            section.CloseLoadingScreen();
            if (reply is not { status: 200, data: { } known }) PopUps.QuickError(UiTexts.Get(unexpectedErrorMessageId), section.TypePhone);
            else
            {
                (AccessCode, resendSmsCount) = (known.accessCode ?? "", known.resendSmsCount);
                if (AccessCode.Length > 0) OpenCodeSection(inThen);
                else if (known.countryId == 0 || known.countryId == countryId) OpenPasswordSection(Phone, inThen);
                else AskWhose(known.countryId, () => LoginPhone(inPhone, countryId, inIsNew: true));
            }
        }, (error, status) =>
        {
            section.CloseLoadingScreen();
            if (status == DataBaseManager.BusyStatus)
            {
                // The parent has been told and wants to type again.
                section.TypePhone();
                return;
            }
            if (status != invalidNumberCode) Host.Log.Error("The phone number could not be checked: " + error);
            PopUps.QuickError(UiTexts.Get(status == invalidNumberCode ? invalidNumberMessageId : status == spamErrorCode ? noMoreCodesMessageId : unexpectedErrorMessageId), section.TypePhone);
        }, skipLock: true);
    }

    /// <summary>The digits have an account, but in another country than the one beside them.</summary>
    void AskWhose(int inCountry, Action inSignUp)
    {
        PopUps.QuickChoice(string.Format(null, UiTexts.Get("SignInElsewhere"), PhoneText.Write(Phone, inCountry)), () =>
        {
            CountryId = inCountry;
            OpenPasswordSection(Phone, null);
        }, inSignUp, null, null, inYesIsNextStep: true, inYesIsHarmless: true);
    }

    void Await(RestRequest inRequest)
    {
        Forget();
        var mine = turn;
        inRequest.isWanted = () => mine == turn;
        inRequest.stop = patience.Token;
    }

    void GiveUp(Action inUncover, Action inTypeAgain)
    {
        Forget();
        inUncover();
        inTypeAgain();
    }

    /// <summary>Somebody goes back to the number, and hears no more about this one.</summary>
    public void Forget()
    {
        turn++;
        patience.Cancel();
        patience = new();
    }

    void OpenPasswordSection(string inPhone, Action? inThen) => AddressableScenesSystem.OpenScene(AddressableScenesList.PasswordSection, () =>
    {
        PhoneSection.ClosePanel();
        PasswordSection.SetPhone(inPhone, CountryId);
        PasswordSection.OpenPanel();
        retryCount = 0;
        inThen?.Invoke();
        this.LetScriptGoOn();
    });

    void OpenCodeSection(Action? inThen) => AddressableScenesSystem.OpenScene(AddressableScenesList.EnterCodeSection, () =>
    {
        PhoneSection.ClosePanel();
        Need<EnterCodeSectionPanel>().Open(PhoneText.Write(Phone, CountryId));
        inThen?.Invoke();
    });

    /// <summary>Another code for the number that is signing up. When no more are sent, the last one is shown.</summary>
    public void ResendCode()
    {
        if (resendSmsCount < 1)
        {
            ShowPasswordPopUp();
            return;
        }
        var request = DataBaseManager.CreateGetRequest(ApiList.VerifyEnteredPhone());
        request.queryParams.Add("phone", Phone);
        request.queryParams.Add("countryId", CountryId);
        request.queryParams.Add("language", "ar");
        request.queryParams.Add("countryCode", CountryCode);
        DataBaseManager.SendRequestGeneric<CheckPhoneResult>(request, reply =>
        {
            if (reply is not { status: 201, data: { } sent })
            {
                PopUps.QuickError(UiTexts.Get(unexpectedErrorMessageId));
                return;
            }
            resendSmsCount--;
            AccessCode = sent.accessCode;
            Need<EnterCodeSectionPanel>().WaitForRequest();
        }, (error, status) =>
        {
            if (status == NothingPending) AskForNewCode();
            else if (status == spamErrorCode)
            {
                // More were sent than this device has heard of.
                resendSmsCount = 0;
                ShowPasswordPopUp();
            }
            else CodeFailed(error, status);
        });
    }

    /// <summary>
    /// The code that was sent is of no use any more. The number is checked again, as if it had just been typed, and the parent
    /// hears what has become of it: a new code was sent, or somebody has signed up with it meanwhile.
    /// </summary>
    public void AskForNewCode()
    {
        var old = AccessCode;
        Need<EnterCodeSectionPanel>().ReturnToPhone();
        LoginPhone(Phone, CountryId, () => PopUps.QuickError(UiTexts.Get(AccessCode.Length == 0 ? "SignUpPhoneKnown" : AccessCode == old ? unexpectedErrorMessageId : "SignUpCodeOld")), true);
    }

    /// <summary>The last code, as long as it is good.</summary>
    public void ShowPasswordPopUp()
    {
        if (resendSmsCount >= 1) return;
        var section = Need<EnterCodeSectionPanel>();
        // Else the end of the wait would show it again, over whoever is typing it.
        section.getAccessCodeButton.Stop();
        // What it says must not lie over whatever comes after the code.
        LearnCode(() => section.IsAlive() && Host.Input.IsReachable(section.returnButton), () => AddressableScenesSystem.OpenScene(AddressableScenesList.AccessCodePopUp, () =>
        {
            var panel = Need<AccessCodePopUpPanel>();
            panel.BindData(AccessCode);
            panel.OpenPanel();
        }));
    }

    /// <summary>Tells whether these digits are the code. There may be a newer one than this device has heard of: its answer got lost, or another device has asked for it.</summary>
    public void CheckCode(string inDigits, Action<bool> inThen)
    {
        if (IsRight()) inThen(true);
        else LearnCode(static () => true, () => inThen(IsRight()), inLocks: true);

        bool IsRight() => AccessCode.Trim() == inDigits;
    }

    /// <summary>Which code is good, only the back-end knows.</summary>
    /// <param name="inIsWanted">Whether somebody still waits for the answer.</param>
    void LearnCode(Func<bool> inIsWanted, Action inThen, bool inLocks = false)
    {
        var request = AskAbout(Phone, CountryId);
        Await(request);
        DataBaseManager.SendRequestGeneric<CheckPhoneResult>(request, reply =>
        {
            AccessCode = reply.data?.accessCode ?? "";
            if (!inIsWanted()) return;
            if (AccessCode.Length == 0) AskForNewCode();
            else inThen();
        }, (error, status) =>
        {
            if (inIsWanted()) CodeFailed(error, status);
        }, skipLock: !inLocks);
    }

    void CodeFailed(string inError, string inStatus)
    {
        Host.Log.Info("//. Error: " + inError);
        if (!DataBaseManager.IsKnown(inError)) PopUps.QuickError(UiTexts.Get(inStatus == spamErrorCode ? noMoreCodesMessageId : unexpectedErrorMessageId));
    }

    /// <summary>A forgotten password gives way to a new one.</summary>
    public void ResetPassword()
    {
        if (resetDialog.IsAlive())
        {
            resetDialog.SetPhone(Phone, CountryId);
            resetDialog.OpenDialog();
            return;
        }
        Need<AddressableObjectsSystem>().GetAsset(AddressableObjectsList.ForgotPasswordDialog, asset =>
        {
            resetDialog = (ResetPasswordDialog)asset;
            resetDialog.Initialize(Phone, CountryId);
            resetDialog.OnResetPassword += password => LoginAccount(Phone, password);
            resetDialog.OpenDialog();
        }, PasswordSection.Object);
    }

    public void LoginAccount(string inPhone, string inPassword)
    {
        var section = PasswordSection;
        var request = DataBaseManager.CreatePostRequest(ApiList.Login());
        Await(request);
        section.OpenLoadingScreen(() => GiveUp(section.CloseLoadingScreen, section.TypePassword));
        request.form.Add("phone", inPhone);
        request.form.Add("password", inPassword);
        request.form.Add("countryId", CountryId);
        request.form.Add("countryCode", CountryCode);
        request.form.Add("language", Host.Settings.Get(Models.playerPrefKeys.languageSettingsKey, "ar"));
        DataBaseManager.LogRequestBody(request);
        // The section's own cover keeps fingers off; the rest of the screen stays alive.
        DataBaseManager.SendRequestGeneric<LoginResult>(request, reply =>
        {
            if (reply.data is not { token: { token.Length: > 0 } token } result)
            {
                SignInFailed(section, "The answer to the sign-in holds no token", "");
                return;
            }
            Phone = inPhone;
            DataBaseManager.SetToken(token);
            Models.SignIn(result.parent, result.codeSent);
            SetConnectionToken(token.token);
            Application.LoadPlayerScene(PlayerSceneName.ParentHomeLoading);
        }, (error, status) => SignInFailed(section, error, status), skipLock: true);
    }

    void SignInFailed(PasswordSectionPanel inSection, string inError, string inStatus)
    {
        inSection.CloseLoadingScreen();
        Host.Log.Error($"Sign-in failed: {inError} ({inStatus})");
        if (inStatus == DataBaseManager.BusyStatus)
        {
            inSection.TypePassword();
            return;
        }
        if (inStatus == errorCode)
        {
            inSection.SayWrong(true);
            Log($"Error {inStatus} detected. Showing 'verify entered data' pop-up.");
            if (retryCount++ < DoubtsNumber)
            {
                var message = string.Format(null, UiTexts.Get(phoneNumberId), PhoneText.Write(Phone, CountryId)) + "\n" + UiTexts.Get(verifyEnteredDataId);
                PopUps.QuickChoice(message, inSection.TypePassword, inSection.ReturnToPhone, UiTexts.Get(correctNumberId), UiTexts.Get(inCorrectId), inYesIsNextStep: true, inYesIsHarmless: true);
            }
            else OfferNewPassword(inSection, UiTexts.Get("SignInWrongTitle") + "\n" + UiTexts.Get("SignInWrongText"));
            return;
        }
        Log(inStatus == spamErrorCode ? $"Spam {inStatus} error detected. Showing 'spam error message' pop-up." : "Unexpected {inStatus} status code: " + inStatus);
        if (inStatus == spamErrorCode) OfferNewPassword(inSection, UiTexts.Get(spamErrorMessageId));
        else PopUps.QuickError(UiTexts.Get(unexpectedErrorMessageId), inSection.TypePassword);
    }

    void OfferNewPassword(PasswordSectionPanel inSection, string inMessage) =>
        PopUps.QuickChoice(inMessage, ResetPassword, inSection.TypePassword, UiTexts.Get("SignInNewPassword"), UiTexts.Get("ButtonTryAgain"), inYesIsNextStep: true);

    /// <summary>Keeps the parent signed in until somebody signs out.</summary>
    public void SetConnectionToken(string inToken) => Host.Settings.SetSecret(Models.playerPrefKeys.accessToken, inToken);

    public override void ReleaseReferences()
    {
        phoneSection = null;
        passwordSection = null;
        popUps = null;
        resetDialog = null;
    }
}
