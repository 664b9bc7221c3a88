using System.Globalization;
using System.Text.RegularExpressions;
using Norvel.App;
using Norvel.Presentation;

namespace Norvel.Ui;

/// <summary>
/// The program's own texts and its reading direction. <see cref="Get"/> uses the loaded text table. If there is none, as in the
/// authoring tool, it uses the texts that are delivered with the program. The methods for a given language always use these.
/// </summary>
public static partial class UiTexts
{
    sealed class BuiltIn
    {
        readonly Dictionary<string, LanguageContent> byCode = [];
        public LanguageContent Get(string inCode) => byCode.TryGetValue(inCode, out var texts) ? texts : byCode[inCode] = BuiltInTexts.Read(inCode);
    }

    static PlayerModels? Store => Application.GetDataModel() as PlayerModels;

    /// <summary>The code of the program's language: English until another one is known, and always for staff.</summary>
    static string Code
    {
        get
        {
            if (Store is not { } store) return "en";
            var chosen = GameHost.Current.Settings.Get(store.playerPrefKeys.languageSettingsKey);
            return chosen is "ar" or "fr" ? chosen : "en";
        }
    }

    static LanguageContent BuiltInFor(string inCode) => GameHost.Current.Service<BuiltIn>().Get(inCode);

    public static bool IsRightToLeft => Store?.appLanguagesData is { } table ? table.Layout == LayoutType.RTL : Code == "ar";

    /// <summary>The program's language, as exercises name it.</summary>
    public static ContentLanguage Language => Store?.appLanguagesData?.CurrentLanguageId switch
    {
        2 => ContentLanguage.French,
        3 => ContentLanguage.English,
        _ => ContentLanguage.Arabic
    };

    /// <summary>
    /// Returns a text for the program's own screens, without the vowel marks that it needs in play
    /// (<see cref="PlayLanguage"/>). If the text is missing, returns its id and logs an error.
    /// </summary>
    public static string Get(string inTextId)
    {
        var text = Store?.appLanguagesData?.Find(inTextId) ?? BuiltInFor(Code).ContentMap.GetValueOrDefault(inTextId);
        if (text == null) GameHost.Current.Log.Error($"language text with id = {inTextId} was not found");
        return text == null ? inTextId : ForScreens(text);
    }

    static string ForScreens(string inText) => VowelMark().Replace(inText, "");

    /// <summary>
    /// Without its shadda, a word such as "نحضّر" would be another one. The shadda is removed only after an article, where it is not usually written.
    /// </summary>
    [GeneratedRegex("[\u064B-\u0650\u0652\u0670]|(?<=\\bال\\w[\u064B-\u0650]?)\u0651")]
    private static partial Regex VowelMark();

    /// <summary>Returns day and month of a date such as "2027-06-30", as people say them. A text that is no date is returned as it is.</summary>
    public static string Day(string inDate, bool inWithYear = false)
    {
        if (!DateTime.TryParse(inDate, CultureInfo.InvariantCulture, out var date)) return inDate;
        var code = Language switch { ContentLanguage.French => "fr", ContentLanguage.English => "en", _ => "ar-TN" };
        return (code == "fr" && date.Day == 1 ? "1er" : date.Day.ToString(CultureInfo.InvariantCulture)) + " " + date.ToString(inWithYear ? "MMMM yyyy" : "MMMM", CultureInfo.GetCultureInfo(code));
    }

    /// <summary>Returns one text as it is used in play, in all languages of exercises.</summary>
    public static LanguageBasedLabel[] InAllLanguages(string inTextId) =>
    [
        new(ContentLanguage.Arabic, Find("ar", inTextId)), new(ContentLanguage.French, Find("fr", inTextId)), new(ContentLanguage.English, Find("en", inTextId))
    ];

    /// <summary>Returns a text for the program's own screens in the given language, or an empty text if it is missing.</summary>
    /// <param name="inCode">"ar", "fr" or "en".</param>
    public static string In(string inCode, string inTextId) => ForScreens(Find(inCode, inTextId));

    static string Find(string inCode, string inTextId) => BuiltInFor(inCode).ContentMap.GetValueOrDefault(inTextId) ?? "";
}
