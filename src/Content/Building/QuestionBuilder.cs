/*
 * Turns a question as its author wrote it into the stored record, and reports what is wrong to the
 * chapter desk. Build sets the place for the reports, then fills in the question itself, its
 * situation and its fields. AddFields leaves each field to FieldBuilder, parents before children,
 * and at the end asks PlayJudge and WrongCount about the finished question. A reported fault
 * doesn't stop the work, so one run can show several; only a kind that can't be played gives null.
 */
using System.Text.Json;
using Norvel.Content.Sources;
using Norvel.Content.Templates;
using Norvel.Exercises;

namespace Norvel.Content.Building;

/// <summary>Builds the stored record of a question. Each chapter has its own builder.</summary>
sealed class QuestionBuilder(ChapterDesk inChapter, IReadOnlyDictionary<TemplateName, KindSource> inTemplates, PlayJudge inJudge)
{
    public Question? Build(QuestionSource inSource, int inId, int inExerciseId, int inIndex)
    {
        // Has to come before anything that can report a fault. The exercise's number is the last
        // two digits of its id: 1203 is exercise 3.
        inChapter.Where = $"exercise {inExerciseId % 100}, question {inIndex}";
        // A name in the enum isn't enough: the kind also needs a template, whose reference
        // ExerciseAssets has to know.
        if (!Enum.TryParse<TemplateName>(inSource.kind, out var kind) || !inTemplates.TryGetValue(kind, out var template) || !ExerciseAssets.References.Contains(template.reference))
        {
            inChapter.Fault($"there is no exercise kind \"{inSource.kind}\" that can be played");
            return null;
        }

        var question = new Question
        {
            id = inId, chapterId = inChapter.ChapterId, exerciseId = inExerciseId, index = inIndex, templateId = template.id, languageId = inChapter.Language,
            mainQuestion = inSource.ask, subQuestion = inSource.then, hint = inSource.hint, successMessage = inSource.success,
            mainQuestionVocalId = inChapter.Voice(inSource.ask), subQuestionVocalId = inChapter.Voice(inSource.then), successVocalId = inChapter.Voice(inSource.success),
            successIconId = inSource.successPicture == "" ? 0 : inChapter.Picture(inSource.successPicture),
            time = inSource.seconds, timerType = inSource.seconds switch { > 0 => 1, < 0 => 2, _ => 0 },
            useMathExpressions = inSource.mathSigns, isAutoPlay = inSource.autoPlay, difficultyLevel = inSource.difficulty,
            srtUrl = inSource.subtitles, pdfUrl = inSource.document, additionalData = inSource.layout?.ToJsonString(Json.Output) ?? "",
        };
        // One of the two texts is enough. Kinds with verificationType 2 or isRightOnceRead may do
        // without both.
        if (inSource.ask + inSource.then == "" && template is { verificationType: not 2, isRightOnceRead: false })
            inChapter.Fault("\"ask\" is missing");
        if (inSource.difficulty is not ("easy" or "medium" or "hard"))
            inChapter.Fault($"the difficulty \"{inSource.difficulty}\" doesn't exist");
        if (!QuestionModel.IsTime(inSource.seconds))
            inChapter.Fault($"nobody can answer in {inSource.seconds} seconds: write {QuestionModel.LeastTime} to {QuestionModel.MostTime}");
        inChapter.CheckAddress(inSource.subtitles);
        inChapter.CheckAddress(inSource.document);
        question.tags = inSource.tags.Select(inChapter.Tag).OfType<Label>().ToList();
        AddSituation(question, inSource.situation);
        // A badly written field ends AddFields early: the fields before it stay in the question,
        // and the checks at the end of AddFields are skipped.
        try
        {
            AddFields(question, inSource.fields, kind, template);
        }
        catch (Exception error) when (error is JsonException or FormatException)
        {
            inChapter.Fault(Faults.Reason(error));
        }

        return question;
    }

