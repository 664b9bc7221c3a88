namespace Norvel.Backend.Requests;

/// <summary>Requests for the subjects, chapters and results of one pupil.</summary>
static class PlayRequests
{
    public static void Map(Api inApi)
    {
        inApi.Get("/v3/students/{s}/subjects", Rights.OwnPupil, call => Subjects.OfLevel(call, call.Pupil.levelId, call.Pupil.id));
        inApi.Get("/v3/students/{s}/subjects/{id}/chapter-types", Rights.OwnPupil, Groups);
        inApi.Get("/v3/students/{s}/subjects/{id}/chapterTypes", Rights.OwnPupil, call =>
        {
            var groups = Groups(call);
            groups.ForEach(group => group.chapters = []);
            return groups;
        });
        inApi.Get("/v3/students/{s}/subjects/{id}/chapterTypes/{t}/chapters", Rights.OwnPupil, call =>
            Subjects.ChaptersOfGroup(call.Db, call.Pupil.levelId, call.Id("id"), call.Id("t"), call.Pupil.id));
        inApi.Get("/v3/students/{s}/chapters/{c}", Rights.OwnPupil, call => Chapters.ForPlay(call, call.Id("c")));
        inApi.PostList("/v3/students/{s}/scores", Rights.OwnPupil, "scores", Json.Shared.Score, StoreScores);
        inApi.Post("/v2/students/{s}/scores/chapters/{c}/reset", Rights.OwnPupil, ResetChapter);
    }

    static List<ChapterType> Groups(Call inCall) =>
        [.. Subjects.Groups(inCall, inCall.Pupil.levelId, inCall.Id("id"), inCall.Pupil.id).Where(group => group.chapters.Count > 0)];

    static object? StoreScores(Call inCall, Score[] inScores)
    {
        foreach (var score in inScores)
            Scores.Store(inCall, score);
        return null;
    }

    /// <summary>
    /// Restarts the chapter. If the chapter was restarted before without the device knowing it, and that round still goes on, the device
    /// gets that round instead. A common back-end restarts only exams, as the program does: classmates who know the password could delete all stars of a pupil.
    /// </summary>
    static Chapter ResetChapter(Call inCall)
    {
        var (chapter, seen) = (Chapters.ForPlay(inCall, inCall.Id("c")), inCall.Form.Number("round", int.MaxValue));
        if (inCall.Site.IsShared && chapter.chapterCategory != 2)
            throw Refused.Value();
        var goesOn = !chapter.isDone && (chapter.chapterTime == 0 || chapter.totalTime < chapter.chapterTime);
        if (goesOn && chapter.exercises.Exists(exercise => exercise.score!.round > seen))
            return chapter;
        Scores.Reset(inCall, chapter.id);
        return Chapters.ForPlay(inCall, chapter.id);
    }
}
