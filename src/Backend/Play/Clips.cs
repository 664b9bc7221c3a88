namespace Norvel.Backend.Play;

static class Clips
{
    /// <summary>Every clip that the chapter's questions, fields and situations refer to.</summary>
    public static AudioData OfChapter(Db inDb, int inChapter)
    {
        const string Asked = "WITH asked AS (SELECT questions.* FROM questions JOIN exercises ON exercises.id = exerciseId WHERE chapterId = @inChapter) ";
        var used = inDb.Query<int>(Asked + """
            SELECT mainQuestionVocalId FROM asked UNION SELECT subQuestionVocalId FROM asked UNION SELECT successVocalId FROM asked
            UNION SELECT textAVocal FROM fields JOIN asked ON asked.id = questionId
            UNION SELECT textBVocal FROM fields JOIN asked ON asked.id = questionId
            UNION SELECT vocalTitleId FROM situations JOIN asked ON asked.id = questionId
            UNION SELECT vocalNameId FROM situations JOIN asked ON asked.id = questionId
            """, new { inChapter }).ToHashSet();
        foreach (var markup in inDb.Query<string>(Asked + "SELECT audioData FROM fields JOIN asked ON asked.id = questionId WHERE audioData <> ''", new { inChapter }))
            used.UnionWith(Ids(markup));
        return new(Query(inDb, "id IN @used", new { used }));
    }

    /// <param name="inFirst">What the clips are sorted by before their id, such as "name, ".</param>
    public static List<Clip> Query(Db inDb, string inCondition, object inValues, string inEnd = "", string inFirst = "") =>
        [.. inDb.Query<ClipRow>($"SELECT * FROM clips WHERE {inCondition} ORDER BY {inFirst}id {inEnd}", inValues).Select(row => row.ToClip())];

    /// <summary>The clip ids in the audio markup of a text, such as "201&amp;0@202": one id for each piece of the text, with signs between them.</summary>
    static IEnumerable<int> Ids(string inMarkup) => inMarkup
        .Split(['&', '@', '#', '_', '%', ' ', '\n', '\r'], StringSplitOptions.RemoveEmptyEntries)
        .Select(part => int.TryParse(part, NumberStyles.None, CultureInfo.InvariantCulture, out var id) ? id : 0);
}