    void AddSituation(Question inQuestion, SituationSource? inSource)
    {
        if (inSource is null)
            return;
        var situation = new Situation
        {
            id = inQuestion.id, questionId = inQuestion.id, title = inSource.title, text = inSource.text,
            iconId = inSource.picture == "" ? 0 : inChapter.Picture(inSource.picture),
            vocalTitleId = inChapter.Voice(inSource.title), vocalNameId = inChapter.Voice(inSource.text), isMathematical = inSource.mathSigns,
        };
        // The flags are derived from the values just stored, so this has to follow the
        // initializer.
        var parts = new SituationParts(situation.text, situation.iconId, situation.vocalNameId, situation.vocalTitleId, situation.isMathematical, situation.isText);
        (situation.hasText, situation.hasIcon, situation.hasAudio, situation.elements) = (parts.HasText, parts.HasIcon, parts.HasAudio, parts.Elements);
        inQuestion.situationId = situation.id;
        inQuestion.situation = situation;
    }

    void AddFields(Question inQuestion, List<JsonElement> inSources, TemplateName inKind, KindSource inTemplate)
    {
        var builder = new FieldBuilder(inChapter, inKind);
        // Children wait here until all parents are added. FieldBuilder makes ids from the count of
        // fields so far: in question 7, two parents get 701 and 702, and the first child 703.
        var children = new List<(Field Parent, JsonElement Source)>();
        foreach (var (index, written) in inSources.Index())
        {
            // An optional field that is left out keeps its index free, so that the fields after it keep their types.
            if (written.ValueKind == JsonValueKind.Null)
                continue;
            var slot = inTemplate.SlotAt(index).type;
            var source = FieldReader.Read(written, slot);
            var field = builder.Add(inQuestion, source, slot, index);
            field.isParent = inTemplate.fieldCategory == 1 && slot is QuizFieldsType.ParentText or QuizFieldsType.ParentImage or QuizFieldsType.ParentToggleTextField;
            children.AddRange(source.children.Where(static child => child.ValueKind != JsonValueKind.Null).Select(child => (field, child)));
        }

        // All children share the template's first child type, or Text if it has none.
        var childKind = inTemplate.childrenTypes.FirstOrDefault()?.type ?? QuizFieldsType.Text;
        // Children are numbered on through all families from the index of the last parent: after
        // parents at 0 to 2 they get 2, 3, 4.
        var firstIndex = inQuestion.fields.Count == 0 ? 0 : inQuestion.fields[^1].index;
        foreach (var (parent, child) in children)
        {
            var field = builder.Add(inQuestion, FieldReader.Read(child, childKind), childKind, firstIndex++);
            field.parentId = parent.id;
            field.isChild = true;
        }

        // Has to happen before the check below, which reads the values in their stored form.
        if (inKind == TemplateName.WriteOnPicture)
            foreach (var field in inQuestion.fields.Where(field => field.type == QuizFieldHelper.GetQuizFieldType(QuizFieldsType.ToggleText)))
                field.toggleA = !field.toggleA; // the stored value is inverted
        // PlayJudge works on a copy, so its repairs don't reach the question. The count is looked
        // at only if it finds nothing, so at most one fault comes from here.
        if ((inJudge.WhatIsMissing(inQuestion, inTemplate.reference, builder.Unspoken) ?? WrongCount(inQuestion, inSources.Count, inTemplate)) is { } fault)
            inChapter.Fault(fault);
    }

    /// <param name="inAll">The number of fields in the file, including those that are null.</param>
    static string? WrongCount(Question inQuestion, int inAll, KindSource inTemplate)
    {
        // The least number reaches up to the last permanent slot: with permanent slots 0 and 2 it
        // is 3; with none, FindLastIndex gives -1 and it is 0.
        var (least, most, mostInside) = (inTemplate.simpleTypes.FindLastIndex(static slot => slot.isPermanent) + 1, inTemplate.fieldsBoundaries.y, inTemplate.childrenFieldsBoundaries.y);
        // In kinds whose fields contain other fields, the upper limit applies only to these parents. A switch or picture before them doesn't count.
        var hasParents = inTemplate.fieldCategory == 1;
        var count = hasParents ? inQuestion.fields.Count(static field => field.isParent) : inAll;
        // The lower limit is held against all written fields, nulls included, even where the upper
        // one counts parents only.
        return inAll >= least && count <= most
            && !(hasParents && inQuestion.fields.Where(static field => field.isChild).CountBy(static field => field.parentId).Any(family => family.Value > mostInside))
            ? null : $"this kind takes {least} to {most} fields{(hasParents ? $" with up to {mostInside} children" : "")}";
    }
}
