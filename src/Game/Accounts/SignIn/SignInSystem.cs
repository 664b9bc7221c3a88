using System.Globalization;
using Norvel.Accounts.Care;
using Norvel.Accounts.SignUp;
using Norvel.App;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Accounts.SignIn;

/// <summary>What the back-end knows about a phone number.</summary>
public sealed class CheckPhoneResult
{
    /// <summary>The value of <see cref="accessCode"/> when the back-end sends no codes: the administrator of the school reads them out.</summary>
    public const string AtSchool = "-";
    /// <summary>The value of <see cref="accessCode"/> when a common back-end has sent a code by text message. The response doesn't contain it.</summary>
    public const string BySms = "sms";

    /// <summary>The number as the account has it, with or without a 0 before it. Empty if the number has no account.</summary>
    public string phone = "";
    /// <summary>The country of that account. The parent may have chosen another one by mistake.</summary>
    public int countryId;
    /// <summary>The code that was sent to a phone number without an account; empty if there is one.</summary>
    public string accessCode = "";
    public int resendSmsCount;
}

/// <summary>
/// Signs parents in: first it asks for the phone number, then for the password or, if the number is new, for the code that was sent to it.
/// </summary>
public sealed class SignInSystem : AppSystem, IAssignable
{
    const string NothingPending = "404";
    /// <summary>How often a wrong password leads to the question whether the phone number is right. After that, the parent is offered a new password.</summary>
    const int DoubtsNumber = 2;

    PhoneSectionPanel? phoneSection;
    PasswordSectionPanel? passwordSection;
    PlayerPopUpsSystem? popUps;
    ResetPasswordDialog? resetDialog;
    int resendSmsCount, retryCount;
    /// <summary>The number of the request whose response the parent waits for. Responses to earlier or cancelled requests are ignored.</summary>
    int turn;
    CancellationTokenSource patience = new();

    // Ids of texts.
    public string invalidNumberMessageId = "SignInPhoneInvalid", unexpectedErrorMessageId = "SignInFailed";
    public string verifyEnteredDataId = "SignInCheckData", spamErrorMessageId = "SignInTooMany", phoneNumberId = "SignInPhoneIs";
    public string correctNumberId = "SignInNumberRight", inCorrectId = "SignInNumberWrong", noMoreCodesMessageId = "SignUpNoMoreCodes";

    // Status codes of the back-end.
    public string errorCode = "401", spamErrorCode = "429", invalidNumberCode = "422";

    /// <summary>The phone number that the back-end has checked last, and its country.</summary>
    public string Phone { get; private set; } = "";
    public int CountryId { get; private set; }
    public string CountryCode => CodeOf(CountryId);
    /// <summary>The code that was sent to a phone number without an account.</summary>
    public string AccessCode { get; private set; } = "";
    bool IsCodeAtSchool => AccessCode == CheckPhoneResult.AtSchool;

    PhoneSectionPanel PhoneSection => phoneSection = phoneSection.OrNull() ?? Need<PhoneSectionPanel>();
    PasswordSectionPanel PasswordSection => passwordSection = passwordSection.OrNull() ?? Need<PasswordSectionPanel>();
    PlayerPopUpsSystem PopUps => popUps ??= Need<PlayerPopUpsSystem>();

    public void Assign()
    {
        PhoneSection.Countries.Begin(InReadingOrder(Models.availableCountries));
        this.LetScriptGoOn();
    }

