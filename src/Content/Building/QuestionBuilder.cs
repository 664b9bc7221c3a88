using System.Text.Json;
using Norvel.Content.Sources;
using Norvel.Content.Templates;
using Norvel.Editor.Fields;

namespace Norvel.Content.Building;

/// <summary>Makes the stored record of a question. One builder serves one chapter.</summary>
sealed class QuestionBuilder(ChapterDesk inChapter, IReadOnlyDictionary<TemplateName, KindSource> inTemplates, LayoutBook inLayouts, PlayJudge? inJudge)
{
    readonly TwinCheck twins = new();

    public Question? Build(QuestionSource inSource, int inId, int inExerciseId, int inIndex)
    {
        inChapter.Where = $"exercise {inExerciseId % 100}, question {inIndex}";
        if (!Enum.TryParse<TemplateName>(inSource.kind, out var kind) || !inTemplates.TryGetValue(kind, out var template))
        {
            // When no kind could be read, that fault says enough.
            if (inTemplates.Count > 0)
                inChapter.Fault(inSource.kind == "" ? "\"kind\" is missing: it says which exercise this is, such as \"kind\": \"SelectPhrases\""
                    : $"there is no exercise kind \"{inSource.kind}\"{Guess.Ask(inSource.kind, inTemplates.Keys.Select(static name => name.ToString()), $" ({KindList.Name} names all)")}", "kind");
            return null;
        }

        if (!template.isDone)
            inChapter.Fault($"the kind {kind} can't be played: choose another one", "kind");
        var question = new Question
        {
            id = inId, chapterId = inChapter.ChapterId, exerciseId = inExerciseId, index = inIndex, templateId = template.id, languageId = inChapter.Language,
            mainQuestion = inChapter.Show(inSource.ask), subQuestion = inChapter.Show(inSource.then), hint = inChapter.Show(inSource.hint), successMessage = inChapter.Show(inSource.success),
            mainQuestionVocalId = inChapter.Voice(inSource.ask), subQuestionVocalId = inChapter.Voice(inSource.then), successVocalId = inChapter.Voice(inSource.success),
            successIconId = inSource.successPicture == "" ? 0 : inChapter.Picture(inSource.successPicture),
            time = inSource.seconds, timerType = inSource.seconds switch { > 0 => 1, < 0 => 2, _ => 0 },
            useMathExpressions = inSource.mathSigns, isAutoPlay = inSource.autoPlay, difficultyLevel = inSource.difficulty,
            srtUrl = inSource.subtitles, pdfUrl = inSource.document, additionalData = inLayouts.Write(kind, template.reference, inSource.layout, inChapter.File, inChapter.Where),
        };
        if (string.IsNullOrWhiteSpace(inSource.ask + inSource.then) && template is { verificationType: not 2, isRightOnceRead: false })
            inChapter.Fault("\"ask\" is missing: it tells pupils what to do, such as \"ask\": \"Which animal barks?\"", "ask");
        if (inSource.difficulty is not ("easy" or "medium" or "hard"))
            inChapter.Fault($"the difficulty \"{inSource.difficulty}\" doesn't exist: write \"easy\", \"medium\" or \"hard\"", "difficulty");
        if (!QuestionModel.IsTime(inSource.seconds))
            inChapter.Fault($"nobody can answer in {inSource.seconds} seconds: write {QuestionModel.LeastTime} to {QuestionModel.MostTime}, or leave \"seconds\" out", "seconds");
        inChapter.CheckAddress(inSource.subtitles);
        inChapter.CheckAddress(inSource.document);
        question.tags = inSource.tags.Select(inChapter.Tag).OfType<Label>().ToList();
        AddSituation(question, inSource.situation);
        AddFields(question, inSource, kind, template);
        return question;
    }

    void AddSituation(Question inQuestion, SituationSource? inSource)
    {
        if (inSource is null)
            return;
        var situation = new Situation
        {
            id = inQuestion.id, questionId = inQuestion.id, title = inChapter.Show(inSource.title), text = inChapter.Show(inSource.text),
            iconId = inSource.picture == "" ? 0 : inChapter.Picture(inSource.picture),
            vocalTitleId = inChapter.Voice(inSource.title), vocalNameId = inChapter.Voice(inSource.text), isMathematical = inSource.mathSigns,
        };
        var parts = new SituationParts(situation.text, situation.iconId, situation.vocalNameId, situation.vocalTitleId, situation.isMathematical, situation.isText);
        (situation.hasText, situation.hasIcon, situation.hasAudio, situation.elements) = (parts.HasText, parts.HasIcon, parts.HasAudio, parts.Elements);
        if (!parts.IsAnything)
            inChapter.Fault("the situation says nothing: give it a \"text\"", "situation");
        inQuestion.situationId = situation.id;
        inQuestion.situation = situation;
    }

