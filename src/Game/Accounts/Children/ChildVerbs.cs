using Norvel.App;

namespace Norvel.Accounts.Children;

/// <summary>How a child is shown that nobody has told much about yet.</summary>
public static class ChildVerbs
{
    /// <summary>Seconds between two looks at whether a picture has come.</summary>
    const float Glance = 0.25f;

    /// <summary>The picture that the child chose, or began with.</summary>
    public static Picture? Portrait(this UserModel inChild) => PortraitOf(inChild.avatarId);

    static Picture? PortraitOf(int inAvatar) => IsHere(inAvatar) ? Application.GetPlayerModel()!.avatarIconHolder.GetIcon(inAvatar) : GameHost.Current.Pictures.Get("hatching-chick");

    static bool IsHere(int inAvatar) => Application.GetPlayerModel()?.avatarIconHolder.HasIcon(inAvatar) == true;

    /// <summary>Shows a child's picture, also when it comes behind the open screen.</summary>
    public static void ShowPortrait(this Image inImage, int inAvatar)
    {
        inImage.Picture = PortraitOf(inAvatar);
        inImage.CancelCall(nameof(ShowPortrait));
        if (inAvatar > 0 && !IsHere(inAvatar)) inImage.CallLater(nameof(ShowPortrait), () => inImage.ShowPortrait(inAvatar), Glance);
    }

    /// <summary>The picture that the back-end will give the child: the one with the number of its gender, which it began with, follows that; one that it chose stays.</summary>
    public static int AvatarWith(this UserModel inChild, Gender inGender) =>
        inChild.avatarId == 0 || inChild.avatarId == inChild.gender ? (int)inGender : inChild.avatarId;

    /// <summary>A name that is missing is softer than one that is there.</summary>
    /// <param name="inMissingId">What stands in its place.</param>
    public static void ShowName(this Text inText, UserModel? inChild, string inMissingId = "PupilNoName")
    {
        var isNamed = inChild is { fullName.Length: > 0 };
        inText.Value = isNamed ? inChild!.fullName : Ui.UiTexts.Get(inMissingId);
        inText.Color = isNamed ? Ui.Look.Ink : Ui.Look.InkSoft;
    }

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
