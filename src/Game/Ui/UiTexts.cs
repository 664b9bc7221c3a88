using System.Globalization;
using System.Text.RegularExpressions;
using Norvel.App;
using Norvel.Presentation;

namespace Norvel.Ui;

/// <summary>
/// The program's own texts and its reading direction, for what is put together while it runs. Before the text table is there,
/// and in the authoring tool, the texts that lie beside the program serve.
/// </summary>
public static partial class UiTexts
{
    sealed class BuiltIn
    {
        readonly Dictionary<string, LanguageContent> byCode = [];
        public LanguageContent Get(string inCode) => byCode.TryGetValue(inCode, out var texts) ? texts : byCode[inCode] = BuiltInTexts.Read(inCode);
    }

    static PlayerModels? Store => Application.GetDataModel() as PlayerModels;

    /// <summary>English until a language is known. Staff work in it.</summary>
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

    /// <summary>The program's language among those that exercises are written in.</summary>
    public static ContentLanguage Language => Store?.appLanguagesData?.CurrentLanguageId switch
    {
        2 => ContentLanguage.French,
        3 => ContentLanguage.English,
        _ => ContentLanguage.Arabic
    };

    /// <summary>
    /// As the program's own screens say it: without the vowel marks that a text has for play (<see cref="PlayLanguage"/>).
    /// A text that nobody wrote shows its id, and one line in the log.
    /// </summary>
    public static string Get(string inTextId)
    {
        var text = Store?.appLanguagesData?.Find(inTextId) ?? BuiltInFor(Code).ContentMap.GetValueOrDefault(inTextId);
        if (text == null) GameHost.Current.Log.Error($"language text with id = {inTextId} was not found");
        return text == null ? inTextId : ForScreens(text);
    }

    static string ForScreens(string inText) => VowelMark().Replace(inText, "");

    /// <summary>Without its shadda "نحضّر" would be another word; behind an article nobody writes one.</summary>
    [GeneratedRegex("[\u064B-\u0650\u0652\u0670]|(?<=\\bال\\w[\u064B-\u0650]?)\u0651")]
    private static partial Regex VowelMark();

    /// <summary>Day and month of a date such as "2027-06-30", as people say them. What is no date stays as it is.</summary>
    public static string Day(string inDate)
    {
        if (!DateTime.TryParse(inDate, CultureInfo.InvariantCulture, out var date)) return inDate;
        var code = Language switch { ContentLanguage.French => "fr", ContentLanguage.English => "en", _ => "ar-TN" };
        return (code == "fr" && date.Day == 1 ? "1er" : date.Day.ToString(CultureInfo.InvariantCulture)) + " " + date.ToString("MMMM", CultureInfo.GetCultureInfo(code));
    }

    /// <summary>One text as play says it, in all languages that exercises are written in.</summary>
    public static LanguageBasedLabel[] InAllLanguages(string inTextId) =>
    [
        new(ContentLanguage.Arabic, Find("ar", inTextId)), new(ContentLanguage.French, Find("fr", inTextId)), new(ContentLanguage.English, Find("en", inTextId))
    ];

    /// <summary>As <see cref="Get"/> would say it in another language than that of the program.</summary>
    /// <param name="inCode">"ar", "fr" or "en".</param>
    public static string In(string inCode, string inTextId) => ForScreens(Find(inCode, inTextId));

    static string Find(string inCode, string inTextId) => BuiltInFor(inCode).ContentMap.GetValueOrDefault(inTextId) ?? "";
}
