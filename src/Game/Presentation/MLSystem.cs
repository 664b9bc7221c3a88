using Norvel.App;

namespace Norvel.Presentation;

/// <summary>A language that exercises are written in.</summary>
public sealed class Language
{
    public int id;
    /// <summary>The number that chapters use for this language: see <see cref="ContentLanguage"/>.</summary>
    public int language;
    public LayoutType layout;
    public Picture? flag;
    public string label = "";
}

/// <summary>The language of the open exercises. It follows the chapter, not the program's own language.</summary>
public sealed class MLSystem : AppSystem
{
    sealed class Listeners { public Action<Language>? OnLanguageChanged; }

    Language? current;

    public int startLanguage = (int)ContentLanguage.Arabic;
    public List<Language> languages =
    [
        new() { id = 1, language = (int)ContentLanguage.Arabic, layout = LayoutType.RTL, label = "العربية" },
        new() { id = 2, language = (int)ContentLanguage.French, layout = LayoutType.LTR, label = "Français" },
        new() { id = 3, language = (int)ContentLanguage.English, layout = LayoutType.LTR, label = "English" },
    ];

    /// <summary>
    /// Raised when the language of the exercises changes. The whole program shares this event, so listeners must unsubscribe when they are destroyed.
    /// </summary>
    public static event Action<Language>? OnLanguageChanged
    {
        add => GameHost.Current.Service<Listeners>().OnLanguageChanged += value;
        remove => GameHost.Current.Service<Listeners>().OnLanguageChanged -= value;
    }

    public Language? CurrentLanguage { get => current; set => current = value; }
    public IReadOnlyList<Language> AvailableLanguages => languages;
    public int DefaultLanguage => startLanguage;

    public override void Initialize()
    {
        base.Initialize();
        ChangeLanguage(startLanguage);
        Raise();
    }

    public void ChangeLanguage(int inLanguage)
    {
        if (languages.Find(l => l.language == inLanguage) is not { } wanted)
        {
            Host.Log.Error("selected language it's not available !!");
            return;
        }
        if (wanted == current)
        {
            Host.Log.Info($"Current language already = {(ContentLanguage)inLanguage}");
            return;
        }
        current = wanted;
        Raise();
    }

    void Raise()
    {
        Host.Display.RedrawAll();
        if (current != null) Host.Raise(Host.Service<Listeners>().OnLanguageChanged, current);
    }

    /// <summary>In the authoring tool, always returns the language of the open chapter.</summary>
    public Language? GetLanguageById(int inLanguage)
    {
        if (Application.Section == AppSection.Editor) inLanguage = Application.GetEditorModel()?.selectedChapter?.language ?? 0;
        return languages.Find(l => l.language == inLanguage);
    }

    public void SetArabic() => ChangeLanguage((int)ContentLanguage.Arabic);
    public void SetEnglish() => ChangeLanguage((int)ContentLanguage.English);
    public void SetFrench() => ChangeLanguage((int)ContentLanguage.French);

    public override void ReleaseReferences() { }
}
