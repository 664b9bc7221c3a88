using Norvel.App;
using Norvel.Presentation;

namespace Norvel.Ui;

/// <summary>The list for the language of the open question. Choosing another language changes the reading direction of the question's fields.</summary>
public sealed class MLDropDown : SceneBehaviour
{
    MLSystem? system;

    /// <summary>Raised when a language was chosen for the question, even if it is the current one.</summary>
    public event Action<int>? OnUpdateQuestionLanguage;

    public CustomDropDown list = null!;

    MLSystem System => system ??= Need<MLSystem>();

    public static MLDropDown Build(Builder inInside, string inName)
    {
        var list = inInside.DropDown(inName);
        return list.Object.Add(new MLDropDown { list = list });
    }

    public void Initialize(Language inCurrentLang)
    {
        list.Initialize();
        list.SetItems(System.AvailableLanguages.Select(static language => (language.language, language.label)));
        list.SelectById(inCurrentLang.language, true, true);
        list.OnSelectNewElement += item =>
        {
            Change(item.Id);
            OnUpdateQuestionLanguage?.Invoke(item.Id);
        };
    }

    /// <summary>Shows the language of a question that was just opened.</summary>
    public void SelectLanguage(int inLanguageId)
    {
        if (!System.AvailableLanguages.Any(language => language.language == inLanguageId))
            throw new KeyNotFoundException(ExceptionHandler.NotFound($"LanguageId:[{inLanguageId}]", "language", "availableLanguages"));
        list.SelectById(inLanguageId, true, true);
        Change(inLanguageId);
    }

    void Change(int inLanguage)
    {
        if (System.CurrentLanguage?.language != inLanguage) System.ChangeLanguage(inLanguage);
    }

    public override void ReleaseReferences()
    {
        OnUpdateQuestionLanguage = null;
        system = null;
    }
}
