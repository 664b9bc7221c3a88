namespace Norvel.Backend.Http;

/// <summary>
/// Ends a request with an error code. What the request had stored so far is taken back, unless <see cref="Keep"/> asks
/// for it: a wrong password must be counted.
/// </summary>
sealed class Refused(int status) : Exception($"refused with {status}")
{
    public int Status => status;
    public bool Keep { get; init; }
    public TimeSpan? RetryAfter { get; init; }

    public static Refused NotFound() => new(404);
    public static Refused Value() => new(422);
    public static Refused Conflict() => new(409);
    /// <summary>There is one already, by somebody else.</summary>
    public static Refused Taken() => new(412);
}
