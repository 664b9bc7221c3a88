using Norvel.App;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Play.Hud;

/// <summary>The lantern of one question. A tap on it opens the question, unless the pupil must answer an earlier one first.</summary>
public sealed class BubbleItem : SceneBehaviour, IPointerClick
{
    Lantern lantern = null!;

    public event Action<BubbleItem>? OnTapped;

    public QuestionModel? Question { get; private set; }
    public int Place { get; private set; }

    public static BubbleItem Build(Builder inInside)
    {
        var lantern = Lantern.Build(inInside, nameof(BubbleItem), 1);
        lantern.Inside().Box("Touch", SKColors.Transparent).Fill();
        return lantern.Object.Add(new BubbleItem { lantern = lantern });
    }

    public void BindData(QuestionModel inQuestion, int inPlace)
    {
        (Question, Place) = (inQuestion, inPlace);
        lantern.Number = inPlace + 1;
        Unselect();
    }

    public void Select() => lantern.State = LanternState.Now;

    public void Unselect() => lantern.State = IQuestionHost.Current.StateOf(Question!) switch
    {
        QuestionState.Correct => LanternState.Right,
        QuestionState.Wrong => LanternState.Wrong,
        _ => LanternState.ToCome
    };

    void IPointerClick.OnPointerClick(PointerEvent inEvent) => OnTapped?.Invoke(this);

    /// <summary>Must be called before the lantern returns to the pool, from which it is reused for another question.</summary>
    public void Release()
    {
        OnTapped = null;
        Question = null;
    }

    public override void ReleaseReferences() => Release();
}
