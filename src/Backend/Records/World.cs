/*
 * Holds plain data about countries with their states, and about languages with their interface
 * texts.
 */
namespace Norvel.Backend.Records;

sealed class Country
{
    public int id;
    public string name = "", countryCode = "", countryPhonePrefix = "";
    /// <summary>
    /// A State has no country id, so only its place in this list tells which country it belongs to.
    /// </summary>
    public List<State> states = [];
}

sealed class State
{
    public int id;
    public string name = "";
}

sealed class Language
{
    public int id;
    public string isoCode = "", name = "";
    public bool isDefault;
    public string isoCountry = "";
}

sealed class LanguageContent
{
    public int languageId;
    public string languageName = "", languageLayout = "";
    public List<UiText> content = [];
}

sealed class UiText
{
    public string textId = "", text = "";
    public int textSize;
}

sealed class IgnoredError
{
    public int id;
    public string name = "";
}
