/*
 * Holds plain data without logic: languages, the interface texts of one language with their sizes,
 * ignored errors, messages and log lines.
 */
namespace Norvel.Backend.Records;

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
    /// <summary>
    /// Each entry has only its textId, so the language is known from the LanguageContent around it.
    /// </summary>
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

sealed class Message
{
    /// <summary>
    /// Counts as success unless the code that creates the message sets another status.
    /// </summary>
    public int status = 200;
    public string message = "";
}

/// <summary>One line of a device's log: all texts, as the device wrote them.</summary>
sealed class LogRecord
{
    public string className = "", functionName = "", gameObjectName = "", message = "";
    public string loggedAt = "", errorThrownAt = "", logType = "", scene = "", action = "";
}
