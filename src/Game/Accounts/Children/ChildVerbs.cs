using Norvel.App;

namespace Norvel.Accounts.Children;

/// <summary>How a child is shown that nobody has told much about yet.</summary>
public static class ChildVerbs
{
    /// <summary>Pictures with the numbers of the genders are those that children begin with.</summary>
    const int LastDefaultAvatar = 2;

    /// <summary>The picture that the child chose, or began with.</summary>
    public static Picture? Portrait(this UserModel inChild) => PortraitOf(inChild.avatarId);

    public static Picture? PortraitOf(int inAvatar) =>
        inAvatar == 0 ? GameHost.Current.Pictures.Get("hatching-chick") : Application.GetPlayerModel()?.avatarIconHolder.GetIcon(inAvatar);

    /// <summary>A picture that the child chose stays; the one it began with follows the gender, as the back-end has it, too.</summary>
    public static int AvatarWith(this UserModel inChild, Gender inGender) =>
        inChild.avatarId > LastDefaultAvatar || inGender == Gender.None ? inChild.avatarId : (int)inGender;

    /// <summary>A name that is missing is softer than one that is there.</summary>
    /// <param name="inMissingId">What stands in its place.</param>
    public static void ShowName(this Text inText, UserModel? inChild, string inMissingId = "PupilNoName")
    {
        var isNamed = inChild is { fullName.Length: > 0 };
        inText.Value = isNamed ? inChild!.fullName : Ui.UiTexts.Get(inMissingId);
        inText.Color = isNamed ? Ui.Look.Ink : Ui.Look.InkSoft;
    }

    /// <summary>What a form says about a child that was not saved.</summary>
    /// <returns>A text id.</returns>
    public static string NotSaved(string inStatus) => inStatus == "401" ? "PupilSignedOut" : "PupilNotSaved";

    /// <summary>A text about the child. One without a name has words of its own in its place.</summary>
    public static string Sentence(this UserModel? inChild, string inTextId)
    {
        var name = inChild is { fullName.Length: > 0 } ? inChild.fullName : Ui.UiTexts.Get("PupilThis");
        var text = Ui.UiTexts.Get(inTextId);
        // "La page de Salma", but "la page d’Adam".
        if ("AEIOUÀÂÉÈÊËÎÏÔÙÛÜ".Contains(char.ToUpperInvariant(name[0]))) text = text.Replace(" de {0}", " d’{0}", StringComparison.Ordinal);
        var sentence = string.Format(null, text, name);
        // A long name in another script must not turn the sentence round.
        return (Ui.Reading.Program.FromRight ? ArabicText.FromRight : ArabicText.FromLeft).ToString() + char.ToUpperInvariant(sentence[0]) + sentence[1..];
    }
}
