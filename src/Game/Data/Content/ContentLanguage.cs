namespace Norvel.Data;

/// <summary>The languages of chapters and questions. The languages of the program's own texts are numbered differently.</summary>
public enum ContentLanguage { None = 0, Arabic = 1, English = 10, French = 14 }

public static class ContentLanguageExtensions
{
    /// <summary>Returns the reading direction. Lessons without a language are in Arabic.</summary>
    public static LayoutType GetLayout(this ContentLanguage inLanguage) => inLanguage is ContentLanguage.English or ContentLanguage.French ? LayoutType.LTR : LayoutType.RTL;

    /// <summary>Returns the language's code, "ar", "fr" or "en", which the back-end and the settings use.</summary>
    public static string GetCode(this ContentLanguage inLanguage) => inLanguage switch { ContentLanguage.English => "en", ContentLanguage.French => "fr", _ => "ar" };
}
