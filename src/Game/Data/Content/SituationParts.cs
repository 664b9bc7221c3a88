namespace Norvel.Data;

/// <summary>What a situation has for pupils. Game, back-end and the builder of the course ask here.</summary>
readonly record struct SituationParts(string text, int iconId, int vocalNameId, int vocalTitleId, bool isMathematical, bool isText)
{
    public bool HasText => !string.IsNullOrWhiteSpace(text);
    public bool HasIcon => iconId > 0;
    public bool HasAudio => vocalNameId > 0;

    /// <summary>The sum of its SituationElements.</summary>
    public int Elements => (HasText ? 1 : 0) + (isMathematical ? 2 : 0) + (HasIcon ? 4 : 0) + (isText ? 8 : 0) + (HasAudio || vocalTitleId > 0 ? 16 : 0);
}
