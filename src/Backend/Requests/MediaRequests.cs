/*
 * Maps GET routes to the queries that select icons or clips by level, chapter or purpose. The
 * handlers only pass on ids from the path, or the pupil's counters.
 */
using Norvel.Backend.Editing;

namespace Norvel.Backend.Requests;

/// <summary>Lists the pictures and clips that a device has to load.</summary>
static class MediaRequests
{
    public static void Map(Api inApi)
    {
        // Staff get the paged list only if the query has withPagination; without it, they get the
        // same list as other users.
        inApi.Get("/v2/icons/level/{id}", Rights.Any, call =>
            call.User.role == Role.Staff && call.Query.Has("withPagination") ? AssetRequests.LevelIcons(call) : Icons.OfLevel(call.Db, call.Id("id")));
        inApi.Get("/v2/icons/chapter/{c}", Rights.Any, call => Icons.OfChapter(call.Db, call.Id("c")));
        inApi.Get("/v2/chapters/{c}/vocals", Rights.Any, call => Clips.OfChapter(call.Db, call.Id("c")));
        inApi.Get("/v2/icons/avatars", Rights.Any, call => Icons.Avatars(call.Db));
        // Avatars depend on the pupil's achievements, so this route passes the counters, which the
        // one above can't.
        inApi.Get("/v2/icons/avatars/{s}", Rights.OwnPupil, call => Icons.Avatars(call.Db, Counters.Read(call.Db, call.Pupil.id)));
        inApi.Get("/v2/icons/rewards", Rights.Any, call => Icons.OfFamily(call.Db, "rewards"));
        inApi.Get("/v2/icons/prizes", Rights.Any, call => Icons.OfFamily(call.Db, "prizes"));
    }
}
