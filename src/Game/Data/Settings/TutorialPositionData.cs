/*
 * Looks up tutorial placements by anchor: each getter turns its list into a dictionary and answers
 * later calls from that. Fill the lists before the first lookup, because changes to a list go
 * unseen once its dictionary holds entries.
 */
using System.Numerics;

namespace Norvel.Data;

/// <summary>Where the pet, the text box and the pointing hand of a tutorial step stand, by anchor.</summary>
public sealed class TutorialPositionData
{
    public List<TumboTutorialPosition> tumboPositions = [];
    public List<TextBoxPosition> textPositions = [];
    public List<HandIndicatorPosition> handPositions = [];

    /// <summary>
    /// An empty dictionary counts as not built, so a list filled after a failed lookup is still
    /// picked up.
    /// </summary>
    Dictionary<FreeAnchorsTypes, TumboTutorialPosition>? tumbo;
    Dictionary<FreeAnchorsTypes, TextBoxPosition>? text;
    Dictionary<FreeAnchorsTypes, HandIndicatorPosition>? hand;

    /// <summary>
    /// Throws if no entry has this anchor, or if two entries share one when the dictionary is
    /// built.
    /// </summary>
    public TumboTutorialPosition GetTumboPosition(FreeAnchorsTypes type) =>
        (tumbo is { Count: > 0 } ? tumbo : tumbo = tumboPositions.ToDictionary(entry => entry.positionType))[type];

    public TextBoxPosition GetTextPosition(FreeAnchorsTypes type) =>
        (text is { Count: > 0 } ? text : text = textPositions.ToDictionary(entry => entry.positionType))[type];

    public HandIndicatorPosition GetHandPosition(FreeAnchorsTypes type) =>
        (hand is { Count: > 0 } ? hand : hand = handPositions.ToDictionary(entry => entry.positionType))[type];
}

public struct TumboTutorialPosition
{
    public FreeAnchorsTypes positionType;
    public Vector2 position;
    public Vector2 size;
    public float zRotation;
}

public struct TextBoxPosition
{
    public FreeAnchorsTypes positionType;
    public Vector2 position;
}

public struct HandIndicatorPosition
{
    /// <summary>
    /// Left unset, this is Undefined, so two such entries collide as duplicate keys.
    /// </summary>
    public FreeAnchorsTypes positionType;
    public Vector2 position;
    public Vector3 rotation;
}
