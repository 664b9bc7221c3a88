namespace Norvel.Data;

/// <summary>The context shown above a question: title, text, picture and clips.</summary>
public sealed class SituationModel : AppModel
{
    public int id;
    public int questionId;
    public string title = "";
    public string text = "";
    public int iconId;
    public int vocalTitleId;
    /// <summary>The clip of the text.</summary>
    public int vocalNameId;
    /// <summary>Sum of the parts present: text 1, mathematical text 2, picture 4, text layout 8, clip 16.</summary>
    public int elements;
    public bool isText;
    public bool isMathematical;
    public bool hasIcon, hasText, hasAudio;

    public SituationModel() { }
    public SituationModel(int inSituationId) => id = inSituationId;

    public SituationModel(int inId, int inQuestionId)
    {
        id = inId;
        questionId = inQuestionId;
    }

    public SituationModel(int question, string inTitle, string content, int icon, int inVocalTitleId, int inVocalNameId)
    {
        questionId = question;
        title = inTitle;
        text = content;
        iconId = icon;
        vocalTitleId = inVocalTitleId;
        vocalNameId = inVocalNameId;
    }

    public bool IsValid => hasIcon || hasText || hasAudio;

    public override string ToJson() => Json.WriteIndented(this);
    public override Form ToForm() => new()
    {
        { "id", id }, { "questionId", questionId }, { "title", title }, { "text", text }, { "iconId", iconId },
        { "vocalTitleId", vocalTitleId }, { "vocalNameId", vocalNameId }, { "elements", elements }, { "isText", isText },
        { "hasIcon", hasIcon }, { "hasText", hasText }, { "hasAudio", hasAudio }, { "isMathematical", isMathematical },
    };
    public override int GetId() => id;
    public override string GetUri(bool includeBase) => ApiList.Situation(includeBase);
}
