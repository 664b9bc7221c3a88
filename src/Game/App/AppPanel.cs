using Norvel.Presentation;
using Norvel.Server;

namespace Norvel.App;

/// <summary>A screen or a part of one. It fades in and out, and shows its texts in the program's language.</summary>
public abstract class AppPanel : SceneBehaviour
{
    Canvas? canvas;
    CanvasGroup? group;
    Tween? fade;

    /// <summary>True for a panel that opens with the scene and never closes.</summary>
    public bool permanent;
    public List<LanguageSetter> changeableTexts = [];
    public List<LayoutElement> layoutElements = [];

    protected Application Application { get; private set; } = null!;
    public bool IsOpen { get; protected set; }

    public Canvas Canvas => canvas ??= Get<Canvas>() ?? Object.Add<Canvas>();
    public CanvasGroup CanvasGroup => group ??= Get<CanvasGroup>() ?? Object.Add<CanvasGroup>();

    public virtual void Initialize(Application app)
    {
        Application = app;
        IsOpen = true;
        UpdateLanguageLayout();
        if (permanent) OpenPanelImmediately();
    }

    /// <summary>
    /// Updates the panel's <see cref="LanguageSetter"/>s and <see cref="LayoutElement"/>s to the chosen language. No screen has any: screens set their texts
    /// and positions when they are built.
    /// </summary>
    public virtual void UpdateLanguageLayout()
    {
        if (Application.Section == AppSection.Editor || Application.CurrentScene == PlayerSceneName.Intro) return;
        if (Application.GetPlayerModel()?.appLanguagesData is not { } table) return;
        var isRightToLeft = table.CurrentLanguageId == 1;
        foreach (var text in changeableTexts)
        {
            if (!text.IsAlive()) continue;
            // If the language file lacks a text, the one from the layout stays.
            if (table.Find(text.textId) is { } translated) text.SetMainText(translated, isRightToLeft);
            else Host.Log.Error($"language text with id = {text.textId} was not found");
        }
        var wanted = isRightToLeft ? LayoutType.RTL : LayoutType.LTR;
        if (layoutElements.FirstOrDefault() is not { } first || first.startLayout == wanted) return;
        foreach (var element in layoutElements)
            if (element.IsAlive()) element.UpdateLayout(wanted);
    }

    public virtual void PausePanel() { }
    public virtual void ResumePanel() { }
    public virtual void ResetPanel() { }

    public virtual void OpenPanelImmediately()
    {
        StopFade();
        Switch(inIsOn: true);
        Canvas.Enabled = true;
        CanvasGroup.Alpha = 1;
    }

    /// <summary>False for a panel that opens without a fade, which would begin with an empty screen.</summary>
    protected virtual bool FadesIn => true;

    public virtual void OpenPanel(Action? callback = null)
    {
        if (!FadesIn)
        {
            OpenPanelImmediately();
            callback?.Invoke();
            return;
        }
        StopFade();
        Switch(inIsOn: true);
        Canvas.Enabled = true;
        CanvasGroup.Alpha = 0;
        Fade(1, callback);
    }

    public virtual void ClosePanelImmediately()
    {
        if (permanent) return;
        StopFade();
        Switch(inIsOn: false);
        CanvasGroup.Alpha = 0;
        Canvas.Enabled = false;
    }

    public virtual void ClosePanel(Action? callback = null)
    {
        if (permanent) return;
        StopFade();
        Switch(inIsOn: false);
        CanvasGroup.Alpha = 1;
        Fade(0, () =>
        {
            callback?.Invoke();
            // The callback may have opened the panel again.
            if (!IsOpen) Canvas.Enabled = false;
        });
    }

    // A panel that fades out takes no presses: a second press on its button would do the same thing again.
    void Switch(bool inIsOn) => IsOpen = CanvasGroup.BlocksPointer = inIsOn;

    void Fade(float inTarget, Action? inDone) =>
        fade = CanvasGroup.FadeTo(inTarget, Application.Parameters.editor.panelsFadeSpeed).Ease(EaseType.Linear).OnComplete(() => inDone?.Invoke());

    // Two fades of one panel would conflict, and the end of the older one would hide a panel that was opened again.
    void StopFade() => fade?.Kill();

    /// <summary>Returns only systems of this scene. For the permanent ones use <see cref="Application.GetSystem{T}"/>.</summary>
    protected T? GetSystem<T>() where T : AppSystem => Application.entryPoint.controllers.GetSystem<T>();
    protected static T? GetPanel<T>() where T : AppPanel => Application.GetPanel<T>();

    public override void Log(string inText) => Debugger.Print(inText, DebugColor.None, "P-" + Name, DebugColor.Yellow, GetType());

    public override void ReleaseReferences()
    {
        StopFade();
        changeableTexts = [];
        layoutElements = [];
    }
}