    /// <summary>
    /// Sorts countries by name, after the one of the family that signed in last, or at first the one that this computer is
    /// set to. If the list doesn't contain that one, the back-end's first country comes first.
    /// </summary>
    List<Country> InReadingOrder(List<Country> inCountries)
    {
        var here = Host.Settings.Get(Models.playerPrefKeys.lastCountryKey, Host.Service<ProgramSettings>().Country);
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

    /// <param name="inThen">Called when it is known whether the number has an account, and the next section is open.</param>
    /// <param name="inIsNew">Whether the parent signs up. Then the back-end ignores accounts with the same digits in other countries.</param>
    public void LoginPhone(string inPhone, int countryId, Action? inThen = null, bool inIsNew = false)
    {
        var section = PhoneSection;
        section.CloseDropDown();
        var request = AskAbout(inPhone, countryId);
        if (!inIsNew) request.form.Add("elsewhere", 1);
        Await(request);
        section.OpenLoadingScreen(() => GiveUp(section.CloseLoadingScreen, section.TypePhone));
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
                // A message has already said that the server is overloaded, and the parent has chosen not to retry.
                section.TypePhone();
                return;
            }
            if (status != invalidNumberCode) Host.Log.Error("The phone number could not be checked: " + error);
            PopUps.QuickError(UiTexts.Get(status == invalidNumberCode ? invalidNumberMessageId : status == spamErrorCode ? noMoreCodesMessageId : unexpectedErrorMessageId), section.TypePhone);
        }, skipLock: true);
    }

    /// <summary>Asks whether an account with the same digits in another country is the one of this parent.</summary>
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
        CancelRequest();
        var mine = turn;
        inRequest.isWanted = () => mine == turn;
        inRequest.stop = patience.Token;
    }

    void GiveUp(Action inUncover, Action inTypeAgain)
    {
        CancelRequest();
        inUncover();
        inTypeAgain();
    }

    /// <summary>Cancels the current request, so that its response is ignored.</summary>
    public void CancelRequest()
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
        Need<EnterCodeSectionPanel>().Open(PhoneText.Write(Phone, CountryId), AccessCode);
        inThen?.Invoke();
    });

    /// <summary>Sends another code to the number that is signing up. If no more codes can be sent, shows the last one.</summary>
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
            (AccessCode, resendSmsCount) = (sent.accessCode, sent.resendSmsCount);
            var section = Need<EnterCodeSectionPanel>();
            // The last code was sent, but the parent may have to ask the school for this one.
            section.SayPhone(PhoneText.Write(Phone, CountryId), AccessCode);
            section.WaitForRequest();
        }, (error, status) =>
        {
            if (status == NothingPending) AskForNewCode();
            else if (status == spamErrorCode)
            {
                // The back-end sends no more codes: it has sent more than this device knows of.
                resendSmsCount = 0;
                ShowPasswordPopUp();
            }
            else CodeFailed(error, status);
        });
    }

    /// <summary>
    /// Called when the code that was sent is no longer valid. Checks the phone number again, as if it had just been typed, and tells the parent
    /// the result: a new code was sent, or the number has an account meanwhile.
    /// </summary>
    public void AskForNewCode()
    {
        var old = AccessCode;
        Need<EnterCodeSectionPanel>().ReturnToPhone();
        LoginPhone(Phone, CountryId, () => PopUps.QuickError(UiTexts.Get(
            AccessCode.Length == 0 ? "SignUpPhoneKnown" : IsCodeAtSchool ? "SignUpCodeOldAtSchool" : AccessCode == old && old != CheckPhoneResult.BySms ? unexpectedErrorMessageId : "SignUpCodeOld")), true);
    }

    /// <summary>Shows the last code, if it is still valid and no more codes can be sent.</summary>
    public void ShowPasswordPopUp()
    {
        if (resendSmsCount >= 1) return;
        var section = Need<EnterCodeSectionPanel>();
        // The end of the countdown would show the code once more, while the parent may already be typing it.
        section.getAccessCodeButton.Stop();
        // If the parent has left the section before the response arrives, the card with the code must not cover the next panel.
        LearnCode(() => section.IsAlive() && Host.Keyboard.IsReachable(section.returnButton), () => AddressableScenesSystem.OpenScene(AddressableScenesList.AccessCodePopUp, () =>
        {
            var panel = Need<AccessCodePopUpPanel>();
            panel.BindData(AccessCode);
            panel.OpenPanel();
        }));
    }

    /// <summary>
    /// Tells the caller whether these digits are the code. There may be a newer code than this device knows: the response with it got lost,
    /// or another device has requested it.
    /// </summary>
    public void CheckCode(string inDigits, Action<bool> inThen)
    {
        if (IsRight()) inThen(true);
        else LearnCode(static () => true, () => inThen(IsRight()), inDigits);

        bool IsRight() => AccessCode.Trim() == inDigits;
    }

    /// <summary>Asks the back-end which code is valid. If there is none any more, the back-end sends a new one.</summary>
    /// <param name="inIsWanted">Whether the response is still needed when it arrives.</param>
    /// <param name="inDigits">What the parent has typed. A common back-end returns the code only if these digits are right.</param>
    void LearnCode(Func<bool> inIsWanted, Action inThen, string inDigits = "")
    {
        var request = AskAbout(Phone, CountryId);
        if (inDigits.Length > 0) request.form.Add("code", inDigits);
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
        }, skipLock: inDigits.Length == 0);
    }

    void CodeFailed(string inError, string inStatus)
    {
        Host.Log.Info("//. Error: " + inError);
        if (!DataBaseManager.IsKnown(inError)) PopUps.QuickError(UiTexts.Get(inStatus != spamErrorCode ? unexpectedErrorMessageId : IsCodeAtSchool ? "SignUpCodeWrongAtSchool" : noMoreCodesMessageId));
    }

    /// <summary>Lets a parent who forgot the password get a new one.</summary>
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
        // The section has its own cover, so the rest of the screen needn't be locked.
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

    /// <summary>Stores the token, which keeps the parent signed in until the next sign-out, also after a restart.</summary>
    public void SetConnectionToken(string inToken) => Host.Settings.SetSecret(Models.playerPrefKeys.accessToken, inToken);

    public override void ReleaseReferences()
    {
        phoneSection = null;
        passwordSection = null;
        popUps = null;
        resetDialog = null;
    }
}
