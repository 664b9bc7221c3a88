namespace Norvel.Data;

/// <summary>Languages of chapters and questions. The languages of the program's own texts are numbered differently.</summary>
public enum ContentLanguage { None = 0, Arabic = 1, English = 10, French = 14 }

public static class ContentLanguageExtensions
{
    /// <summary>From which side it is read. Lessons that name no language are Arabic.</summary>
    public static LayoutType GetLayout(this ContentLanguage inLanguage) => inLanguage is ContentLanguage.English or ContentLanguage.French ? LayoutType.LTR : LayoutType.RTL;
}
