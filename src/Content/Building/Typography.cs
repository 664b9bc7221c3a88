namespace Norvel.Content.Building;

static class Typography
{
    const int French = 14;

    /// <summary>French sets a blank before "?", "!", ":" and ";" and inside « »: one at which no line may break.</summary>
    public static string Write(string inText, int inLanguage) => inLanguage != French ? inText : inText
        .Replace(" ?", "\u00a0?").Replace(" !", "\u00a0!").Replace(" :", "\u00a0:").Replace(" ;", "\u00a0;")
        .Replace("« ", "«\u00a0").Replace(" »", "\u00a0»");
}
