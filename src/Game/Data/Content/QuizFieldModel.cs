using System.Numerics;
using System.Text.Json.Serialization;

namespace Norvel.Data;

/// <summary>One answer element of a question: a text, a picture, a toggle, a pair, a paragraph with gaps, ...</summary>
public sealed class QuizFieldModel : AppModel
{
    public int id;
    public int questionId;
    public int templateId;
    /// <summary>The id of the parent field; 0 or -1 for none.</summary>
    public int parentId;
    public bool isParent;
    public bool isChild;
    public string textA = "";
    public string textB = "";
    public int iconA, iconB;
    public bool toggleA, toggleB;
    public int index;
    public string type = "";
    public int textAVocal, textBVocal;
    /// <summary>The ids of the voice clips for the words of <see cref="textA"/>, in the same markup.</summary>
    public string audioData = "";
    /// <summary>Received but never used: the kind is always read from <see cref="type"/>.</summary>
    public QuizFieldsType enumType;
    public float xPos, yPos;
    public string groupId = "";
    public string fontFamily = "";
    /// <summary>The field's settings as JSON text.</summary>
    public string additionalData = "";
    public bool textAHasFraction, textBHasFraction;

    public QuizFieldModel() { }
    public QuizFieldModel(int inQuizFieldId) => id = inQuizFieldId;

    public QuizFieldModel(int inQuestionId, int inTemplateId, int inIndex)
    {
        questionId = inQuestionId;
        templateId = inTemplateId;
        index = inIndex;
        parentId = iconA = iconB = -1;
    }

    public QuizFieldsType QFType
    {
        get
        {
            var kind = QuizFieldHelper.GetQuizFieldType(type);
            if (templateId == 54 && DataLog.IsDebugging) DataLog.Info($"020- Convert [{type}] to [{kind}] For Template[{templateId}]");
            return kind;
        }
    }
    public int NumericalType => (int)QFType;
    /// <summary>(0, 0) means that the author hasn't placed the field yet.</summary>
    public Vector2 Position => new(xPos, yPos);

    /// <summary>Sets the position. The exact middle is stored one unit beside it, because (0, 0) stands for a field without a position.</summary>
    public void Place(Vector2 inPlace) => (xPos, yPos) = inPlace == Vector2.Zero ? (1, 0) : (inPlace.X, inPlace.Y);

    public bool HasIconA => iconA > 0;
    public bool HasIconB => iconB > 0;
    public bool HasAudioA => textAVocal > 0;
    public bool HasAudioB => textBVocal > 0;
    /// <summary>A text of blanks only doesn't count.</summary>
    public bool HasTextA => !string.IsNullOrWhiteSpace(textA);
    public bool HasTextB => !string.IsNullOrWhiteSpace(textB);
    /// <summary>
    /// True when this side has something to show, even if it is only a loudspeaker. A piece made from an empty side would be blank.
    /// </summary>
    public bool ShowsA => HasIconA || SaysA;
    public bool ShowsB => HasIconB || SaysB;
    /// <summary>True when this side has a text to read or a voice to hear.</summary>
    public bool SaysA => HasTextA || HasAudioA;
    public bool SaysB => HasTextB || HasAudioB;
    /// <summary>What distinguishes this side from others, apart from its picture: its text, or the id of its clip if it has only a voice.</summary>
    public string SignA => SignOf(textA, HasIconA ? 0 : textAVocal);
    public string SignB => SignOf(textB, HasIconB ? 0 : textBVocal);
    public static string SignOf(string inText, int inVoice) => string.IsNullOrWhiteSpace(inText) && inVoice > 0 ? $"voice {inVoice}" : inText;
    public bool HasFont => !string.IsNullOrEmpty(fontFamily);

    public override string ToJson() => Json.WriteIndented(this);
    public override Form ToForm() => StoredContent.ToStored(this);

    /// <summary>Returns the values as they are used in play, not as they are stored.</summary>
    internal override Form PlainForm() => new()
    {
        { "id", id }, { "questionId", questionId }, { "templateId", templateId }, { "parentId", parentId },
        { "isParent", isParent }, { "isChild", isChild }, { "textA", textA }, { "textB", textB }, { "iconA", iconA }, { "iconB", iconB },
        { "toggleA", toggleA }, { "toggleB", toggleB }, { "index", index }, { "type", type }, { "xPos", xPos }, { "yPos", yPos },
        { "groupId", groupId }, { "textAVocal", textAVocal }, { "textBVocal", textBVocal }, { "fontFamily", fontFamily },
        { "audioData", audioData }, { "additionalData", additionalData },
    };

    /// <summary>
    /// Returns the same name for values that must be saved together: a text and the voice clips of
    /// its pieces, which are stored in the same order; the two numbers of a position; a layout and its template.
    /// </summary>
    internal static string WholeOf(string inKey) => inKey switch { "audioData" => "textA", "yPos" => "xPos", "layoutOf" => "additionalData", _ => inKey };

    internal override Form Changes(Form? inSent = null)
    {
        var (changed, changes) = (base.Changes(inSent).Keys.Select(WholeOf).ToHashSet(), new Form());
        foreach (var (key, value) in ToForm())
            if (changed.Contains(WholeOf(key))) changes.Add(key, value);
        return changes;
    }

    /// <summary>Takes over the download address of a document.</summary>
    internal override void ApplyReply(string inReply)
    {
        if (QFType != QuizFieldsType.Text) return;
        textB = Json.Read<QuizFieldModel>(inReply).textB;
        MarkStored(new() { { "textB", textB } });
    }

    internal override string WordsIn(string inKey) => (inKey, QFType) switch
    {
        // These texts contain no words, but the path of the arrows or the number of a column.
        ("textA", QuizFieldsType.ArrowsGenerator or QuizFieldsType.Toggle) => "",
        ("textA", QuizFieldsType.WordsGenerator or QuizFieldsType.DecoysGenerator) =>
            string.Join(' ', textA.Split([.. Separators.Of(templateId, QFType)], StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)),
        ("textA", QuizFieldsType.Text) when templateId == 132 => LetterBoard.Read(textA).ToString(),
        ("textA", _) => textA,
        // Authors write a second text only in these fields. In a plain text field, it is an address from the back-end.
        ("textB", QuizFieldsType.TextText or QuizFieldsType.ImageABTextAB) => textB,
        _ => "",
    };

    public override int GetId() => id;
    public override int GetIndex() => index;
    public override string GetUri(bool includeBase) => ApiList.QuizField(includeBase);
}
