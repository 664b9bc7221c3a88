namespace Norvel.Data;

/// <summary>The parts of a situation. <see cref="IsText"/> reserves the space for a text beside the picture, even if there is none.</summary>
[Flags]
public enum SituationElements { None = 0, Text = 1, IsMathematical = 2, Icon = 4, IsText = 8, Audio = 16 }

/// <summary>The context of a question, on a card that pupils can open: title, text, picture and clips.</summary>
public sealed class SituationModel : AppModel
{
    public int id;
    public int questionId;
    public string title = "";
    public string text = "";
    public int iconId;
    public int vocalTitleId;
    /// <summary>The id of the clip that reads the text.</summary>
    public int vocalNameId;
    /// <summary>The situation's <see cref="SituationElements"/> as one number.</summary>
    public int elements;
    public bool isText;
    public bool isMathematical;
    public bool hasIcon, hasText, hasAudio;

    /// <summary>True when the text is shown as mathematics.</summary>
    public bool IsMath => isMathematical || FractionText.IsIn(text);

    /// <summary>Whether the pupil sees the same in both: each question has a situation of its own, also when they share a story.</summary>
    public bool IsSameAs(SituationModel inOther) => (title, text, iconId, vocalNameId) == (inOther.title, inOther.text, inOther.iconId, inOther.vocalNameId);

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

    /// <summary>Updates which parts the situation has, after its text, picture or clips have changed.</summary>
    public void CountParts()
    {
        var parts = new SituationParts(text, iconId, vocalNameId, vocalTitleId, isMathematical, isText);
        (hasText, hasIcon, hasAudio, elements) = (parts.HasText, parts.HasIcon, parts.HasAudio, parts.Elements);
    }

    public override string ToJson() => Json.WriteIndented(this);
    public override Form ToForm() => new()
    {
        { "id", id }, { "questionId", questionId }, { "title", title }, { "text", text }, { "iconId", iconId },
        { "vocalTitleId", vocalTitleId }, { "vocalNameId", vocalNameId }, { "elements", elements }, { "isText", isText },
        { "hasIcon", hasIcon }, { "hasText", hasText }, { "hasAudio", hasAudio }, { "isMathematical", isMathematical },
    };

    /// <summary>Returns all values of a new situation. If it replaces a deleted one, <see cref="AppModel.Stored"/> still has the values of that one.</summary>
    internal override Form Changes(Form? inSent = null) => id > 0 ? base.Changes(inSent) : ToForm();

    internal override string WordsIn(string inKey) => inKey switch { "title" => title, "text" => text, _ => "" };

    public override int GetId() => id;
    public override string GetUri(bool includeBase) => ApiList.Situation(includeBase);
}
