using Norvel.App;
using Norvel.Exercises;
using Norvel.Exercises.Settings;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>The forms in which a story can be read.</summary>
public enum TemplateFormat { StoryTemplatePdf = 0, StoryTemplateClassic = 1, ComboStoryTemplate = 2 }

/// <summary>A story: first its cover, then its text or its document. The narration can be played with each of them.</summary>
public sealed partial class StoryTemplate : ReadingTemplate
{
    const int LargestSubtitles = 1 << 20;

    readonly LayoutSettings<SettingsData> layout;
    WebDownload? download;
    // isPdf: the open story shows its document and not its text. isOpen: false while only the cover is visible.
    bool isPdf, isOpen;
    // Whether the subtitles have replaced the text.
    bool isFollowed;
    // Whether the pupil has ever reached the end of the story. Going back to the start doesn't change this.
    bool wasRead;
    bool isPulsing;

    public TemplateFormat templateFormat;

    public StoryTemplate() => layout = SettingsData.Sliders(Arrange, inHasPicture: false);

    public override LayoutSettings Layout => layout;

    public static string? Missing(QuestionModel inQuestion) =>
        HasPage(inQuestion) || !string.IsNullOrEmpty(inQuestion.pdfUrl) ? null : "Write the text, or choose a picture or a voice: a title is no story.";

    protected override void Build()
    {
        Area.Rect.SetTop(0);
        // The cover of the story shows the question, so the header of the card is hidden.
        Object.GetUpwards<QuestionCard>()?.EnableMainQuestion(false);
        var title = Question.GetFieldByType(QuizFieldsType.Text);
        CheckTemplate(Question.GetFieldByType(QuizFieldsType.Paragraph)?.textA);
        (isOpen, isFollowed, wasRead, isPdf) = (false, false, false, templateFormat == TemplateFormat.StoryTemplatePdf);
        SetTitle(title?.textA);
        SetSecond();
        BindPage(page);
        if (!isPdf) AddSections(page, Direction);
        player.InitializeAudio(title is { HasAudioA: true } ? Application.GetAudioClip(title.textAVocal) : null);
        if (!string.IsNullOrEmpty(Question.srtUrl)) DownloadSrtFile(Question.srtUrl);
    }

    void CheckTemplate(string? inText) => templateFormat =
        string.IsNullOrEmpty(Question.pdfUrl) ? TemplateFormat.StoryTemplateClassic
        : string.IsNullOrEmpty(inText) ? TemplateFormat.StoryTemplatePdf : TemplateFormat.ComboStoryTemplate;

    void SetTitle(string? inTitle)
    {
        var question = Question.mainQuestion;
        head.SetTitle(string.IsNullOrEmpty(inTitle) ? question : inTitle, Direction);
        coverTitle.Value = string.IsNullOrEmpty(question) ? inTitle ?? "" : question;
    }

    void SetSecond()
    {
        secondLine.Object.Active = !string.IsNullOrWhiteSpace(Question.subQuestion);
        secondLine.SetText(Question.subQuestion, MultiStyleText.KindFor(Direction, Question.IsMath), Direction);
        BindVoice(secondAudioBtn, Question.subQuestionVocalId);
    }

    void DownloadSrtFile(string inAddress) => download = Host.Web.DownloadContent(inAddress, LargestSubtitles, loaded =>
    {
        download = null;
        if (loaded.Error is { } error)
        {
            Host.Log.Error("Failed to download SRT file: " + error);
            return;
        }
        subtitles.Bind(new Subtitles(Subtitles.TextOf(loaded.Content, Reading.Chapter.FromRight), Host.Log));
        Follow();
    });

    public override void GenerateCompleted() => Arrange();

    public override bool GetResult() => wasRead || player.HasListenedToAudio;
    public override string UnfinishedTextId => "StoryFirst";

    protected override void OnUpdate() => wasRead |= isOpen && (isPdf ? pdfViewer.ShowsEnd : (isFollowed ? subtitles.scrollView : page.scrollView).ShowsEnd);

    /// <summary>Opens the story from its cover, or closes it again. Closing also stops the narration.</summary>
    public void OpenCloseTextHolder()
    {
        isOpen = !isOpen;
        if (!isOpen) player.ResetAudio();
        Arrange();
    }

    public override void PlayAudioClips()
    {
        if (isOpen) base.PlayAudioClips();
    }

    /// <summary>Shows the text or the document. The narration continues.</summary>
    public void CurrentView(bool inIsPdf)
    {
        isPdf = inIsPdf;
        Arrange();
    }

    void Zoom(int inWay)
    {
        page.Zoom(inWay);
        Arrange();
    }

    /// <summary>Replaces the text by subtitles once the narration has started, and highlights what is being said.</summary>
    void Follow()
    {
        if (player.IsPlaying && subtitles.HasText && !isFollowed)
        {
            isFollowed = true;
            Arrange();
        }
        if (isFollowed) subtitles.Show(player.Position);
        if (isPulsing == player.IsPlaying) return;
        isPulsing = player.IsPlaying;
        if (isPulsing) head.titleAudioBtn.Get<AudioAnimation>()!.PlayAnimateAudioButton();
        else head.titleAudioBtn.Get<AudioAnimation>()!.StopAnimationAudioButton();
    }

    public override void StopAudioSource() => player.ResetAudio();

    public override void StopAllAudioClips()
    {
        base.StopAllAudioClips();
        player.PauseAudio();
    }

    public override void ResetTemplate()
    {
        base.ResetTemplate();
        LeadOut(false);
        download?.Stop();
        download = null;
        player.InitializeAudio(null);
        pdfViewer.Close();
        subtitles.Bind(null);
    }
}
