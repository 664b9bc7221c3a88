/*
 * Builds the addresses with which staff edit levels, chapters, exercises, situations and tags, and
 * answer families. Each method puts its ids into a path and passes it on to V2, or to V3 for the
 * conversations. Nothing is sent or checked here: an id goes into the path as it is given. Some
 * methods return the same address, so the caller's kind of request has to tell the actions apart.
 */
namespace Norvel.Data;

// The addresses that only content staff use.
partial class ApiList
{
    // Levels, subjects and chapters
    public static string EditLevel(int id, bool includeBase = true) => V2($"levels/{id}", includeBase);
    public static string EditSubject(int id, bool includeBase = true) => V2($"subjects/{id}", includeBase);
    public static string LevelSubject(bool includeBase = true) => V2("levelSubject", includeBase);
    /// <summary>
    /// The collection, without an id; EditChapter adds the id for a single chapter.
    /// </summary>
    public static string Chapter(bool includeBase = true) => V2("chapters", includeBase);
    public static string EditChapter(int id, bool includeBase = true) => V2($"chapters/{id}", includeBase);
    /// <summary>
    /// Locking and unlocking use the singular "chapter", as in chapter/12/lock, while the other
    /// chapter paths have the plural.
    /// </summary>
    public static string LockChapter(int inChapterId, bool includeBase = true) => V2($"chapter/{inChapterId}/lock", includeBase);
    public static string UnlockChapter(int inChapterId, bool includeBase = true) => V2($"chapter/{inChapterId}/unlock", includeBase);
    public static string ChapterType(bool includeBase = true) => V2("chapter-types", includeBase);
    public static string GetChapterType(int inLevelId, int inSubjectId, bool includeBase = true) => V2($"levels/{inLevelId}/subjects/{inSubjectId}/chapter-types", includeBase);
    /// <summary>
    /// Goes one step below GetChapterType: level 2, subject 5 and type 7 give
    /// levels/2/subjects/5/chapter-types/7/chapters.
    /// </summary>
    public static string GetChapterChapterTypes(int inLevelId, int inSubjectId, int inChapterTypeId, bool includeBase = true) =>
        V2($"levels/{inLevelId}/subjects/{inSubjectId}/chapter-types/{inChapterTypeId}/chapters", includeBase);
    public static string GetTemplateCount(int inLevelId, bool includeBase = true) => V2($"levels/{inLevelId}/templates/questionGroups/count", includeBase);
    /// <summary>
    /// Takes the subject before the level, the reverse of GetChapterType. All are plain numbers, so
    /// the compiler does not notice a swap.
    /// </summary>
    public static string GetTemplates(int inTemplateId, int inSubjectId, int inLevelId, bool includeBase = true) =>
        V2($"templates/{inTemplateId}/subject/{inSubjectId}/level/{inLevelId}", includeBase);

    // Exercises, questions and fields
    public static string Exercise(bool includeBase = true) => V2("exercises", includeBase);
    public static string UpdateExercise(int exerciseId, bool includeBase = true) => V2($"exercises/{exerciseId}", includeBase);
    /// <summary>
    /// The same address as UpdateExercise. Questions and fields also share one address for update
    /// and delete.
    /// </summary>
    public static string DeleteExercise(int exerciseId, bool includeBase = true) => V2($"exercises/{exerciseId}", includeBase);
    /// <summary>
    /// Has a fixed word where other paths have an id, so the new order must travel in the request
    /// itself.
    /// </summary>
    public static string ReOrderExercise(bool includeBase = true) => V2("exercises/reorder", includeBase);
    /// <summary>
    /// The exercise comes first, then the chapter: exercise 8 and chapter 3 give
    /// exercises/8/chapters/3/clone.
    /// </summary>
    public static string CloneExercise(int exerciseId, int chapterId, bool includeBase = true) => V2($"exercises/{exerciseId}/chapters/{chapterId}/clone", includeBase);
    public static string Question(bool includeBase = true) => V2("questions", includeBase);
    public static string UpdateQuestion(int inQuestionId, bool includeBase = true) => V2($"questions/{inQuestionId}", includeBase);
    public static string DeleteQuestion(int inQuestionId, bool includeBase = true) => V2($"questions/{inQuestionId}", includeBase);
    /// <summary>
    /// Follows CloneExercise one level down, with an exercise in the place of the chapter.
    /// </summary>
    public static string CloneQuestion(int questionId, int exerciseId, bool includeBase = true) => V2($"questions/{questionId}/exercises/{exerciseId}/clone", includeBase);
    public static string QuizField(bool includeBase = true) => V2("fields", includeBase);
    public static string UpdateQuizFiled(int inFieldId, bool includeBase = true) => V2($"fields/{inFieldId}", includeBase);
    public static string DeleteQuizField(int inFieldId, bool includeBase = true) => V2($"fields/{inFieldId}", includeBase);

    // Situations and tags
    public static string Situation(bool includeBase = true) => V2("situation", includeBase);
    public static string GetSituations(int inChapterId, bool includeBase = true) => V2($"chapters/{inChapterId}/situations", includeBase);
    /// <summary>
    /// Unlike exercises, situations have the action in the path, so update and delete differ by
    /// address: situations/4/update and situations/4/delete.
    /// </summary>
    public static string UpdateSituation(int inSituationId, bool includeBase = true) => V2($"situations/{inSituationId}/update", includeBase);
    public static string DeleteSituation(int inSituationId, bool includeBase = true) => V2($"situations/{inSituationId}/delete", includeBase);
    /// <summary>
    /// Level first, then subject, as in GetChapterType and not as in GetTemplates.
    /// </summary>
    public static string GetLabels(int levelId, int subjectId, bool includeBase = true) => V2($"labels/levels/{levelId}/subjects/{subjectId}", includeBase);

    /// <summary>Returns the address of one tag, or, for the id 0, that of the collection, which new tags are sent to.</summary>
    public static string UpdateLabel(int labelId, bool includeBase = true) => V2(labelId == 0 ? "labels" : $"labels/{labelId}", includeBase);

    // Questions of families
    public static string Conversations(bool includeBase = true) => V3("support/conversations", includeBase);
    public static string Conversation(int inId, bool includeBase = true) => V3($"support/conversations/{inId}", includeBase);
    /// <summary>
    /// Adds the action to the address of the conversation, so the bare address stays free for the
    /// conversation itself.
    /// </summary>
    public static string SettleConversation(int inId, bool includeBase = true) => V3($"support/conversations/{inId}/settle", includeBase);
}
