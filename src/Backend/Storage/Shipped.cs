namespace Norvel.Backend.Storage;

/// <summary>
/// Hashes of the records that came with the program and that authors can change. A newer course replaces the records that still have their
/// hash. A record with another hash was changed by an author and stays.
/// </summary>
static class Shipped
{
    // Existing databases contain hashes that this query computed: with one more column, all chapters would count as changed by authors. An
    // author's change to a column that is missing here isn't noticed, and the next course overwrites it. So a new column is added to the
    // hashed text of its chapter only where it has a value:
    // print(json_array(…) || ifnull((SELECT group_concat(id || note ORDER BY id) FROM questions WHERE note <> '' AND exerciseId IN (…)), ''))
    const string Written = """
        SELECT 'levels' AS kind, id, print(json_array(name, [index])) AS print FROM levels
        UNION ALL SELECT 'subjects', id, print(json_array([index], title, language,
            (SELECT json_group_array(levelId ORDER BY levelId) FROM levelSubjects WHERE subjectId = subjects.id))) FROM subjects
        UNION ALL SELECT 'chapters', id, print(json_array([index], levelId, subjectId, chapterTypeId, title, iconId,
            (SELECT json_group_array(json_array(id, title, [index], enabled, scoreId,
                (SELECT json_group_array(json_array(id, [index], templateId, languageId, mainQuestion, subQuestion, hint, time, points, additionalData, useMathExpressions,
                        mainQuestionVocalId, subQuestionVocalId, successVocalId, isAutoPlay, successMessage, fontFamily, successIconId, difficultyLevel,
                    (SELECT json_group_array(labelId ORDER BY labelId) FROM questionLabels WHERE questionId = questions.id),
                    (SELECT json_array(title, text, iconId, vocalTitleId, vocalNameId, elements, isText, hasIcon, hasText, hasAudio, isMathematical)
                        FROM situations WHERE questionId = questions.id),
                    (SELECT json_group_array(json_array(id, parentId, isParent, isChild, textA, textB, iconA, iconB, toggleA, toggleB, [index], type,
                            CAST(round(xPos * 100) AS INTEGER), CAST(round(yPos * 100) AS INTEGER), groupId, textAVocal, textBVocal, fontFamily, audioData, additionalData) ORDER BY id)
                        FROM fields WHERE questionId = questions.id)) ORDER BY id)
                    FROM questions WHERE exerciseId = exercises.id)) ORDER BY id)
                FROM exercises WHERE chapterId = chapters.id))) FROM chapters
        """;

    /// <summary>The ids of the records that authors have created or changed, by table.</summary>
    public static ILookup<string, int> FindOwn(Db inDb) =>
        inDb.Query<Row>($"SELECT kind, id FROM (SELECT * FROM ({Written}) EXCEPT SELECT * FROM shipped)").ToLookup(row => row.kind, row => row.id);

    /// <summary>Marks all records that exist now as shipped.</summary>
    public static void MarkAll(Db inDb) => inDb.Execute($"INSERT OR IGNORE INTO shipped SELECT * FROM ({Written})");

    /// <summary>
    /// Gives a record another number to sort by, to make room for others. This doesn't count as an author's change: a record that no author has
    /// changed gets the new hash beside the old one.
    /// </summary>
    public static void Renumber(Db inDb, string inTable, int inId, int inIndex)
    {
        const string Present = $"SELECT * FROM ({Written}) WHERE kind = @inTable AND id = @inId";
        var values = new { inTable, inId, inIndex };
        var isShipped = inDb.First<bool>($"SELECT EXISTS ({Present} INTERSECT SELECT * FROM shipped)", values);
        inDb.Execute($"UPDATE {inTable} SET [index] = @inIndex WHERE id = @inId", values);
        if (isShipped)
            inDb.Execute($"INSERT OR IGNORE INTO shipped {Present}", values);
    }

    sealed class Row
    {
        public string kind = "";
        public int id = 0;
    }
}
