namespace Norvel.Backend.Requests;

static class PetRequests
{
    public static void Map(Api inApi)
    {
        inApi.Get("/v3/students/{s}/tumbo", Rights.OwnPupil, Visit);
    }

    static Pet Visit(Call inCall)
    {
        // Devices write "energy40", without the sign between key and value.
        var energy = inCall.Query.Pairs.Where(pair => pair.Key.StartsWith("energy", StringComparison.Ordinal)).Select(pair => pair.Key["energy".Length..] + pair.Value).LastOrDefault("-1");
        Pets.SetMood(inCall, inCall.Pupil.id, inCall.Query.Decimal("happiness", -1), Form.ToDecimal(energy));
        return Pets.Read(inCall, inCall.Pupil);
    }
}
