namespace Norvel.Backend.Requests;

static class PupilRequests
{
    public static void Map(Api inApi)
    {
        inApi.Get("/v3/students", Rights.Parent, call => Pupils.OfParent(call, call.User.id));
        inApi.Get("/v3/students/{s}", Rights.OwnPupil, call => Pupils.WithLevel(call, call.Pupil));
        inApi.Post("/v2/auth/student/{s}/track", Rights.OwnPupil, call =>
        {
            Tokens.SetCurrentPupil(call, call.Pupil.id);
            return null;
        });
    }
}
