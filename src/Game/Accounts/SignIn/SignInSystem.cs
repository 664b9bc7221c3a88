using System.Globalization;
using Norvel.App;
using Norvel.App.Tools;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts.SignIn;

/// <summary>What the back-end knows about a phone number.</summary>
public sealed class CheckPhoneResult
{
    /// <summary>Sent to the phone of somebody new; empty for an account that exists.</summary>
    public string accessCode = "";
    public int resendSmsCount;
}

/// <summary>Signs parents in: first the phone number, then the four digits. It leads from one section of the screen to the next.</summary>
public sealed class SignInSystem : AppSystem, IAssignable
{
    PhoneSectionPanel? phoneSection;
    PasswordSectionPanel? passwordSection;
    PlayerPopUpsSystem? popUps;

    // Entries of the text table.
    public string invalidNumberMessageId = "SignInPhoneInvalid", unknownNumberMessageId = "SignInPhoneUnknown", unexpectedErrorMessageId = "SignInFailed";
    public string verifyEnteredDataId = "SignInCheckData", spamErrorMessageId = "SignInTooMany", phoneNumberId = "SignInPhoneLabel";
    public string correctNumberId = "SignInNumberRight", inCorrectId = "SignInNumberWrong";

    // Status codes of the back-end.
    public string errorCode = "401", spamErrorCode = "429", invalidNumberCode = "422";

    /// <summary>Number and country of the last check that was answered.</summary>
    public string Phone { get; private set; } = "";
    public int CountryId { get; private set; }
    public string CountryCode { get; private set; } = "";

    static PlayerModels Models => Application.GetPlayerModel()!;
    PhoneSectionPanel PhoneSection => phoneSection = phoneSection.OrNull() ?? Need<PhoneSectionPanel>();
    PasswordSectionPanel PasswordSection => passwordSection = passwordSection.OrNull() ?? Need<PasswordSectionPanel>();
    PlayerPopUpsSystem PopUps => popUps ??= Need<PlayerPopUpsSystem>();

    public void Assign()
    {
        PhoneSection.InitCountries(InReadingOrder(Models.availableCountries), true);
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

    public void LoginPhone(string inPhone, int countryId)
    {
        CountryCode = Models.availableCountries.Find(c => c.id == countryId).countryCode ?? "";
        var section = PhoneSection;
        section.CloseDropDown();
        var request = DataBaseManager.CreatePostRequest(ApiList.VerifyEnteredPhone());
        request.form.Add("phone", inPhone);
        request.form.Add("countryId", countryId);
        request.form.Add("countryCode", CountryCode);
        section.OpenLoadingScreen();
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequestGeneric<CheckPhoneResult>(request, reply =>
        {
            CountryId = countryId;
            Phone = inPhone;
            section.CloseLoadingScreen();
            if (reply is not { status: 200, data: { } known }) PopUps.QuickError(UiTexts.Get(unexpectedErrorMessageId), section.TypePhone);
            else if (string.IsNullOrEmpty(known.accessCode)) OpenPasswordSection(inPhone);
            else PopUps.QuickError(UiTexts.Get(unknownNumberMessageId), section.TypePhone);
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
            PopUps.QuickError(UiTexts.Get(status == invalidNumberCode ? invalidNumberMessageId : unexpectedErrorMessageId), section.TypePhone);
        });
    }

    void OpenPasswordSection(string inPhone) => AddressableScenesSystem.OpenScene(AddressableScenesList.PasswordSection, () =>
    {
        PhoneSection.ClosePanel();
        PasswordSection.SetPhone(inPhone);
        PasswordSection.OpenPanel();
        this.LetScriptGoOn();
    });

    public void LoginAccount(string inPhone, string inPassword)
    {
        var section = PasswordSection;
        section.OpenLoadingScreen();
        var request = DataBaseManager.CreatePostRequest(ApiList.Login());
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
            Models.parentUser = result.parent;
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
            inSection.passwordField.SetAsWrong();
            Log($"Error {inStatus} detected. Showing 'verify entered data' pop-up.");
            var message = $"{UiTexts.Get(phoneNumberId)} : {PhoneInputField.Group(Phone)} \n {UiTexts.Get(verifyEnteredDataId)}";
            PopUps.QuickChoice(message, inSection.TypePassword, inSection.ReturnToPhone, UiTexts.Get(correctNumberId), UiTexts.Get(inCorrectId), inYesIsNextStep: true);
            return;
        }
        Log(inStatus == spamErrorCode ? $"Spam {inStatus} error detected. Showing 'spam error message' pop-up." : "Unexpected {inStatus} status code: " + inStatus);
        PopUps.QuickError(UiTexts.Get(inStatus == spamErrorCode ? spamErrorMessageId : unexpectedErrorMessageId), inSection.TypePassword);
    }

    /// <summary>Keeps the parent signed in until somebody signs out.</summary>
    public void SetConnectionToken(string inToken) => Host.Settings.SetSecret(Models.playerPrefKeys.accessToken, inToken);

    public override void ReleaseReferences()
    {
        phoneSection = null;
        passwordSection = null;
        popUps = null;
    }
}
