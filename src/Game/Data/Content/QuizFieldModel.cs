using System.Numerics;
using System.Text.Json.Serialization;

namespace Norvel.Data;

/// <summary>One answer element of a question: a text, a picture, a toggle, a pair, a paragraph with gaps, ...</summary>
public sealed class QuizFieldModel : AppModel
{
    public int id;
    public int questionId;
    public int templateId;
    /// <summary>The field this one belongs to; -1 for none.</summary>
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
    /// <summary>Clip numbers of the words of <see cref="textA"/>, in the same markup.</summary>
    public string audioData = "";
    /// <summary>Travels, but says nothing: the kind is always read from <see cref="type"/>.</summary>
    public QuizFieldsType enumType;
    public float xPos, yPos;
    public string groupId = "";
    public string fontFamily = "";
    /// <summary>Settings of this field as JSON text.</summary>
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
    /// <summary>0, 0 says that nobody has placed it yet.</summary>
    public Vector2 Position => new(xPos, yPos);

    /// <summary>What is put exactly in the middle lies one unit beside it, which nobody sees.</summary>
    public void Place(Vector2 inPlace) => (xPos, yPos) = inPlace == Vector2.Zero ? (1, 0) : (inPlace.X, inPlace.Y);

    public bool HasIconA => iconA > 0;
    public bool HasIconB => iconB > 0;
    public bool HasAudioA => textAVocal > 0;
    public bool HasAudioB => textBVocal > 0;
    /// <summary>Blanks alone are no text.</summary>
    public bool HasTextA => !string.IsNullOrWhiteSpace(textA);
    public bool HasTextB => !string.IsNullOrWhiteSpace(textB);
    /// <summary>Something is seen of this side, be it a loudspeaker. A piece made of an empty one would be blank.</summary>
    public bool ShowsA => HasIconA || SaysA;
    public bool ShowsB => HasIconB || SaysB;
    /// <summary>It can be read, or heard.</summary>
    public bool SaysA => HasTextA || HasAudioA;
    public bool SaysB => HasTextB || HasAudioB;
    /// <summary>What this side is known by beside its picture: its text, or its voice where there is nothing to see.</summary>
    public string SignA => SignOf(textA, HasIconA ? 0 : textAVocal);
    public string SignB => SignOf(textB, HasIconB ? 0 : textBVocal);
    public static string SignOf(string inText, int inVoice) => string.IsNullOrWhiteSpace(inText) && inVoice > 0 ? $"voice {inVoice}" : inText;
    public bool HasFont => !string.IsNullOrEmpty(fontFamily);

    public override string ToJson() => Json.WriteIndented(this);
    public override Form ToForm() => StoredContent.ToStored(this);

    /// <summary>The values as they are played.</summary>
    internal override Form PlainForm() => new()
    {
        { "id", id }, { "questionId", questionId }, { "templateId", templateId }, { "parentId", parentId },
        { "isParent", isParent }, { "isChild", isChild }, { "textA", textA }, { "textB", textB }, { "iconA", iconA }, { "iconB", iconB },
        { "toggleA", toggleA }, { "toggleB", toggleB }, { "index", index }, { "type", type }, { "xPos", xPos }, { "yPos", yPos },
        { "groupId", groupId }, { "textAVocal", textAVocal }, { "textBVocal", textBVocal }, { "fontFamily", fontFamily },
        { "audioData", audioData }, { "additionalData", additionalData },
    };

    /// <summary>Values with one name here mean nothing without each other: the clips of a text are counted by its pieces, a place has two numbers, and a layout belongs to its template.</summary>
    internal static string WholeOf(string inKey) => inKey switch { "audioData" => "textA", "yPos" => "xPos", "layoutOf" => "additionalData", _ => inKey };

    internal override Form Changes(Form? inSent = null)
    {
        var (changed, changes) = (base.Changes(inSent).Keys.Select(WholeOf).ToHashSet(), new Form());
        foreach (var (key, value) in ToForm())
            if (changed.Contains(WholeOf(key))) changes.Add(key, value);
        return changes;
    }

    /// <summary>The address of a document's download.</summary>
    internal override void Hear(string inReply)
    {
        if (QFType != QuizFieldsType.Text) return;
        textB = Json.Read<QuizFieldModel>(inReply).textB;
        KnowStored(new() { { "textB", textB } });
    }

    internal override string WordsIn(string inKey) => (inKey, QFType) switch
    {
        // A way, and the number of a column.
        ("textA", QuizFieldsType.ArrowsGenerator or QuizFieldsType.Toggle) => "",
        ("textA", QuizFieldsType.WordsGenerator or QuizFieldsType.DecoysGenerator) =>
            string.Join(' ', textA.Split([.. Separators.Of(templateId, QFType)], StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)),
        ("textA", QuizFieldsType.Text) when templateId == 132 => LetterBoard.Read(textA).ToString(),
        ("textA", _) => textA,
        // That of a plain text is an address, which the back-end says.
        ("textB", QuizFieldsType.TextText or QuizFieldsType.ImageABTextAB) => textB,
        _ => "",
    };

    public override int GetId() => id;
    public override int GetIndex() => index;
    public override string GetUri(bool includeBase) => ApiList.QuizField(includeBase);
}
