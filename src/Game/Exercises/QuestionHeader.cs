using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>The upper part of a question card: the texts of the question with their voices.</summary>
public sealed partial class QuestionHeader : SceneBehaviour
{
    SoundClip? mainQuestionAudioClip, subQuestionAudioClip;
    float endRoom;

    /// <summary>
    /// How much higher the header is than usual. A long question makes the header grow, so that its letters stay as large as those of the answers.
    /// </summary>
    public float Growth { get; private set; }

    public MultiStyleText mainQuestionTxt = null!, subQuestionTxt = null!;
    public Button mainQuestionAudioBtn = null!, subQuestionAudioBtn = null!;
    public AudioAnimation audioAnimationQuestion = null!, audioAnimationSubQuestion = null!;
    public QuestionModel? questionModel;

    public MultiStyleText MainQuestion => mainQuestionTxt;

    public void Initialize(QuestionModel inQuestion)
    {
        questionModel = inQuestion;
        endRoom = 0;
        ShowQuestion("");
        Show(subQuestionTxt, inQuestion.subQuestion, Kind);
        mainQuestionAudioClip = Prepare(inQuestion.mainQuestionVocalId, mainQuestionAudioBtn, audioAnimationQuestion);
        subQuestionAudioClip = Prepare(inQuestion.subQuestionVocalId, subQuestionAudioBtn, audioAnimationSubQuestion);
        Arrange();
    }

    /// <summary>Called by <see cref="QuestionCard.LeaveRoom"/>, which also moves the pieces.</summary>
    internal void LeaveRoom(float inEndRoom, string inNote)
    {
        endRoom = inEndRoom;
        ShowQuestion(inNote);
        Arrange();
    }

    void ShowQuestion(string inNote)
    {
        var text = questionModel!.mainQuestion;
        if (inNote.Length > 0) Show(mainQuestionTxt, $"{text} <color=#18693A>({inNote})</color>", MultiTypeText.Rich);
        else Show(mainQuestionTxt, text, Kind);
    }

    MultiTypeText Kind => questionModel!.mainQuestion?.Contains("<sprite=", StringComparison.Ordinal) == true ? MultiTypeText.Rich
        : MultiStyleText.KindFor(Reading.Chapter.Layout, questionModel.IsMath);

    static void Show(MultiStyleText inText, string? inValue, MultiTypeText inKind)
    {
        inText.Object.Active = !string.IsNullOrEmpty(inValue);
        inText.SetText(TurnParentheses(inValue ?? ""), inKind, Reading.Chapter.Layout);
    }

    /// <summary>Corrects older texts that were stored with swapped parentheses. A text such as "1) Read (twice)" stays as it is.</summary>
    internal static string TurnParentheses(string inText)
    {
        if (inText.IndexOf(')') >= inText.IndexOf('(') || inText.LastIndexOf(')') > inText.LastIndexOf('(')) return inText;
        return string.Create(inText.Length, inText, static (turned, text) =>
        {
            for (var i = 0; i < text.Length; i++) turned[i] = text[i] switch { '(' => ')', ')' => '(', var other => other };
        });
    }

    static SoundClip? Prepare(int inVocalId, Button inButton, AudioAnimation inAnimation)
    {
        inButton.Object.Active = inVocalId != 0;
        if (inVocalId == 0) return null;
        inAnimation.StopAnimationAudioButton();
        return Application.GetAudioClip(inVocalId);
    }

    /// <summary>Adds the voices of both texts to the list of clips, before those of the pieces.</summary>
    public void AddVoices()
    {
        foreach (var (clip, button) in new[] { (mainQuestionAudioClip, audioAnimationQuestion), (subQuestionAudioClip, audioAnimationSubQuestion) })
        {
            if (clip == null) continue;
            AudioSystem.AddAudios(clip);
            AudioSystem.AddAudioAnimationsBlocks(button);
        }
    }

    /// <param name="isQuestion">True for the main text, false for the second one.</param>
    public void PlayAudio(bool isQuestion)
    {
        Host.Log.Info(isQuestion ? "Play Audio Clip Main Question " : "Play Audio Clip SubQuestion");
        AudioSystem.PlayAudio(isQuestion ? mainQuestionAudioClip : subQuestionAudioClip, isQuestion ? audioAnimationQuestion : audioAnimationSubQuestion, false);
    }

    public void StopAudio()
    {
        if (questionModel is { mainQuestionVocalId: not 0 } or { subQuestionVocalId: not 0 }) AudioSystem.StopAudio();
    }

    public override void ReleaseReferences()
    {
        questionModel = null;
        mainQuestionAudioClip = subQuestionAudioClip = null;
    }
}
