/*
 * Shows one of the authors' answers at a time in a single bubble. BindData takes the answers with
 * their clip ids and builds the lanterns, OpenPanel lays out the page and shows the first answer,
 * and a tapped lantern leads to Show with its index. BindData must come before OpenPanel, since
 * Show reads both lists at that index.
 */
using Norvel.App;
using Norvel.Figure;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Play.OwnJudgement;

/// <summary>Shows the answer that the authors have written. If there are several, each has a lantern to open it.</summary>
public sealed class CorrectAnswerManualPanel : ManualPanelBase
{
    const float Start = 326, Apart = 104;

    readonly List<PageBubble> pageBubbles = [];
    List<string> correctAnswers = [];
    /// <summary>
    /// Runs parallel to correctAnswers: one index gives an answer and its clip, so a shorter list
    /// makes Show throw.
    /// </summary>
    List<int> audioClipsId = [];
    TumboFigure tumbo = null!;
    CanvasGroup holder = null!;
    AnswerBubble bubble = null!;
    int shown;

    public override ManualView PanelTarget => ManualView.CorrectAnswer;

    public static CorrectAnswerManualPanel Build(Builder inInside)
    {
        var page = inInside.Group("Model").Object.Add<CorrectAnswerManualPanel>();
        var inside = page.Inside();
        page.tumbo = inside.Tumbo("Tumbo").Size(258, 271);
        page.tumbo.TakesTaps = false;
        page.bubble = AnswerBubble.Build(inside);
        page.holder = inside.Group("Lanterns");
        page.bubble.Voice.OnClick += page.PlayAudioAnswer;
        return page;
    }

    public void BindData(List<string> inCorrectAnswers, List<int> audiosId)
    {
        (correctAnswers, audioClipsId) = (inCorrectAnswers, audiosId);
        foreach (var old in pageBubbles) old.Object.Destroy();
        pageBubbles.Clear();
        // A single answer gets no lantern, and the empty pageBubbles then makes OpenPanel and Show
        // choose the layout without them.
        for (var i = 0; correctAnswers.Count > 1 && i < correctAnswers.Count; i++)
        {
            var lantern = PageBubble.Build(holder.Inside(), i);
            lantern.OnSelectBubble += SelectBubble;
            pageBubbles.Add(lantern);
        }
        tumbo.LookLikePet();
        tumbo.Play(TumboState.Idle);
    }

    public override void OpenPanel()
    {
        base.OpenPanel();
        var reading = Reading.Chapter;
        tumbo.At(reading, Anchor.UpperLeft, 4, pageBubbles.Count > 0 ? -125 : -65);
        holder.Edge(reading, Anchor.Top, 96, Start, 0, -4);
        // Centres the row: three lanterns lie at -104, 0 and 104, two at -52 and 52.
        foreach (var (place, lantern) in pageBubbles.Index()) lantern.At(reading, Anchor.Center, (place - (pageBubbles.Count - 1) / 2f) * Apart);
        Show(0);
        IsVisited = true;
    }

    void SelectBubble(PageBubble inBubble)
    {
        AudioSystem.StopAudio();
        Show(inBubble.Index);
    }

    void Show(int inPlace)
    {
        shown = inPlace;
        foreach (var lantern in pageBubbles) lantern.IsSelected = lantern.Index == inPlace;
        // Set before bubble.Show, which leaves room for the voice button only if it is active.
        bubble.Voice.Object.Active = audioClipsId[inPlace] > 0;
        var top = pageBubbles.Count > 0 ? 117 : 50;
        // With lanterns both limits are 117, so a long answer can't grow up into their row; a
        // single answer starts at 50 and may reach 0.
        bubble.Show(correctAnswers[inPlace], IQuestionHost.Current.Stage.Question!.IsMath, Start, top, pageBubbles.Count > 0 ? top : 0, 320);
    }

    void PlayAudioAnswer()
    {
        AudioSystem.ClearAudioClip();
        AudioSystem.PlayAudio(Application.GetAudioClip(audioClipsId[shown]), bubble.Voice.Get<AudioAnimation>(), false);
    }
}
