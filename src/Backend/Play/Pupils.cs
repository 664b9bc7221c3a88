namespace Norvel.Backend.Play;

static class Pupils
{
    public static List<User> OfParent(Call inCall, int inParent) =>
        [.. inCall.Db.Query<User>("SELECT * FROM users WHERE role = 2 AND parentId = @inParent ORDER BY id", new { inParent }).Select(pupil => WithLevel(inCall, pupil))];

    public static User? Find(Db inDb, int inParent, int inPupil) =>
        inDb.First<User>("SELECT * FROM users WHERE role = 2 AND id = @inPupil AND parentId = @inParent", new { inPupil, inParent });

    public static User WithLevel(Call inCall, User inPupil)
    {
        inPupil.level = Levels.Find(inCall, inPupil.levelId) ?? new Level();
        return inPupil;
    }
}
