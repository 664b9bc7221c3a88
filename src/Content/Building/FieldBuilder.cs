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

    public FieldSource? Read(JsonElement inField, FieldKind inKind, int inNumber)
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

    public Field Add(Question inQuestion, FieldSource inSource, FieldKind inSlot, TemplateKind inKind, int inIndex)
    {
        var field = new Field
        {
            id = inQuestion.id * 100 + inQuestion.fields.Count + 1, questionId = inQuestion.id, templateId = inQuestion.templateId, index = inIndex,
            type = inSlot.GetText(), textA = inChapter.Show(inSource.text), textB = inChapter.Show(inSource.text2), toggleA = inSource.right, fontFamily = inSource.font,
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

    void WriteWords(Field inField, string inText, FieldKind inSlot, TemplateKind inKind)
    {
        switch (inSlot)
        {
            case FieldKind.WordsGenerator:
                CheckSigns(inText);
                (inField.textA, inField.audioData) = WordMarkup.Write(inText, inKind, word => inChapter.Voice(word));
                if (inKind is TemplateKind.InstallPhrase or TemplateKind.InstallPhraseDialogTemplate or TemplateKind.DisassembleSentence)
                    break;
                answers = WordMarkup.Split(inText, inKind).Where(piece => piece.End == '@').Select(piece => piece.Text).ToList();
                if (answers.Count == 0)
                    inChapter.Fault("no word stands in [brackets]");
                break;
            case FieldKind.DecoysGenerator:
                CheckSigns(inText);
                var extra = inText.Split(" | ");
                foreach (var word in extra.Where(word => answers.Contains(word.Trim())))
                    inChapter.Fault($"the extra word \"{word}\" is an answer, too");
                (inField.textA, inField.audioData) = WordMarkup.WriteDecoys(extra, word => inChapter.Voice(word));
                break;
            case FieldKind.ExtraWord:
                inField.textA = WordMarkup.WriteBoard(inText);
                break;
            case FieldKind.ArrowsGenerator:
                inField.textA = inText.Replace(' ', '#');
                break;
        }
    }

    void AddVoices(Field inField, FieldSource inSource, FieldKind inSlot, TemplateKind inKind)
    {
        if (inSource.says != "")
        {
            inField.textAVocal = inChapter.Voice(inSource.says, inKind == TemplateKind.Story ? StorySeconds : 0);
            return;
        }

        // Words carry their clips with them; the others have nothing to say.
        if (inKind is TemplateKind.ViewPDF or TemplateKind.CrossWords || inSlot is FieldKind.WordsGenerator or FieldKind.DecoysGenerator
            or FieldKind.ExtraWord or FieldKind.ArrowsGenerator or FieldKind.Toggle or FieldKind.Font or FieldKind.ToggleFont or FieldKind.Tab_C1)
            return;
        inField.textAVocal = inChapter.Voice(inSource.text);
        inField.textBVocal = inChapter.Voice(inSource.text2);
    }

    void WritePlace(Field inField, FieldSource inSource, FieldKind inSlot)
    {
        var at = Numbers(inSource.at, 2);
        if (inSource.pointsTo != "")
            inField.groupId = inSource.pointsTo;
        if (inSlot == FieldKind.ParentImage)
        {
            inField.additionalData = LayoutBook.WritePlace(0, 0, 0, at[0], at[1], inSource.size);
            return;
        }

        (inField.xPos, inField.yPos) = (at[0], at[1]);
        if (inSource.zone == "")
            return;
        var (zone, answers) = (Numbers(inSource.zone, 3), Numbers(inSource.answersAt, 2));
        inField.additionalData = LayoutBook.WritePlace(zone[0], zone[1], zone[2], answers[0], answers[1], 500);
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
    void CheckContent(Field inField, FieldKind inSlot, TemplateKind inKind)
    {
        var needsPicture = inSlot is FieldKind.Image or FieldKind.ToggleImage or FieldKind.ChildToggleImage or FieldKind.ParentImage or FieldKind.ImageImage
            || inSlot == FieldKind.ImageText && inKind is TemplateKind.SortingPictures or TemplateKind.ConnectImageToText;
        var needsText = inSlot is FieldKind.Text or FieldKind.TextText or FieldKind.ToggleText or FieldKind.Paragraph or FieldKind.WordsGenerator
            or FieldKind.ParentText or FieldKind.ChildToggleText or FieldKind.ParentToggleTextField or FieldKind.ArrowsGenerator or FieldKind.ExtraWord;
        if (needsPicture && inField.iconA < 1)
            inChapter.Fault($"a field ({inSlot}) has no picture");
        if (needsText && inField.textA == "" || inSlot == FieldKind.TextText && inField.textB == "")
            inChapter.Fault($"a field ({inSlot}) has no text");
    }
}
