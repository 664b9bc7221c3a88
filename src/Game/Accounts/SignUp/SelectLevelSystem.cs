/*
 * Creates an account on the server for the school year that the user picks. ShowAvailableLevels
 * builds the cards and opens the panel; a picked card calls LoadLevel, which posts its level with
 * the phone, code and country. A complete reply goes to Welcome, which signs the parent in, enters
 * the child and hands on the token. A refused code or too many tries leads back to SignIn.
 */
using Norvel.Accounts.SignIn;
using Norvel.App;
using Norvel.Pet.Choice;
using Norvel.Pupil;
using Norvel.Server;

namespace Norvel.Accounts.SignUp;

/// <summary>Creates the account, with a first child in the school year that is chosen here.</summary>
public sealed class SelectLevelSystem : AppSystem
{
    public struct SignUpData
    {
        public UserModel? parent, student;
        public AccessToken? token;
    }

    const string CodeRefused = "422", TooManyTries = "429";

    /// <summary>
    /// Keeps ShowAvailableLevels from adding a second set of cards when the panel is opened again.
    /// </summary>
    bool isGenerated;

    public string levelCardName = nameof(LevelCardButton);

    static SelectLevelPanel Panel => Need<SelectLevelPanel>();
    static SignInSystem SignIn => Need<SignInSystem>();

    public void ShowAvailableLevels()
    {
        if (!isGenerated) GenerateLevelCards();
        Panel.SayWrong("");
        Panel.OpenPanel();
    }

    public void GenerateLevelCards()
    {
        foreach (var card in LevelCards.Make(levelCardName, LoadLevel)) Panel.AddChild(card);
        isGenerated = true;
        Panel.UpdateLayout();
    }

    public void LoadLevel(LevelCardButton inCard)
    {
        var (level, signIn) = (inCard.Data!, SignIn);
        var code = Need<EnterCodeSectionPanel>().accessCodeFields.Value;
        var request = DataBaseManager.CreatePostRequest(ApiList.CreateIncompleteAccounts());
        request.form.Add("phone", signIn.Phone);
        request.form.Add("password", code);
        request.form.Add("levelId", level.id);
        request.form.Add("countryId", signIn.CountryId);
        request.form.Add("countryCode", signIn.CountryCode);
        Panel.SayWrong("");
        DataBaseManager.SendRequestGeneric<SignUpData>(request, reply =>
        {
            // A reply that lacks the parent or student, or whose token has length 0, counts as a
            // failure although the request succeeded.
            if (reply.data is { parent: { } parent, student: { } student, token: { token.Length: > 0 } token }) Welcome(parent, student, token);
            else Panel.SayWrong("FormUnheard");
        }, (error, status) =>
        {
            Host.Log.Error("Some Error Occured: " + error);
            // This comes before the status check: a known error with status 422 leaves the panel
            // open and asks for no new code.
            if (DataBaseManager.IsKnown(error)) return;
            if (status is CodeRefused or TooManyTries)
            {
                Panel.ClosePanel();
                SignIn.AskForNewCode();
            }
            else Panel.SayWrong("FormUnheard");
        });
    }

    void Welcome(UserModel inParent, UserModel inStudent, AccessToken inToken)
    {
        var models = Application.GetPlayerModel()!;
        models.SignIn(inParent, inHasCode: false);
        // Replaces the whole list, so the new child is its one entry.
        models.parentChildren = [inStudent];
        models.Enter(inStudent);
        DataBaseManager.SetToken(new AccessToken { type = "Bearer", token = inToken.token });
        SignIn.SetConnectionToken(inToken.token);
        Need<TumboSelectorSystem>().LoadRenderer(inStudent);
    }

    public override void ReleaseReferences() => isGenerated = false;
}
