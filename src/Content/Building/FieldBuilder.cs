using System.Text.Json;
using Norvel.Content.Sources;
using Norvel.Editor.Fields;

namespace Norvel.Content.Building;

/// <summary>Builds the stored records of a question's fields.</summary>
sealed class FieldBuilder(ChapterDesk inChapter, TemplateName inKind)
{
    /// <summary>The length of a story's narration, to which its subtitles are timed.</summary>
    const int StorySeconds = 10;

    readonly HashSet<int> unspoken = [];

    /// <summary>The ids of the fields whose voice isn't recorded yet.</summary>
    public IReadOnlySet<int> Unspoken => unspoken;

    public Field Add(Question inQuestion, FieldSource inSource, QuizFieldsType inSlot, int inIndex)
    {
        var field = new Field
        {
            id = inQuestion.id * 100 + inQuestion.fields.Count + 1, questionId = inQuestion.id, templateId = inQuestion.templateId, index = inIndex,
            // The answers in a table are stored as check boxes, as if an author had entered them in the authoring tool.
            type = QuizFieldHelper.GetQuizFieldType(inSlot == QuizFieldsType.Tab_C1 ? QuizFieldsType.Toggle : inSlot),
            textA = inSource.text, textB = inSource.text2, toggleA = inSource.right, fontFamily = inSource.font,
            // The field points to nothing on a picture, unless WritePlace changes this.
            groupId = "0",
        };
        if (inSource.picture != "")
            field.iconA = inChapter.Picture(inSource.picture);
        if (inSource.picture2 != "")
            field.iconB = inChapter.Picture(inSource.picture2);
        WriteWords(field, inSource.text, inSlot);
        AddVoices(field, inSource, inSlot);
        WritePlace(field, inSource, inSlot);
        if (inKind == TemplateName.ViewPDF)
        {
            inChapter.CheckAddress(inSource.text);
            inChapter.CheckAddress(inSource.text2);
        }

        inQuestion.fields.Add(field);
        return field;
    }

    void WriteWords(Field inField, string inText, QuizFieldsType inSlot)
    {
        var signs = string.Concat(Separators.Of(inField.templateId, inSlot).Where(inText.Contains));
        if (signs != "")
            inChapter.Fault($"this kind of question can't show {Separators.Named(signs)}");
        switch (inSlot)
        {
            case QuizFieldsType.WordsGenerator:
                (inField.textA, inField.audioData) = WordMarkup.Write(inText, inKind, word => inChapter.Voice(word));
                break;
            case QuizFieldsType.DecoysGenerator:
                (inField.textA, inField.audioData) = WordMarkup.WriteDecoys(inText.Split('|', StringSplitOptions.TrimEntries), word => inChapter.Voice(word));
                break;
            case QuizFieldsType.ExtraWord:
                inField.textA = WordMarkup.WriteBoard(inText);
                break;
            case QuizFieldsType.ArrowsGenerator:
                inField.textA = inText.Replace(' ', '#');
                break;
        }
    }

    void AddVoices(Field inField, FieldSource inSource, QuizFieldsType inSlot)
    {
        if (inSource.says != "")
        {
            Speak(inField, inSource.says, inKind == TemplateName.Story ? StorySeconds : 0);
            return;
        }

        // WriteWords has already added the clips of single words. The other fields listed here aren't spoken.
        if (inKind is TemplateName.ViewPDF or TemplateName.CrossWords || inSlot is QuizFieldsType.WordsGenerator or QuizFieldsType.DecoysGenerator
            or QuizFieldsType.ExtraWord or QuizFieldsType.ArrowsGenerator or QuizFieldsType.Toggle or QuizFieldsType.Font or QuizFieldsType.ToggleFont or QuizFieldsType.Tab_C1)
            return;
        if (FieldHeading.Of(inKind, inField.index, inSlot is QuizFieldsType.ChildToggleText or QuizFieldsType.ChildToggleImage) is { IsSilent: true } or { IsSought: true })
            return;
        Speak(inField, inSource.text);
        inField.textBVocal = inChapter.Voice(inSource.text2);
    }

    void Speak(Field inField, string inText, int inSeconds = 0)
    {
        inField.textAVocal = inChapter.Voice(inText, inSeconds);
        if (inField.textAVocal == 0 && inText.Any(char.IsLetter))
            unspoken.Add(inField.id);
    }

    static void WritePlace(Field inField, FieldSource inSource, QuizFieldsType inSlot)
    {
        var at = Place(inSource.at);
        if (inSource.pointsTo != "")
            inField.groupId = inSource.pointsTo;
        if (inSlot == QuizFieldsType.ParentImage)
        {
            inField.additionalData = WritePlace(0, 0, 0, at[0], at[1], inSource.size);
            return;
        }

        // 0, 0 is stored for fields without a position. A field that belongs exactly there is placed one unit beside it.
        (inField.xPos, inField.yPos) = inSource.at != "" && at is [0, 0, ..] ? (1, 0) : (at[0], at[1]);
        if (inSource.zone == "")
            return;
        var zone = Place(inSource.zone);
        inField.additionalData = WritePlace(zone[0], zone[1], zone[2], 0, 0, 500);
    }

    /// <summary>The stored form of a zone for answers, or of a freely placed picture.</summary>
    static string WritePlace(double inWidth, double inHeight, double inRotation, double inX, double inY, double inScale) =>
        JsonSerializer.Serialize(new { width = inWidth, height = inHeight, rotation = inRotation, posX = inX, posY = inY, scale = inScale }, Json.Output);

    /// <summary>The numbers in the text, followed by zeros for those that are missing.</summary>
    static double[] Place(string inText) => [.. Numbers.Read(inText), 0, 0, 0];
}
