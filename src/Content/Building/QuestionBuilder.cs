using System.Globalization;
using System.Text.Json;
using Norvel.Content.Pictures;
using Norvel.Content.Records;
using Norvel.Content.Sources;
using Norvel.Content.Templates;
using Norvel.Content.Voices;

namespace Norvel.Content.Building;

/// <summary>Makes the stored record of a question. One builder serves one chapter.</summary>
sealed class QuestionBuilder(ChapterPlace inPlace, IReadOnlyDictionary<TemplateKind, TemplateModel> inTemplates, LayoutBook inLayouts,
    IconBook inIcons, VoiceBook inVoices, Faults inFaults)
{
    /// <summary>Kinds in which the pupil picks the right ones among the fields.</summary>
    static readonly HashSet<TemplateKind> PickingKinds =
    [
        TemplateKind.SelectPhrases, TemplateKind.TrueOrFalse, TemplateKind.SelectPictures, TemplateKind.SelectNumber, TemplateKind.SelectSentence,
        TemplateKind.TrueFalseImage, TemplateKind.SelectAudioTemplate, TemplateKind.SelectZoneTemplate,
    ];

    /// <summary>Subtitles of a story are timed for a narration of this length.</summary>
    const int StorySeconds = 10;

    string where = "";

    public Question? Build(QuestionSource inSource, int inId, int inExerciseId, int inIndex)
    {
        where = $"exercise {inExerciseId % 100}, question {inIndex}";
        if (!Enum.TryParse<TemplateKind>(inSource.kind, out var kind) || !inTemplates.TryGetValue(kind, out var template))
        {
            Fault($"there is no exercise kind \"{inSource.kind}\"");
            return null;
        }

        if (!template.isDone)
            Fault($"the kind {kind} can't be played");
        var question = new Question
        {
            id = inId, chapterId = inPlace.ChapterId, exerciseId = inExerciseId, index = inIndex, templateId = template.id, languageId = inPlace.Language,
            mainQuestion = Shown(inSource.ask), subQuestion = Shown(inSource.then), hint = Shown(inSource.hint), successMessage = Shown(inSource.success),
            mainQuestionVocalId = Voice(inSource.ask), subQuestionVocalId = 0, successVocalId = Voice(inSource.success),
            successIconId = inSource.successPicture == "" ? 0 : Picture(inSource.successPicture),
            time = inSource.seconds, timerType = inSource.seconds switch { > 0 => 1, < 0 => 2, _ => 0 },
            useMathExpressions = inSource.mathSigns, isAutoPlay = inSource.autoPlay, difficultyLevel = inSource.difficulty,
            srtUrl = inSource.subtitles, pdfUrl = inSource.document, additionalData = inLayouts.Write(kind, inSource.layout, inPlace.File, where),
        };
        if (inSource.difficulty is not ("easy" or "medium" or "hard"))
            Fault($"\"{inSource.difficulty}\" is not easy, medium or hard");
        question.tags = inSource.tags.Select(FindTag).OfType<Label>().ToList();
        AddSituation(question, inSource.situation);
        AddFields(question, inSource, kind, template);
        return question;
    }

    Label? FindTag(string inName)
    {
        var tag = inPlace.Tags.FirstOrDefault(tag => tag.label == inName);
        if (tag is null)
            Fault($"the tag \"{inName}\" is not in course.json for this year and subject");
        return tag;
    }

    void AddSituation(Question inQuestion, SituationSource? inSource)
    {
        if (inSource is null)
            return;
        var situation = new Situation
        {
            id = inQuestion.id, questionId = inQuestion.id, title = Shown(inSource.title), text = Shown(inSource.text),
            iconId = inSource.picture == "" ? 0 : Picture(inSource.picture),
            vocalTitleId = Voice(inSource.title), vocalNameId = Voice(inSource.text), isMathematical = inSource.mathSigns,
        };
        situation.hasText = situation.text != "";
        situation.hasIcon = situation.iconId > 0;
        situation.hasAudio = situation.vocalNameId > 0;
        situation.elements = (situation.hasText ? 1 : 0) + (situation.isMathematical ? 2 : 0) + (situation.hasIcon ? 4 : 0) + (situation.hasAudio ? 16 : 0);
        inQuestion.situationId = situation.id;
        inQuestion.situation = situation;
    }

    void AddFields(Question inQuestion, QuestionSource inSource, TemplateKind inKind, TemplateModel inTemplate)
    {
        var children = new List<(Field Parent, JsonElement Source)>();
        for (var index = 0; index < inSource.fields.Count; index++)
        {
            var slot = inTemplate.SlotAt(index);
            if (inSource.fields[index].ValueKind == JsonValueKind.Null)
            {
                // The place of an optional field stays free, so that the fields after it keep their kinds.
                if (slot.isPermanent)
                    Fault($"field {index + 1} ({slot.type}) can't be left out");
                continue;
            }

            var source = Read(inSource.fields[index], slot.type, index + 1);
            if (source is null)
                continue;
            var field = Add(inQuestion, source, slot.type, inKind, index);
            field.isParent = inTemplate.fieldCategory == 1 && slot.type is FieldKind.ParentText or FieldKind.ParentImage or FieldKind.ParentToggleTextField;
            if (source.children.Count > 0 && !field.isParent)
                Fault($"field {index + 1} ({slot.type}) can't have children");
            children.AddRange(source.children.Select(child => (field, child)));
        }

        CheckCounts(inQuestion, children, inTemplate);
        var childKind = inTemplate.childrenTypes.FirstOrDefault()?.type ?? FieldKind.Text;
        var firstIndex = inQuestion.fields.Count == 0 ? 0 : inQuestion.fields[^1].index;
        foreach (var (parent, child) in children)
        {
            if (Read(child, childKind, inQuestion.fields.Count + 1) is not { } source)
                continue;
            var field = Add(inQuestion, source, childKind, inKind, firstIndex++);
            field.parentId = parent.id;
            field.isChild = true;
        }

        if (PickingKinds.Contains(inKind))
            CheckAnswers(inQuestion, inTemplate);
        if (inKind == TemplateKind.WriteOnPicture)
            foreach (var field in inQuestion.fields.Where(field => field.type == FieldKind.ToggleText.GetText()))
                field.toggleA = !field.toggleA; // stored the other way round
    }

    FieldSource? Read(JsonElement inField, FieldKind inKind, int inNumber)
    {
        try
        {
            return FieldReader.Read(inField, inKind);
        }
        catch (JsonException error)
        {
            Fault($"field {inNumber} can't be read: {error.Message}");
            return null;
        }
    }

    Field Add(Question inQuestion, FieldSource inSource, FieldKind inSlot, TemplateKind inKind, int inIndex)
    {
        var field = new Field
        {
            id = inQuestion.id * 100 + inQuestion.fields.Count + 1, questionId = inQuestion.id, templateId = inQuestion.templateId, index = inIndex,
            type = inSlot.GetText(), textA = Shown(inSource.text), textB = Shown(inSource.text2), toggleA = inSource.right, fontFamily = inSource.font,
        };
        if (inSource.picture != "")
            field.iconA = Picture(inSource.picture);
        if (inSource.picture2 != "")
            field.iconB = Picture(inSource.picture2);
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
                (inField.textA, inField.audioData) = WordMarkup.Write(inText, inKind, Voice);
                if (inKind is TemplateKind.InstallPhrase or TemplateKind.InstallPhraseDialogTemplate or TemplateKind.DisassembleSentence)
                    break;
                if (!WordMarkup.Split(inText, inKind).Any(piece => piece.End == '@'))
                    Fault("no word stands in [brackets]");
                break;
            case FieldKind.DecoysGenerator:
                CheckSigns(inText);
                (inField.textA, inField.audioData) = WordMarkup.WriteDecoys(inText.Split(" | "), Voice);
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
            inField.textAVocal = inVoices.GetId(inPlace.Language, inSource.says, inPlace.File, inKind == TemplateKind.Story ? StorySeconds : 0);
            return;
        }

        // Words carry their clips with them; the others have nothing to say.
        if (inKind is TemplateKind.ViewPDF or TemplateKind.CrossWords || inSlot is FieldKind.WordsGenerator or FieldKind.DecoysGenerator
            or FieldKind.ExtraWord or FieldKind.ArrowsGenerator or FieldKind.Toggle or FieldKind.Font or FieldKind.ToggleFont or FieldKind.Tab_C1)
            return;
        inField.textAVocal = Voice(inSource.text);
        inField.textBVocal = Voice(inSource.text2);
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
                Fault($"\"{inText}\" should be {inCount} numbers at most");
                break;
            }

        return numbers;
    }

    void CheckSigns(string inText)
    {
        if (inText.IndexOfAny(['&', '@', '#', '_', '%']) >= 0)
            Fault($"the signs & @ # _ % can't stand in \"{inText}\"");
    }

    /// <summary>A field without the thing it is there for would show an empty piece.</summary>
    void CheckContent(Field inField, FieldKind inSlot, TemplateKind inKind)
    {
        var needsPicture = inSlot is FieldKind.Image or FieldKind.ToggleImage or FieldKind.ChildToggleImage or FieldKind.ParentImage or FieldKind.ImageImage
            || inSlot == FieldKind.ImageText && inKind is TemplateKind.SortingPictures or TemplateKind.ConnectImageToText;
        var needsText = inSlot is FieldKind.Text or FieldKind.TextText or FieldKind.ToggleText or FieldKind.Paragraph or FieldKind.WordsGenerator
            or FieldKind.ParentText or FieldKind.ChildToggleText or FieldKind.ParentToggleTextField or FieldKind.ArrowsGenerator or FieldKind.ExtraWord;
        if (needsPicture && inField.iconA < 1)
            Fault($"a field ({inSlot}) has no picture");
        if (needsText && inField.textA == "" || inSlot == FieldKind.TextText && inField.textB == "")
            Fault($"a field ({inSlot}) has no text");
    }

    void CheckCounts(Question inQuestion, List<(Field Parent, JsonElement Source)> inChildren, TemplateModel inTemplate)
    {
        // Parents are counted without the fields that stand before them.
        var count = inTemplate.fieldCategory == 1 ? inQuestion.fields.Count(field => field.isParent) : inQuestion.fields.Count;
        var least = inTemplate.simpleTypes.Count(slot => slot.isPermanent);
        var (all, most) = (inQuestion.fields.Count, inTemplate.fieldsBoundaries.y);
        if (all < least || count > most)
            Fault($"has {all} fields, but this kind takes {least} to {most}");
        if (inTemplate.fieldCategory != 1)
            return;
        var bounds = inTemplate.childrenFieldsBoundaries;
        foreach (var parent in inQuestion.fields.Where(field => field.isParent))
            if (inChildren.Count(child => child.Parent == parent) is var found && found > bounds.y)
                Fault($"\"{parent.textA}\" has {found} children, but this kind takes {bounds.y} at most");
    }

    void CheckAnswers(Question inQuestion, TemplateModel inTemplate)
    {
        var right = inQuestion.fields.Count(field => field.toggleA);
        if (right == 0)
            Fault("no answer is right: begin the right one with \"* \"");
        else if (inTemplate.toggleGroup && right > 1)
            Fault("only one answer may be right");
    }

    int Picture(string inName) => inIcons.GetId(IconBook.Pictures, inName, inPlace.File);

    int Voice(string inText) => inText == "" ? 0 : inVoices.GetId(inPlace.Language, inText, inPlace.File);

    string Shown(string inText) => Typography.Write(inText, inPlace.Language);

    void Fault(string inText) => inFaults.Add(inPlace.File, $"{where}: {inText}");
}

sealed record ChapterPlace(string File, int ChapterId, int Language, IReadOnlyList<Label> Tags);
