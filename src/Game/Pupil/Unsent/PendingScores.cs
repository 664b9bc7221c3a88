using System.Globalization;
using Norvel.Server;

namespace Norvel.Pupil.Unsent;

/// <summary>
/// The results that the back-end hasn't confirmed yet. They are stored on this device from the moment they are earned until the back-end has
/// confirmed them, also when the program is restarted in between.
/// </summary>
public sealed class PendingScores
{
    // The results that the back-end has confirmed since the program started.
    readonly List<(int pupil, ScoreModel score)> sent = [];

    static GameHost Host => GameHost.Current;

    public static PendingScores Current => GameHost.Current.Service<PendingScores>();

    /// <summary>The device's clock in Unix seconds, the unit of <see cref="ScoreModel.endedAt"/>.</summary>
    public static long Now => DateTimeOffset.UtcNow.ToUnixTimeSeconds();

    static string KeyOf(int inPupil) => PlayerPrefKeys.For(inPupil).scoreKey;

    public static bool Has(int inPupil) => Host.Settings.Has(KeyOf(inPupil));

    public static List<ScoreModel> Read(int inPupil) => Host.Settings.ReadList<ScoreModel>(KeyOf(inPupil));

    public static void Write(int inPupil, IReadOnlyCollection<ScoreModel> inScores)
    {
        Host.Settings.StoreList(KeyOf(inPupil), inScores);
        // The pupil may switch off the device as soon as the screen shows that the answer was right.
        Host.Settings.Flush();
    }

    /// <summary>Must be called before a chapter is requested, because the pupil may earn and send results before the response arrives.</summary>
    /// <returns>A function to call when the response has arrived. It returns the results that the response may lack.</returns>
    public Func<List<ScoreModel>> TrackUnknown(int inPupil)
    {
        var known = sent.Count;
        return () => [.. sent.Skip(known).Where(entry => entry.pupil == inPupil).Select(static entry => entry.score), .. Read(inPupil)];
    }

    /// <summary>Adds results to a chapter that lacks them. If they complete the chapter, it is marked as done, so it isn't counted as finished again.</summary>
    public static void Show(List<ScoreModel> inResults, ChapterModel inChapter)
    {
        foreach (var record in inResults)
        {
            if (inChapter.exercises.Find(e => e.id == record.exerciseId) is not { } exercise) continue;
            var score = exercise.score ??= new ScoreModel { exerciseId = exercise.id };
            var end = LateResult.EndOf(record.endedAt, Now, DataBaseManager.Now);
            var round = LateResult.RoundOf(record.round, end, score.round, [score.roundBegunAt]);
            var isBehind = LateResult.IsBehind(record.round, round);
            // Skips results of an earlier round of the exam, and unfinished ones if another device has begun a new round or has finished the exercise.
            if (round < score.round || (record.canUpdate && (isBehind || !score.canUpdate))) continue;
            (score.score, score.time, score.isDone) = (record.score, isBehind ? score.time : Math.Max(record.time, score.time), record.isDone || score.isDone);
            (score.totalMistakes, score.stars, score.canUpdate) = (record.totalMistakes, Math.Max(record.stars, score.stars), record.canUpdate);
        }
        if (inChapter.IsComplete) inChapter.isDone = true;
    }

    internal Parcel? Pack(int inPupil)
    {
        var records = Read(inPupil).ConvertAll(Json.Write);
        if (records.Count == 0) return null;
        var request = DataBaseManager.CreatePostRequest(ApiList.Score(inPupil));
        request.form.AddList("scores", records);
        // The time of sending is only set when the request is really sent, because it may have to wait for a connection.
        request.makeForm = () =>
        {
            request.form["sentAt"] = Now.ToString(CultureInfo.InvariantCulture);
            return request.form;
        };
        // The last argument counts a refusal as settled, so that it doesn't block purchases and trophies. The results stay stored and are sent again later.
        return new(request, reply =>
        {
            var (_, envelope) = DataBaseManager.IsNewResponseFormat<object>(reply);
            if (envelope is { isV3: true, status: >= 400 }) return false;
            sent.AddRange(records.Select(record => (inPupil, Json.Read<ScoreModel>(record))));
            // A result that the pupil has improved meanwhile differs from the one that was sent, so it stays stored.
            // Nothing waits for the disk here: a confirmed result may be sent twice.
            Host.Settings.StoreList(KeyOf(inPupil), Read(inPupil).FindAll(score => !records.Contains(Json.Write(score))));
            return true;
        }, static _ => true);
    }
}
