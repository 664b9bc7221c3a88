namespace Norvel.Backend.Http;

/// <summary>
/// Ends a request with an error status. What the request has stored so far is rolled back, unless <see cref="Keep"/> is set: a wrong
/// password must be counted.
/// </summary>
sealed class Refused(int status) : Exception($"refused with {status}")
{
    public int Status => status;
    public bool Keep { get; init; }
    public TimeSpan? RetryAfter { get; init; }

    public static Refused NotFound() => new(404);
    public static Refused Value() => new(422);
    public static Refused Conflict() => new(409);
    /// <summary>Another author has created or changed the same record first.</summary>
    public static Refused Taken() => new(412);
}
