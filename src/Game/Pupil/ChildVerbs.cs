using Norvel.App;

namespace Norvel.Pupil;

/// <summary>Extension methods that show a child's picture and name, or a replacement if they are missing.</summary>
public static class ChildVerbs
{
    /// <summary>Seconds between two checks whether a picture is loaded.</summary>
    const float Glance = 0.25f;

    /// <summary>The picture that the child has chosen or was given first. A chick replaces it until it is loaded.</summary>
    public static Picture? Portrait(this UserModel inChild) => PortraitOf(inChild.avatarId);

    static Picture? PortraitOf(int inAvatar) => IsHere(inAvatar) ? Application.GetPlayerModel()!.avatarIconHolder.GetIcon(inAvatar) : GameHost.Current.Pictures.Get("hatching-chick");

    static bool IsHere(int inAvatar) => Application.GetPlayerModel()?.avatarIconHolder.HasIcon(inAvatar) == true;

    /// <summary>Shows a child's picture. If it isn't loaded yet, it appears later.</summary>
    public static void ShowPortrait(this Image inImage, int inAvatar)
    {
        inImage.Picture = PortraitOf(inAvatar);
        inImage.CancelCall(nameof(ShowPortrait));
        if (inAvatar > 0 && !IsHere(inAvatar)) inImage.CallLater(nameof(ShowPortrait), () => inImage.ShowPortrait(inAvatar), Glance);
    }

    /// <summary>
    /// Returns the picture that the back-end will give the child. The first picture has the same number as the gender and changes with it;
    /// a picture that the child has chosen stays.
    /// </summary>
    public static int AvatarWith(this UserModel inChild, Gender inGender) =>
        inChild.avatarId == 0 || inChild.avatarId == inChild.gender ? (int)inGender : inChild.avatarId;

    /// <summary>Shows a child's name. The text that replaces a missing name has a softer colour.</summary>
    /// <param name="inMissingId">The text id of the replacement.</param>
    public static void ShowName(this Text inText, UserModel? inChild, string inMissingId = "PupilNoName")
    {
        var isNamed = inChild is { fullName.Length: > 0 };
        inText.Value = isNamed ? inChild!.fullName : Ui.UiTexts.Get(inMissingId);
        inText.Color = isNamed ? Ui.Look.Ink : Ui.Look.InkSoft;
    }

    /// <summary>The name of the child's school year, in the current language.</summary>
    public static string Year(this UserModel? inChild) =>
        Application.GetPlayerModel()!.levels.Find(level => level.id == inChild?.levelId)?.name ?? inChild?.level?.name ?? "";

    /// <summary>Returns a text with the child's name in it. A general word replaces a missing name.</summary>
    public static string Sentence(this UserModel? inChild, string inTextId)
    {
        var name = inChild is { fullName.Length: > 0 } ? inChild.fullName : Ui.UiTexts.Get("PupilThis");
        var text = Ui.UiTexts.Get(inTextId);
        // In French it is "La page de Salma", but "la page d’Adam".
        if ("AEIOUÀÂÉÈÊËÎÏÔÙÛÜ".Contains(char.ToUpperInvariant(name[0]))) text = text.Replace(" de {0}", " d’{0}", StringComparison.Ordinal);
        var sentence = string.Format(null, text, name);
        // The mark sets the direction of the sentence, which would otherwise follow a name in another script.
        return (Ui.Reading.Program.FromRight ? ArabicText.FromRight : ArabicText.FromLeft).ToString() + char.ToUpperInvariant(sentence[0]) + sentence[1..];
    }
}
