using System.Globalization;
using System.Text.Json;
using Norvel.Content.Sources;
using Norvel.Content.Templates;

namespace Norvel.Content.Building;

/// <summary>Makes the stored record of a field.</summary>
sealed class FieldBuilder(ChapterDesk inChapter)
{
    /// <summary>Subtitles of a story are timed for a narration of this length.</summary>
    const int StorySeconds = 10;

    /// <summary>The words that the question's paragraph asks for.</summary>
    List<string> answers = [];

    public FieldSource? Read(JsonElement inField, QuizFieldsType inKind, int inNumber)
    {
        try
        {
            return FieldReader.Read(inField, inKind);
        }
        catch (JsonException error)
        {
            inChapter.Fault($"field {inNumber} can't be read: {error.Message}");
            return null;
        }
    }

    public Field Add(Question inQuestion, FieldSource inSource, QuizFieldsType inSlot, TemplateName inKind, int inIndex)
    {
        var field = new Field
        {
            id = inQuestion.id * 100 + inQuestion.fields.Count + 1, questionId = inQuestion.id, templateId = inQuestion.templateId, index = inIndex,
            // An author who fills in a table gets its answers as check boxes.
            type = QuizFieldHelper.GetQuizFieldType(inSlot == QuizFieldsType.Tab_C1 ? QuizFieldsType.Toggle : inSlot),
            textA = inChapter.Show(inSource.text), textB = inChapter.Show(inSource.text2), toggleA = inSource.right, fontFamily = inSource.font,
            // Not placed anywhere.
            groupId = "0",
        };
        if (inSource.picture != "")
            field.iconA = inChapter.Picture(inSource.picture);
        if (inSource.picture2 != "")
            field.iconB = inChapter.Picture(inSource.picture2);
        WriteWords(field, inSource.text, inSlot, inKind);
        AddVoices(field, inSource, inSlot, inKind);
        WritePlace(field, inSource, inSlot);
        CheckContent(field, inSlot, inKind);
        inQuestion.fields.Add(field);
        return field;
    }

    void WriteWords(Field inField, string inText, QuizFieldsType inSlot, TemplateName inKind)
    {
        switch (inSlot)
        {
            case QuizFieldsType.WordsGenerator:
                CheckSigns(inText);
                (inField.textA, inField.audioData) = WordMarkup.Write(inText, inKind, word => inChapter.Voice(word));
                if (inKind is TemplateName.InstallPhrase or TemplateName.InstallPhraseDialogTemplate or TemplateName.DisassembleSentence)
                    break;
                answers = WordMarkup.Split(inText, inKind).Where(piece => piece.End == '@').Select(piece => piece.Text).ToList();
                if (answers.Count == 0)
                    inChapter.Fault("no word stands in [brackets]");
                break;
            case QuizFieldsType.DecoysGenerator:
                CheckSigns(inText);
                var extra = inText.Split(" | ");
                foreach (var word in extra.Where(word => answers.Contains(word.Trim())))
                    inChapter.Fault($"the extra word \"{word}\" is an answer, too");
                (inField.textA, inField.audioData) = WordMarkup.WriteDecoys(extra, word => inChapter.Voice(word));
                break;
            case QuizFieldsType.ExtraWord:
                inField.textA = WordMarkup.WriteBoard(inText);
                break;
            case QuizFieldsType.ArrowsGenerator:
                inField.textA = inText.Replace(' ', '#');
                break;
        }
    }

    void AddVoices(Field inField, FieldSource inSource, QuizFieldsType inSlot, TemplateName inKind)
    {
        if (inSource.says != "")
        {
            inField.textAVocal = inChapter.Voice(inSource.says, inKind == TemplateName.Story ? StorySeconds : 0);
            return;
        }

        // Words carry their clips with them; the others have nothing to say.
        if (inKind is TemplateName.ViewPDF or TemplateName.CrossWords || inSlot is QuizFieldsType.WordsGenerator or QuizFieldsType.DecoysGenerator
            or QuizFieldsType.ExtraWord or QuizFieldsType.ArrowsGenerator or QuizFieldsType.Toggle or QuizFieldsType.Font or QuizFieldsType.ToggleFont or QuizFieldsType.Tab_C1)
            return;
        inField.textAVocal = inChapter.Voice(inSource.text);
        inField.textBVocal = inChapter.Voice(inSource.text2);
    }

    void WritePlace(Field inField, FieldSource inSource, QuizFieldsType inSlot)
    {
        var at = Numbers(inSource.at, 2);
        if (inSource.pointsTo != "")
            inField.groupId = inSource.pointsTo;
        if (inSlot == QuizFieldsType.ParentImage)
        {
            inField.additionalData = LayoutBook.WritePlace(0, 0, 0, at[0], at[1], inSource.size);
            return;
        }

        (inField.xPos, inField.yPos) = (at[0], at[1]);
        if (inSource.zone == "")
            return;
        var zone = Numbers(inSource.zone, 3);
        inField.additionalData = LayoutBook.WritePlace(zone[0], zone[1], zone[2], 0, 0, 500);
    }

    double[] Numbers(string inText, int inCount)
    {
        var numbers = new double[inCount];
        var parts = inText.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        for (var i = 0; i < parts.Length; i++)
            if (i >= inCount || !double.TryParse(parts[i], CultureInfo.InvariantCulture, out numbers[i]))
            {
                inChapter.Fault($"\"{inText}\" should be {inCount} numbers at most");
                break;
            }

        return numbers;
    }

    void CheckSigns(string inText)
    {
        if (inText.IndexOfAny(['&', '@', '#', '_', '%']) >= 0)
            inChapter.Fault($"the signs & @ # _ % can't stand in \"{inText}\"");
    }

    /// <summary>A field without the thing it is there for would show an empty piece.</summary>
    void CheckContent(Field inField, QuizFieldsType inSlot, TemplateName inKind)
    {
        var needsPicture = inSlot is QuizFieldsType.Image or QuizFieldsType.ToggleImage or QuizFieldsType.ChildToggleImage or QuizFieldsType.ParentImage or QuizFieldsType.ImageImage
            || inSlot == QuizFieldsType.ImageText && inKind is TemplateName.SortingPictures or TemplateName.ConnectImageToText;
        var needsText = inSlot is QuizFieldsType.Text or QuizFieldsType.TextText or QuizFieldsType.ToggleText or QuizFieldsType.Paragraph or QuizFieldsType.WordsGenerator
            or QuizFieldsType.ParentText or QuizFieldsType.ChildToggleText or QuizFieldsType.ParentToggleTextField or QuizFieldsType.ArrowsGenerator or QuizFieldsType.ExtraWord;
        if (needsPicture && inField.iconA < 1)
            inChapter.Fault($"a field ({inSlot}) has no picture");
        if (needsText && inField.textA == "" || inSlot == QuizFieldsType.TextText && inField.textB == "")
            inChapter.Fault($"a field ({inSlot}) has no text");
    }
}
