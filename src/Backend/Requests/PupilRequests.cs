namespace Norvel.Backend.Requests;

static class PupilRequests
{
    /// <summary>The most children of a family on a common back-end, where a list of thousands would let others wait.</summary>
    const int MostPupils = 40;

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

    /// <summary>Adds a pupil. If the request is repeated with the same number, this pupil is updated, because the device may have sent other values.</summary>
    static User Add(Call inCall)
    {
        var pupil = new User { parentId = inCall.User.id };
        Fill(inCall, pupil);
        pupil.levelId = YearFor(inCall);
        var id = inCall.Once(() =>
        {
            if (inCall.Site.IsShared && inCall.Db.First<int>("SELECT count(*) FROM users WHERE parentId = @id", new { inCall.User.id }) >= MostPupils)
                throw Refused.Value();
            Pupils.Add(inCall, pupil);
            return pupil.id;
        });
        if (id == pupil.id)
            return Pupils.WithLevel(inCall, pupil);
        pupil = Pupils.Find(inCall.Db, inCall.User.id, id) ?? throw Refused.NotFound();
        // A pupil with a pet has begun to play, so the level stays.
        if (pupil.tumboId == 0)
            pupil.levelId = YearFor(inCall);
        return Change(inCall, pupil);
    }

    static int YearFor(Call inCall) => inCall.Form.Number("levelId") is var level && Levels.IsForPupils(inCall, level) ? level : throw Refused.Value();

    /// <summary>Updates everything but the level, which needs the password. A pupil whose level was deleted may choose another one.</summary>
    static User Update(Call inCall)
    {
        if (inCall.Form.Has("levelId") && Levels.Find(inCall, inCall.Pupil.levelId) is null)
            inCall.Pupil.levelId = YearFor(inCall);
        return Change(inCall, inCall.Pupil);
    }

    static User Change(Call inCall, User inPupil)
    {
        var oldGender = inPupil.gender;
        Fill(inCall, inPupil);
        // The avatar that a pupil started with follows the gender; a chosen one stays.
        if (inPupil.avatarId == 0 || (inPupil.avatarId == oldGender && !inCall.Form.Has("avatarId")))
            inPupil.avatarId = inPupil.gender;
        inCall.Db.Update("users", inPupil);
        return Pupils.WithLevel(inCall, inPupil);
    }

    static void Fill(Call inCall, User inPupil)
    {
        inCall.Form.Fill(inPupil, "fullName", "gender", "school", "birthDate", "avatarId");
        // Tomorrow's date is allowed, because the device may be in a later time zone. Only a sent date is checked, so that a wrong stored one
        // doesn't block other changes.
        if (inCall.Form.Text("birthDate", "") is not "" and var birthDate && (!Clock.IsDate(birthDate) || string.CompareOrdinal(birthDate, Clock.Text(inCall.Time.AddDays(1))) > 0))
            throw Refused.Value();
        if (inPupil.gender is < 0 or > 2)
            throw Refused.Value();
        inPupil.fullName = Pupils.NameOf(inPupil.fullName);
        // An avatar that doesn't exist is replaced by the one for the gender.
        if (inCall.Db.First<int>("SELECT id FROM icons WHERE id = @avatarId AND family = 'avatars'", new { inPupil.avatarId }) == 0)
            inPupil.avatarId = 0;
    }

    static object? Delete(Call inCall)
    {
        Passwords.Require(inCall, inCall.Form.Text("password"));
        Tokens.DemandProven(inCall);
        Families.Delete(inCall, inCall.Pupil);
        return null;
    }

    static User ChangeLevel(Call inCall)
    {
        Passwords.Require(inCall, inCall.Form.Text("password"));
        var pupil = inCall.Pupil;
        pupil.levelId = inCall.Form.Number("newLevelId");
        if (!Levels.IsForPupils(inCall, pupil.levelId))
            throw Refused.Value();
        pupil.yearChosenAt = inCall.Now;
        inCall.Db.Update("users", pupil);
        return Pupils.WithLevel(inCall, pupil);
    }
}
