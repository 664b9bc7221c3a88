/*
 * Wraps a white button as one entry in a choice of languages. Build creates it, Initialize passes
 * its presses on to OnClick, and BindData keeps the model and shows its name. Select and Unselect
 * share Show, which changes look and input together.
 */
using Norvel.App;
using SkiaSharp;

namespace Norvel.Ui;

/// <summary>A button for one of the program's languages.</summary>
public sealed class LanguageButton : SceneBehaviour
{
    static readonly ButtonLook chosen = new(Look.Ink, SKColors.Transparent, Look.Paper);

    public event Action<LanguageButton>? OnClick;

    public Button btn = null!;
    public Text languageName = null!;

    public LanguageModel? Model { get; set; }
    public RectTransform RectTransform => Rect;

    public static LanguageButton Build(Builder inParent)
    {
        var button = inParent.Push("Language", "", Look.White).Size(336, 104).Framed();
        return button.Object.Add(new LanguageButton { btn = button, languageName = button.Dress().Label! });
    }

    /// <summary>
    /// Call it once per button: a second call would raise OnClick twice for each press.
    /// </summary>
    public void Initialize() => btn.OnClick += () => OnClick?.Invoke(this);

    public void BindData(LanguageModel inModel)
    {
        Model = inModel;
        SetText(inModel.name);
    }

    public void SetText(string inText) => languageName.Value = inText;

    /// <summary>Marks the current language, whose button can't be pressed.</summary>
    public void Select() => Show(true);
    public void Unselect() => Show(false);

    void Show(bool inIsChosen)
    {
        var dress = btn.Dress();
        dress.Colours = inIsChosen ? chosen : Look.White;
        dress.IsSelected = inIsChosen;
        btn.Framed(!inIsChosen);
        // The chosen button takes neither hits nor focus, so both are given back when it is
        // unselected.
        btn.Get<Box>()!.Hittable = !inIsChosen;
        btn.TakesFocus = !inIsChosen;
        if (inIsChosen) dress.ShowGlyph("check");
        else dress.HideGlyph();
    }

    /// <summary>
    /// Drops the subscribers, so a later press raises nothing.
    /// </summary>
    public override void ReleaseReferences() => OnClick = null;
}
