namespace Norvel.Data;

/// <summary>The parts that a situation has. <see cref="IsText"/> keeps the room of a text beside the picture, also when there is none.</summary>
[Flags]
public enum SituationElements { None = 0, Text = 1, IsMathematical = 2, Icon = 4, IsText = 8, Audio = 16 }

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
    /// <summary>The sum of its <see cref="SituationElements"/>.</summary>
    public int elements;
    public bool isText;
    public bool isMathematical;
    public bool hasIcon, hasText, hasAudio;

    /// <summary>Drawn as in a schoolbook, like a question's texts.</summary>
    public bool IsMath => isMathematical || FractionText.IsIn(text);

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

    /// <summary>Its text, picture or clips have changed: takes down which there are now.</summary>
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

    /// <summary>A new one is sent whole, also when it takes the place of another that a colleague has deleted.</summary>
    internal override Form Changes(Form? inSent = null) => id > 0 ? base.Changes(inSent) : ToForm();

    internal override string WordsIn(string inKey) => inKey switch { "title" => title, "text" => text, _ => "" };

    public override int GetId() => id;
    public override string GetUri(bool includeBase) => ApiList.Situation(includeBase);
}
