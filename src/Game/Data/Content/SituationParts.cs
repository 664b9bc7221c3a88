namespace Norvel.Data;

/// <summary>Tells which parts of a situation pupils get. Used by the game, the back-end and the builder of the course.</summary>
readonly record struct SituationParts(string text, int iconId, int vocalNameId, int vocalTitleId, bool isMathematical, bool isText)
{
    public bool HasText => !string.IsNullOrWhiteSpace(text);
    public bool HasIcon => iconId > 0;
    public bool HasAudio => vocalNameId > 0;

    /// <summary>The situation's SituationElements as one number.</summary>
    public int Elements => (HasText ? 1 : 0) + (isMathematical ? 2 : 0) + (HasIcon ? 4 : 0) + (isText ? 8 : 0) + (HasAudio || vocalTitleId > 0 ? 16 : 0);
}
