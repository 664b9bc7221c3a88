/*
 * Loads exercises as object trees by running one SQL condition at several depths. Query wraps the
 * caller's condition in a subquery for Questions, which wraps it again for fields, situations and
 * labels, so a whole tree takes a fixed number of queries, and the rows are joined in memory by
 * id. Document addresses are stored with a placeholder, which is resolved on reading and put back
 * by ToStored before writing.
 */
namespace Norvel.Backend.Play;

/// <summary>Reads exercises and questions complete with their fields, labels and situations. Conditions are constant SQL.</summary>
static class Exercises
{
    const string DocumentMark = "{res}";

    /// <summary>
    /// The condition is used twice, here and nested inside the one for questions, so it must name
    /// columns of exercises, and its parameters must all be in inValues.
    /// </summary>
    public static List<Exercise> Query(Call inCall, string inCondition, object inValues)
    {
        // The index counts from 0 and the displayed number from 1: index 0 shows as 1.
        var exercises = inCall.Db.Query<Exercise>(
            $"SELECT *, [index] + 1 AS displayIndex FROM exercises WHERE {inCondition} ORDER BY [index], id", inValues);
        // A lookup gives an empty sequence for an unknown key, so an exercise without questions
        // gets an empty list.
        var questions = Questions(inCall, $"exerciseId IN (SELECT id FROM exercises WHERE {inCondition})", inValues).ToLookup(question => question.exerciseId);
        foreach (var exercise in exercises)
            exercise.questions = [.. questions[exercise.id]];
        return exercises;
    }

    public static Exercise? Find(Call inCall, int inExercise) => Query(inCall, "id = @inExercise", new { inExercise }).FirstOrDefault();

    public static List<Question> Questions(Call inCall, string inCondition, object inValues)
    {
        var ofThese = $"questionId IN (SELECT id FROM questions WHERE {inCondition})";
        var questions = inCall.Db.Query<Question>(
            $"SELECT *, (SELECT chapterId FROM exercises WHERE id = exerciseId) AS chapterId FROM questions WHERE {inCondition} ORDER BY [index], id",
            inValues);
        var fields = Fields(inCall, ofThese, inValues).ToLookup(field => field.questionId);
        // Throws if two situations belong to the same question.
        var situations = inCall.Db.Query<Situation>($"SELECT * FROM situations WHERE {ofThese}", inValues).ToDictionary(situation => situation.questionId);
        // A label shared by several questions comes back once for each of them, with that
        // question's id.
        var tags = inCall.Db.Query<Tag>($"SELECT labels.*, questionId FROM labels JOIN questionLabels ON labelId = id WHERE {ofThese} ORDER BY id", inValues)
            .ToLookup(tag => tag.questionId);
        foreach (var question in questions)
        {
            question.fields = [.. fields[question.id]];
            question.tags = [.. tags[question.id]];
            question.situation = situations.GetValueOrDefault(question.id);
            // -1 stands for a question without a situation.
            question.situationId = question.situation?.id ?? -1;
            question.srtUrl = ToAddress(inCall, question.srtUrl);
            question.pdfUrl = ToAddress(inCall, question.pdfUrl);
        }
        return questions;
    }

    public static Question? Question(Call inCall, int inQuestion) => Questions(inCall, "id = @inQuestion", new { inQuestion }).FirstOrDefault();

    public static List<Field> Fields(Call inCall, string inCondition, object inValues)
    {
        var fields = inCall.Db.Query<Field>(
            $"SELECT *, (SELECT templateId FROM questions WHERE id = questionId) AS templateId FROM fields WHERE {inCondition} ORDER BY [index], id", inValues);
        // The order matters: the placeholder must still be in textA when textB is derived.
        // "{res}a.pdf" gives "{res}a.pdf?download=1", an address starting with "http" is copied,
        // and other text gives an empty textB.
        foreach (var field in fields.Where(field => Kinds.Papers.Contains(field.templateId)))
        {
            // The authoring tool has no input for the download address: it is derived from the document's address.
            if (field.type == "text")
                field.textB = field.textA.StartsWith(DocumentMark, StringComparison.Ordinal) ? field.textA + "?download=1"
                    : field.textA.StartsWith("http", StringComparison.Ordinal) ? field.textA : "";
            // Resolves both texts, so it has to come after the derivation above.
            ToSent(inCall, field);
        }
        return fields;
    }

    /// <summary>Replaces the placeholder in a document's field by the server's current address: devices get only full addresses.</summary>
    public static void ToSent(Call inCall, Field inField)
    {
        if (Kinds.Papers.Contains(inField.templateId))
            (inField.textA, inField.textB) = (ToAddress(inCall, inField.textA), ToAddress(inCall, inField.textB));
    }

    public static Field? Field(Call inCall, int inField) => Fields(inCall, "id = @inField", new { inField }).FirstOrDefault();

    /// <summary>Replaces the server's address in a document's field by a placeholder before it is stored: the port changes with every start.</summary>
    public static void ToStored(Call inCall, Field inField)
    {
        if (!Kinds.Papers.Contains(inField.templateId))
            return;
        inField.textA = Stored(inField.textA);
        inField.textB = Stored(inField.textB);

        // Text that doesn't start with the current document address stays as it is, such as a link
        // to another site.
        string Stored(string inText) =>
            inText.StartsWith(inCall.Site.DocumentAddress, StringComparison.Ordinal) ? DocumentMark + inText[inCall.Site.DocumentAddress.Length..] : inText;
    }

    /// <summary>
    /// The inverse of Stored. Text without the placeholder at its start is returned unchanged.
    /// </summary>
    public static string ToAddress(Call inCall, string inText) =>
        inText.StartsWith(DocumentMark, StringComparison.Ordinal) ? inCall.Site.DocumentAddress + inText[DocumentMark.Length..] : inText;

    /// <summary>
    /// Carries the question's id from the join, by which Questions groups the labels.
    /// </summary>
    sealed class Tag : Label
    {
        public int questionId = 0;
    }
}
