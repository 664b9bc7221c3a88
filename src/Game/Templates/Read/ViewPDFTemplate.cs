/*
 * Shows an exam paper in a viewer and, when there is one, its correction. Build reads the
 * addresses from the question's text fields, and Show then switches the viewer between the two
 * papers. DownloadLink follows the same isCorrection flag, so the download button belongs to the
 * paper on screen. Opening a download or asking for the correct answer sets isCompleted, which
 * GetResult reads.
 */
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>An exam on paper. Pupils read or print it, write their answers elsewhere and compare them with the correction.</summary>
public sealed partial class ViewPDFTemplate : ReadingTemplate
{
    string examLink = "", downloadExamLink = "", examCorrectionLink = "", downloadCorrectionLink = "";
    bool isCorrection;

    public DocumentFrame pdfViewer = null!;
    public Box panel = null!;
    public Image panelImage = null!;
    public Text panelText = null!;
    public Button downloadBtn = null!;

    /// <summary>Whether the pupil has downloaded a paper or seen the correction.</summary>
    public bool isCompleted;

    string DownloadLink => isCorrection ? downloadCorrectionLink : downloadExamLink;

    /// <summary>
    /// The position after sorting decides the role: the lowest index is the exam and the next one
    /// the correction. Further text fields are ignored.
    /// </summary>
    static List<QuizFieldModel> PapersOf(QuestionModel inQuestion) => [.. inQuestion.GetFieldsByType(QuizFieldsType.Text).OrderBy(static paper => paper.index)];

    public static string? Missing(QuestionModel inQuestion) =>
        PapersOf(inQuestion) is [var exam, ..] && ExternalAddress.IsWeb(exam.textA) ? null : "Write the whole web address of the exam, starting with https://.";

    protected override void Build()
    {
        // RestartTemplate leaves this flag set, so a pupil who has finished stays finished when
        // the exam is shown again.
        isCompleted = false;
        var papers = PapersOf(Question);
        (examLink, downloadExamLink) = AddressesOf(papers.ElementAtOrDefault(0));
        (examCorrectionLink, downloadCorrectionLink) = AddressesOf(papers.ElementAtOrDefault(1));
        HasCorrection = examCorrectionLink.Length > 0;
    }

    /// <summary>
    /// A missing paper gives empty strings instead of null, so HasCorrection can be decided by
    /// length alone.
    /// </summary>
    static (string shown, string download) AddressesOf(QuizFieldModel? inPaper) => (inPaper?.textA ?? "", inPaper?.textB ?? "");

    public override void GenerateCompleted() => Show(false);

    /// <summary>Returns whether the pupil is done. Without a correction, reading the exam is enough.</summary>
    public override bool GetResult() => isCompleted || !HasCorrection;

    public override void ShowCorrectAnswer()
    {
        isCompleted = true;
        if (HasCorrection) Show(true);
    }

    public override void RestartTemplate() => Show(false);

    void Show(bool inIsCorrection)
    {
        isCorrection = inIsCorrection;
        Arrange();
        pdfViewer.Open(isCorrection ? examCorrectionLink : examLink);
    }

    void DownloadFile()
    {
        // Only an address that could be opened counts as done. Otherwise the pupil stays on the
        // paper and reads a message in the panel.
        if (ExternalAddress.Open(DownloadLink)) isCompleted = true;
        else panelText.Value = PlayLanguage.Text("PaperNotOpened");
    }

    public override void ResetTemplate()
    {
        base.ResetTemplate();
        pdfViewer.Close();
    }
}
