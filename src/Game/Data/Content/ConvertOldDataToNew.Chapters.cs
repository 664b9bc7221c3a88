/*
 * Turns the JSON text of an old chapter into a ChapterModel, in steps that share the fields of
 * this class. GenerateData parses the text, GenerateTemplateMap lists the template names, and once
 * their ids are filled in, GenerateCorrectData builds the chapter from its groups down to the
 * single fields. AssignData and GetData hand over that result, which is null before. The small
 * readers at the end turn missing values into empty texts, zeros, false or empty lists, so gaps in
 * the old data don't stop the conversion.
 */
using System.Globalization;
using System.Text.Json.Nodes;

namespace Norvel.Data;

// Converts chapters from the time before exercises existed: groups of questions, with most numbers stored as texts.
partial class ConvertOldDataToNew
{
    /// <summary>An old chapter as JSON text.</summary>
    public string jsonData = "";
    /// <summary>The template ids that belong to the names in old questions.</summary>
    public List<TemplatesMap> templateMap = [];
    public ChapterModel? correctData;

    /// <summary>
    /// Null until GenerateData has run. The readers accept that, so GenerateCorrectData would then
    /// build an empty chapter with the id 0 instead of failing.
    /// </summary>
    JsonNode? oldChapter;

    /// <summary>
    /// Malformed JSON throws here, and oldChapter keeps its earlier value.
    /// </summary>
    public void GenerateData() => oldChapter = JsonNode.Parse(jsonData);

    /// <summary>Lists the names of the templates that the chapter uses. Their ids must then be filled in by hand.</summary>
    public void GenerateTemplateMap() => templateMap =
    [
        .. from oldGroup in List(oldChapter, "AllGroups")
           from oldQuestion in List(oldGroup, "AllQuestions")
           select new TemplatesMap { name = Text(oldQuestion?["template"], "ID") }
    ];

    /// <summary>
    /// Reads templateMap while it builds, so ids that are filled in later need another call.
    /// </summary>
    public void GenerateCorrectData() => correctData = new ChapterModel(Number(oldChapter, "ID"))
    {
        title = Text(oldChapter, "Name"),
        subjectId = Number(oldChapter, "SubjectID"),
        index = Number(oldChapter, "order"),
        description = Text(oldChapter, "description"),
        isUnlocked = Flag(oldChapter, "isUnlocked"),
        exercises = [.. List(oldChapter, "AllGroups").Select(NewExercise)],
    };

    public void AssignData(PlayerModels inModels) => inModels.selectedChapter = correctData;

    public ChapterModel? GetData() => correctData;

    ExerciseModel NewExercise(JsonNode? inGroup) => new(Number(inGroup, "ID"))
    {
        chapterId = Number(inGroup, "ChapterID"),
        title = Text(inGroup, "Name"),
        index = Number(inGroup, "Index"),
        enabled = Flag(inGroup, "optional"),
        questions = [.. List(inGroup, "AllQuestions").Select(NewQuestion)],
    };

    QuestionModel NewQuestion(JsonNode? inQuestion)
    {
        var oldFields = List(inQuestion, "allJquiz");
        // The first entry with this name decides, even if templateMap lists the name several
        // times. A name without an entry gives 404, an entry without a filled-in id gives 0.
        var name = Text(inQuestion?["template"], "ID");
        var question = new QuestionModel(Number(inQuestion, "id"))
        {
            chapterId = Number(inQuestion, "chapterId"),
            exerciseId = Number(inQuestion, "groupId"),
            index = Number(inQuestion, "indexInGroup"),
            templateId = templateMap.Find(entry => entry.name == name)?.id ?? 404,
            mainQuestion = Text(inQuestion, "mainQuestion"),
            subQuestion = Text(inQuestion, "subQuestion"),
            situation = NewSituation(inQuestion),
        };
        // Set after the initializer because NewField reads the question's id and templateId.
        question.fields = [.. oldFields.Select(field => NewField(field, oldFields, question))];
        if (question.templateId != 12) return question;
        question.fields.Add(NewToggle(question, inIsOn: true));
        question.templateId = 11;
        return question;
    }

    static SituationModel? NewSituation(JsonNode? inQuestion)
    {
        // Old data writes "NULL" for a missing value. The text "NULL" with the picture "12" still
        // gives a situation, with an empty text and the icon 12.
        var (text, picture) = (Text(inQuestion, "situation"), Text(inQuestion, "SituationImage"));
        if (text is "" or "NULL" && picture is "" or "NULL") return null;
        return new SituationModel(0, Number(inQuestion, "id")) { text = text == "NULL" ? "" : text, iconId = Number(inQuestion, "SituationImage") };
    }

    static QuizFieldModel NewField(JsonNode? inField, List<JsonNode?> inAll, QuestionModel inQuestion)
    {
        var field = new QuizFieldModel(inQuestion.id, inQuestion.templateId, Number(inField, "field_index"))
        {
            id = Number(inField, "id"),
            type = Text(inField, "field_type"),
            textA = Text(inField, "text_a"),
            textB = Text(inField, "text_b"),
            iconA = Number(inField, "sprite_a"),
            iconB = Number(inField, "sprite_b"),
            toggleA = Flag(inField, "toggle_value"),
            xPos = Decimal(inField, "block_a_x"),
            yPos = Decimal(inField, "block_a_y"),
            isParent = Flag(inField, "is_parent"),
            isChild = Flag(inField, "is_child"),
            parentId = 0,
        };
        // In old chapters, a parent field has the same "parent_id" as its child fields. Now the child fields contain the id of their parent field.
        if (field.isChild)
            field.parentId = Number(inAll.Find(other => Flag(other, "is_parent") && Text(other, "parent_id") == Text(inField, "parent_id")), "id");
        // The order matters: '&' must become '@' before '#' becomes '&', or both would end as '@'.
        // For example, "a@&b#c" becomes "a@b&c".
        if (field.QFType is QuizFieldsType.WordsGenerator or QuizFieldsType.DecoysGenerator)
            field.textA = field.textB.Replace("@", "").Replace('&', '@').Replace('#', '&');
        return field;
    }

    /// <summary>
    /// The list can contain nulls, since a JSON array can. An owner that isn't a JSON object
    /// throws.
    /// </summary>
    static List<JsonNode?> List(JsonNode? inOwner, string inKey) => [.. inOwner?[inKey] as JsonArray ?? []];
    static string Text(JsonNode? inOwner, string inKey) => inOwner?[inKey]?.ToString() ?? "";
    /// <summary>
    /// Accepts 7 and "7" alike, because both pass through Text. "3.5" or a number too large for an
    /// int gives 0.
    /// </summary>
    static int Number(JsonNode? inOwner, string inKey) =>
        int.TryParse(Text(inOwner, inKey), NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : 0;
    /// <summary>
    /// The invariant culture keeps "1.5" readable whatever the device's language.
    /// </summary>
    static float Decimal(JsonNode? inOwner, string inKey) =>
        float.TryParse(Text(inOwner, inKey), NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : 0;
    static bool Flag(JsonNode? inOwner, string inKey) => Text(inOwner, inKey) is "true" or "True" or "1";
}

public sealed class TemplatesMap
{
    /// <summary>
    /// Stays 0 until it is filled in by hand.
    /// </summary>
    public int id;
    public string name = "";
}
