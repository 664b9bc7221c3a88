namespace Norvel.Backend.Requests;

static class PupilRequests
{
    public static void Map(Api inApi)
    {
        inApi.Get("/v3/students", Rights.Parent, call => Pupils.OfParent(call, call.User.id));
        inApi.Post("/v3/students", Rights.Parent, Add);
        inApi.Get("/v3/students/{s}", Rights.OwnPupil, call =>
        {
            var pupil = Pupils.WithLevel(call, call.Pupil);
            pupil.conversationModels = Conversations.Open(call, Talker.Of(pupil), inWithMessages: false);
            return pupil;
        });
        inApi.Post("/v3/students/{s}", Rights.OwnPupil, Update);
        inApi.Delete("/v3/students/{s}", Rights.OwnPupil, Delete);
        inApi.Post("/v3/students/{s}/update-level", Rights.OwnPupil, ChangeLevel);
        inApi.Post("/v2/auth/student/{s}/track", Rights.OwnPupil, call =>
        {
            Tokens.SetCurrentPupil(call, call.Pupil.id);
            return null;
        });
    }

    static User Add(Call inCall)
    {
        var pupil = Pupils.New(inCall.User.id);
        Fill(inCall, pupil, "levelId");
        if (!Levels.IsForPupils(inCall, pupil.levelId))
            throw Refused.Value();
        if (pupil.avatarId == 0)
            pupil.avatarId = pupil.gender;
        // The button pressed twice makes one pupil.
        var twin = inCall.Db.First<User>("""
            SELECT * FROM users WHERE parentId = @parentId AND fullName = @fullName AND levelId = @levelId AND gender = @gender AND school = @school
                AND birthDate = @birthDate AND avatarId = @avatarId AND createdAt > @since
            """, new
        {
            pupil.parentId, pupil.fullName, pupil.levelId, pupil.gender, pupil.school, pupil.birthDate, pupil.avatarId,
            since = Clock.Text(inCall.Time.AddSeconds(-10)),
        });
        if (twin is null)
            Pupils.Add(inCall, pupil);
        return Pupils.WithLevel(inCall, twin ?? pupil);
    }

    /// <summary>Everything but the level, which needs the password.</summary>
    static User Update(Call inCall)
    {
        Fill(inCall, inCall.Pupil);
        if (inCall.Pupil.avatarId == 0)
            inCall.Pupil.avatarId = inCall.Pupil.gender;
        inCall.Db.Update("users", inCall.Pupil);
        return Pupils.WithLevel(inCall, inCall.Pupil);
    }

    static void Fill(Call inCall, User inPupil, params ReadOnlySpan<string> inMore)
    {
        inCall.Form.Fill(inPupil, "fullName", "gender", "school", "birthDate", "avatarId");
        inCall.Form.Fill(inPupil, inMore);
        if (inPupil.birthDate != "" && !Clock.IsDate(inPupil.birthDate))
            throw Refused.Value();
        if (inPupil.gender is < 0 or > 2)
            throw Refused.Value();
    }

    static object? Delete(Call inCall)
    {
        Passwords.Demand(inCall, inCall.Form.Text("password"));
        Pupils.Delete(inCall, inCall.Pupil.id);
        return null;
    }

    static User ChangeLevel(Call inCall)
    {
        Passwords.Demand(inCall, inCall.Form.Text("password"));
        var pupil = inCall.Pupil;
        pupil.levelId = inCall.Form.Number("newLevelId");
        if (!Levels.IsForPupils(inCall, pupil.levelId))
            throw Refused.Value();
        pupil.isUpdated = pupil.levelUpdated = true;
        inCall.Db.Update("users", pupil);
        return Pupils.WithLevel(inCall, pupil);
    }
}