    void AddFields(Question inQuestion, QuestionSource inSource, TemplateName inKind, KindSource inTemplate)
    {
        var (faults, texts) = (inChapter.FaultCount, inChapter.TextCount);
        if (BuildFields(inQuestion, inSource, inKind, inTemplate) || inChapter.FaultCount == faults)
            return;
        // Two that stand in each other's place are one mistake, though each of them is wrong there.
        var fields = inSource.fields;
        foreach (var (first, second) in Unlike(fields, inKind))
        {
            inChapter.Forget(faults, texts);
            (fields[first], fields[second]) = (fields[second], fields[first]);
            BuildFields(inQuestion, inSource, inKind, inTemplate);
            if (inChapter.FaultCount == faults)
            {
                inChapter.Fault($"fields {first + 1} and {second + 1} seem to have changed places", $"field {first + 1}");
                return;
            }

            (fields[first], fields[second]) = (fields[second], fields[first]);
        }

        inChapter.Forget(faults, texts);
        BuildFields(inQuestion, inSource, inKind, inTemplate);
    }

    /// <summary>The pairs of fields that are there for different things.</summary>
    static IEnumerable<(int First, int Second)> Unlike(List<JsonElement> inFields, TemplateName inKind) =>
        from second in Enumerable.Range(0, inFields.Count)
        from first in Enumerable.Range(0, second)
        where !IsFree(inFields[first]) && !IsFree(inFields[second]) && FieldHeading.Of(inKind, first, false) != FieldHeading.Of(inKind, second, false)
        select (first, second);

    static bool IsFree(JsonElement inField) => inField.ValueKind == JsonValueKind.Null || inField.ValueKind == JsonValueKind.String && string.IsNullOrWhiteSpace(inField.GetString());

    /// <returns>Whether each field can be meant for its place. What else is wrong no other order would mend.</returns>
    bool BuildFields(Question inQuestion, QuestionSource inSource, TemplateName inKind, KindSource inTemplate)
    {
        var faults = inChapter.FaultCount;
        inQuestion.fields.Clear();
        var places = new PicturePlaces(inChapter, inKind, inSource.layout);
        var fields = new FieldBuilder(inChapter, inKind, inTemplate, places);
        var children = new List<(Field Parent, JsonElement Source, string Name)>();
        for (var index = 0; index < inSource.fields.Count; index++)
        {
            var slot = inTemplate.SlotAt(index);
            var (name, form) = ($"field {index + 1}", FieldForm.Of(inKind, slot.type, index));
            if (inSource.fields[index].ValueKind == JsonValueKind.Null)
            {
                // The place of an optional field stays free, so that the fields after it keep their kinds.
                if (slot.isPermanent)
                    inChapter.Fault($"{name} can't be left out: it should be {form}", name);
                continue;
            }

            if (inSource.fields[index].ValueKind is JsonValueKind.True or JsonValueKind.False && slot.type != QuizFieldsType.Toggle)
            {
                inChapter.Fault($"{name} is no switch: it should be {form}", name);
                continue;
            }

            var source = FieldReader.Read(inSource.fields[index], slot.type);
            var field = fields.Add(inQuestion, source, slot.type, index, name, form);
            field.isParent = inTemplate.fieldCategory == 1 && slot.type is QuizFieldsType.ParentText or QuizFieldsType.ParentImage or QuizFieldsType.ParentToggleTextField;
            if (source.children.Count > 0 && !field.isParent && slot.type != QuizFieldsType.Toggle)
                inChapter.Fault($"{name} can't have \"children\" in this kind of question: it should be {form}", name);
            children.AddRange(source.children.Select((child, place) => (field, child, $"{name}, child {place + 1}")));
        }

        QuestionCheck.Counts(inChapter, inQuestion, inKind, inSource.fields.Count, children.CountBy(static child => child.Parent).ToDictionary(), inTemplate);
        var childKind = inTemplate.childrenTypes.FirstOrDefault()?.type ?? QuizFieldsType.Text;
        var firstIndex = inQuestion.fields.Count == 0 ? 0 : inQuestion.fields[^1].index;
        foreach (var (parent, child, name) in children.Where(static child => child.Source.ValueKind != JsonValueKind.Null))
        {
            var form = FieldForm.Of(inKind, childKind, inQuestion.fields.Count(field => field.parentId == parent.id), isChild: true);
            var field = fields.Add(inQuestion, FieldReader.Read(child, childKind), childKind, firstIndex++, name, form);
            field.parentId = parent.id;
            field.isChild = true;
        }

        QuestionCheck.Answers(inChapter, inQuestion, inTemplate);
        QuestionCheck.Task(inChapter, inQuestion, inKind);
        SenseCheck.Look(inChapter, inQuestion, inKind, inTemplate);
        foreach (var (place, fault) in inChapter.FaultCount == faults ? places.Covered(inQuestion) : [])
            inChapter.Fault(fault, place);
        if (inKind == TemplateName.WriteOnPicture)
            foreach (var field in inQuestion.fields.Where(field => field.type == QuizFieldHelper.GetQuizFieldType(QuizFieldsType.ToggleText)))
                field.toggleA = !field.toggleA; // stored the other way round
        // Whatever was named says it better.
        var missing = inChapter.FaultCount == faults ? inJudge?.WhatIsMissing(inQuestion, inTemplate.reference, fields.Unspoken) : null;
        if (missing is not null)
            inChapter.Fault(QuestionCheck.HowToWrite(inKind, missing), "fields");
        if (inChapter.FaultCount == faults && twins.FaultOf(inQuestion, inChapter.Where, inKind, inTemplate, fields.Said) is { } twin)
            inChapter.Fault(twin);
        return !fields.HasStranger && missing is null;
    }
}
