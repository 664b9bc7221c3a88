using Microsoft.AspNetCore.Routing;

namespace Norvel.Backend.Http;

/// <summary>
/// Maps a path such as "/v2/students/{s}/pet" to the work that its requests need. A segment in braces matches any text.
/// </summary>
sealed class Route(string inMethod, string inPath, Func<HttpContext, Form, Task<(Call, object?)>> inWork)
{
    readonly string[] steps = Steps(inPath);

    public Func<HttpContext, Form, Task<(Call, object?)>> Work => inWork;

    /// <summary>The sort key when several paths match: a fixed segment comes before one in braces.</summary>
    public string Rank { get; } = string.Join('/', Steps(inPath).Select(static step => step[0] == '{' ? "{" : step));

    public static string[] Steps(string inPath) => inPath.TrimEnd('/').Split('/')[1..];

    public bool Fits(string inSentMethod, string[] inSteps)
    {
        if (inSteps.Length != steps.Length || inSentMethod != inMethod)
            return false;
        for (var i = 0; i < steps.Length; i++)
            if (steps[i][0] == '{' ? inSteps[i] == "" : !steps[i].Equals(inSteps[i], StringComparison.OrdinalIgnoreCase))
                return false;
        return true;
    }

    public void Fill(RouteValueDictionary outValues, string[] inSteps)
    {
        for (var i = 0; i < steps.Length; i++)
            if (steps[i][0] == '{')
                outValues[steps[i][1..^1]] = inSteps[i];
    }
}
