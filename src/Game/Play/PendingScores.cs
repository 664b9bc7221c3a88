using System.Globalization;
using System.Text.Json;
using Norvel.App;
using Norvel.Rewards;
using Norvel.Server;

namespace Norvel.Play;

/// <summary>
/// Results that the back-end has not confirmed yet. They lie on the device from the moment they are earned until a reply says
/// that they arrived, however many scenes or starts of the program that takes.
/// </summary>
public sealed class PendingScores : RequestLine
{
    // Those that have arrived since the program began.
    readonly List<(string key, ScoreModel score)> sent = [];

    public static PendingScores Current => GameHost.Current.Service<PendingScores>();

    /// <summary>In seconds, as results note it.</summary>
    public static long Now => DateTimeOffset.UtcNow.ToUnixTimeSeconds();

    /// <param name="inKey">The pupil's own: see <see cref="PlayerPrefKeys.scoreKey"/>.</param>
    public static List<ScoreModel> Read(string inKey) => Host.Settings.ReadList<ScoreModel>(inKey);

    public static void Write(string inKey, IReadOnlyCollection<ScoreModel> inScores)
    {
        if (inKey.Length == 0) return;
        if (inScores.Count == 0) Host.Settings.Delete(inKey);
        else Host.Settings.Set(inKey, Json.WriteList(inScores));
        // Whoever sees that an answer was right may switch off the next moment.
        Host.Settings.Flush();
    }

    /// <summary>To be called before the back-end is asked for a chapter: its answer may be under way while results are earned and go up.</summary>
    /// <returns>Says, once the answer is there, which results it may not know.</returns>
    public Func<List<ScoreModel>> Follow(string inKey)
    {
        var known = sent.Count;
        return () => [.. sent.Skip(known).Where(entry => entry.key == inKey).Select(static entry => entry.score), .. Read(inKey)];
    }

    /// <summary>Results that the back-end did not know when it sent the chapter take their place in it again. A chapter that they complete has been counted.</summary>
    public static void Show(List<ScoreModel> inResults, ChapterModel inChapter)
    {
        foreach (var record in inResults)
        {
            if (inChapter.exercises.Find(e => e.id == record.exerciseId) is not { } exercise) continue;
            var score = exercise.score ??= new ScoreModel { exerciseId = exercise.id };
            var end = LateResult.EndOf(record.endedAt, Now, DataBaseManager.Now);
            var round = LateResult.RoundOf(record.round, end, score.round, [score.roundBegunAt]);
            var isBehind = LateResult.IsBehind(record.round, round);
            // The exam was begun anew on another device, or the exercise is finished there.
            if (round < score.round || (record.canUpdate && (isBehind || !score.canUpdate))) continue;
            (score.score, score.time, score.isDone) = (record.score, isBehind ? score.time : Math.Max(record.time, score.time), record.isDone || score.isDone);
            (score.totalMistakes, score.stars, score.canUpdate) = (record.totalMistakes, Math.Max(record.stars, score.stars), record.canUpdate);
        }
        if (inChapter.IsComplete) inChapter.isDone = true;
    }

    /// <summary>Sends what is stored for the present pupil.</summary>
    /// <param name="inDone">Told once whether everything arrived; a failed upload is repeated with the next one.</param>
    public void Upload(Action<bool>? inDone = null)
    {
        var store = Application.GetPlayerModel()!;
        Upload(store.currentStudent?.id ?? 0, store.playerPrefKeys.scoreKey, inDone);
    }

    /// <summary>Pupil and key are those of the moment at which the upload was asked for: by its turn another one may play.</summary>
    public void Upload(int inPupil, string inKey, Action<bool>? inDone = null)
    {
        List<string> records = [];
        Send(inPupil, () =>
        {
            if (inPupil != 0) records = Read(inKey).ConvertAll(Json.Write);
            if (records.Count == 0)
            {
                inDone?.Invoke(true);
                return null;
            }
            Host.Log.Info($"Submit User Scores[{records.Count}]");
            var request = DataBaseManager.CreatePostRequest(ApiList.Score(inPupil));
            request.form.AddList("scores", records);
            // It may have to wait for the connection.
            request.makeForm = () =>
            {
                request.form["sentAt"] = Now.ToString(CultureInfo.InvariantCulture);
                return request.form;
            };
            return request;
        }, reply =>
        {
            var (problem, takesBack) = Judge(reply);
            if (problem != null)
            {
                Fail(problem);
                return;
            }
            sent.AddRange(records.Select(record => (inKey, Json.Read<ScoreModel>(record))));
            Forget(inKey, records);
            if (takesBack && Application.GetPlayerModel()?.currentStudent?.id == inPupil) Application.Need<UserProgressTracker>().UpdateAchievements();
            inDone?.Invoke(true);
        }, Fail, inSkipLock: true);

        void Fail(string inProblem)
        {
            Host.Log.Error("fail : " + inProblem);
            inDone?.Invoke(false);
        }
    }

    /// <summary>A record that the pupil has improved meanwhile is not what was sent and stays.</summary>
    static void Forget(string inKey, List<string> inRecords) => Write(inKey, Read(inKey).FindAll(score => !inRecords.Contains(Json.Write(score))));

    /// <summary>How the back-end has taken results.</summary>
    sealed class ScoresTaken
    {
        /// <summary>One of them has paid for an exercise that was finished already, as on another device.</summary>
        public bool takesBack = false;
    }

    static (string? problem, bool takesBack) Judge(string inReply)
    {
        try
        {
            var (_, envelope) = DataBaseManager.IsNewResponseFormat<ScoresTaken>(inReply);
            return (envelope is { isV3: true, status: >= 400 } ? $"{envelope.status} {envelope.message}" : null, envelope?.data?.takesBack == true);
        }
        catch (JsonException error)
        {
            return (error.Message, false);
        }
    }
}
