using Norvel.Exercises;
using Norvel.Exercises.Settings;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>A page that pupils read or listen to: a title, a picture, a text, and sections with a picture each.</summary>
public sealed class ReadTextTemplate : ReadingTemplate
{
    const float BesideBar = 190;

    readonly LayoutSettings<SettingsData> layout;
    Tween? scrolling;

    /// <summary>How many seconds the tutorial takes to scroll the page from one end to the other.</summary>
    public float scrollDuration = 1.2f;
    public PageHead head = null!;
    public ReadingPage page = null!;
    public Button zoomInBtn = null!, zoomOutBtn = null!;

    public ReadTextTemplate() => layout = SettingsData.Sliders(Arrange, inHasPicture: true);

    public override LayoutSettings Layout => layout;

    public static ReadTextTemplate Build(Builder inParent)
    {
        var template = inParent.Template<ReadTextTemplate>();
        var area = template.Area.Inside();
        template.head = PageHead.Build(area);
        (template.zoomOutBtn, template.zoomInBtn) = template.head.AddTextZoom();
        template.page = ReadingPage.Build(area, "Page").Fill(0, PageHead.Height, 0, 0);
        template.zoomOutBtn.OnClick += () => template.Zoom(-1);
        template.zoomInBtn.OnClick += () => template.Zoom(1);
        return template;
    }

    public static string? Missing(QuestionModel inQuestion) => HasPage(inQuestion) ? null : "Write the text or choose a picture: a title alone is nothing to read.";

    protected override void Build()
    {
        UseWholeCard(0);
        var title = Question.GetFieldByType(QuizFieldsType.Text);
        head.SetTitle(title?.textA, Direction);
        BindVoice(head.titleAudioBtn, title?.textAVocal ?? 0);
        BindPage(page, Question.GetFieldByType(QuizFieldsType.Image)?.iconA ?? 0);
        AddSections(page, Direction);
    }

    public override void GenerateCompleted() => Arrange();

    void Arrange()
    {
        var (reading, values) = (Reading.Chapter, layout.Values);
        head.Arrange(reading, values.titleFontSize);
        // Only the default sizes may grow, which many questions store. Those that an author has chosen are the largest.
        page.Arrange(reading, values.mainImageHeight, values.paragraphFontSize, values.otherImageHeight, values.otherParagraphFontSize, inColumns: 2, inGrows: values.Equals(SettingsData.Default));
    }

    void Zoom(int inWay)
    {
        page.Zoom(inWay);
        Arrange();
    }

    /// <summary>Scrolls the page down and up again, if it is longer than its space.</summary>
    protected override List<HandPosition> ShowHow()
    {
        if (page.scrollView.VerticalBar is not { Object.Active: true } bar) return [];
        var place = bar.Rect.ToWorld(bar.Rect.Center);
        return [new(place, () => Scroll(0)), new(place - new System.Numerics.Vector2(0, BesideBar), () => Scroll(1))];
    }

    void Scroll(float inTo)
    {
        scrolling?.Kill();
        var view = page.scrollView;
        scrolling = Host.Tweens.To(view, () => view.VerticalPosition, value => view.VerticalPosition = value, inTo, scrollDuration);
    }

    protected override void ClearAnswer()
    {
        scrolling?.Kill();
        page.scrollView.VerticalPosition = 1;
    }
}
