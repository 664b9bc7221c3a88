using Norvel.App;

namespace Norvel.Ui;

/// <summary>Whether a subject or chapter can be opened.</summary>
public enum ButtonState { ComingSoon = 0, Locked = 2, Unlocked = 3 }

/// <summary>A button that opens a subject or a chapter, or says why it can't be opened.</summary>
public sealed class MultiStateButton : SceneBehaviour
{
    public event Action? OnClick;

    public Button button = null!;
    public Dictionary<ButtonState, LanguageBasedLabel[]> captions = new()
    {
        [ButtonState.ComingSoon] = UiTexts.InAllLanguages("SubjectsComingSoon"),
        [ButtonState.Locked] = UiTexts.InAllLanguages("ChapterLockedShort"),
        [ButtonState.Unlocked] = UiTexts.InAllLanguages("ChapterDetailsStart"),
    };

    public static MultiStateButton Build(Builder inInside, string inName)
    {
        var button = inInside.Push(inName, "", Look.Primary, Look.Huge);
        return button.Object.Add(new MultiStateButton { button = button });
    }

    public void Initialize() => button.OnClick += TestClickMultiStateBtn;

    public void SetButtonState(ButtonState inState, SubjectModel inSubject, bool isEnabled, ChapterModel? inChapterModel) =>
        SetButtonState(inState, (ContentLanguage)(inChapterModel?.language ?? inSubject.language), isEnabled);

    /// <summary>Shows the state. If the subject or chapter can't be opened, the button is disabled, and shows a lock and one word.</summary>
    public void SetButtonState(ButtonState inState, ContentLanguage inLanguage, bool isEnabled)
    {
        var labels = captions[inState];
        var caption = labels.LabelFor(inLanguage);
        var dress = button.Dress();
        dress.Label!.Value = caption.Length > 0 ? caption : labels[0].label;
        button.Interactable = isEnabled && inState == ButtonState.Unlocked;
        if (inState == ButtonState.Unlocked) dress.HideGlyph();
        else dress.ShowGlyph("lock", inSize: 52, inReading: new(inLanguage));
    }

    /// <summary>Does the same as a tap on the button.</summary>
    public void TestClickMultiStateBtn() => OnClick?.Invoke();

    public void RemoveEvents() => OnClick = null;
    public override void ReleaseReferences() => RemoveEvents();
}
