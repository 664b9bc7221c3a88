using System.Text.Json;
using System.Text.Json.Nodes;
using Norvel.Exercises;

namespace Norvel.Content.Templates;

/// <summary>
/// The layout record of a question. Play takes a stored record as a whole, a missing key counts as 0, so a question that sets
/// one value gets all the others written with it, as the game has them for its kind.
/// </summary>
sealed class LayoutBook(Faults inFaults)
{
    /// <summary>As far as the authoring tool lets authors go.</summary>
    const double Most = 1200, MostOfFont = 110;

    public string Write(TemplateName inKind, string inReference, JsonObject? inValues, string inFile, string inPlace)
    {
        if (inValues is null)
            return "";
        if (ExerciseAssets.UsualLayout(inReference) is not { } usual)
        {
            inFaults.Add(inFile, $"the kind {inKind} has no layout", inPlace);
            return "";
        }

        var record = JsonNode.Parse(usual)!.AsObject();
        foreach (var (key, value) in inValues)
        {
            if (record[key] is not { } before)
                inFaults.Add(inFile, $"the layout of {inKind} has no \"{key}\"", inPlace);
            else if (IsSwitch(value) != IsSwitch(before) || !IsSwitch(value) && value?.GetValueKind() != JsonValueKind.Number)
                inFaults.Add(inFile, $"\"{key}\" of the layout is {(IsSwitch(before) ? "true or false" : "a number")}, without quotation marks", inPlace);
            else if (!IsSwitch(value) && (key.Contains("font", StringComparison.OrdinalIgnoreCase) ? MostOfFont : Most) is var most && Math.Abs(value!.GetValue<double>()) > most)
                inFaults.Add(inFile, $"\"{key}\" of the layout is {value}, and no more than {most} fits on the card", inPlace);
            else
                record[key] = value!.DeepClone();
        }

        return record.ToJsonString(Json.Output);
    }

    static bool IsSwitch(JsonNode? inValue) => inValue?.GetValueKind() is JsonValueKind.True or JsonValueKind.False;

    /// <summary>The record of a zone, a place for answers or a picture that stands freely.</summary>
    public static string WritePlace(double inWidth, double inHeight, double inRotation, double inX, double inY, double inScale) =>
        JsonSerializer.Serialize(new { width = inWidth, height = inHeight, rotation = inRotation, posX = inX, posY = inY, scale = inScale }, Json.Output);
}
