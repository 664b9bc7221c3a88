using Microsoft.AspNetCore.Routing;

namespace Norvel.Backend.Http;

/// <summary>
/// Maps a path such as "/v2/students/{s}/pet" to its handler. A segment in braces matches any text. A long list has a handler for each piece of it.
/// </summary>
sealed class Route(string inMethod, string inPath, Rights inRights, Func<Form, IEnumerable<Func<Call, object?>>> inHandlers)
{
    readonly string[] steps = Steps(inPath);

    public Rights Rights => inRights;
    public Func<Form, IEnumerable<Func<Call, object?>>> Handlers => inHandlers;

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
