using System.Globalization;

namespace Norvel.Data;

/// <summary>
/// The pictures of one family of icons. First the icons and the names of their sheets are set. Then each loaded
/// sheet is registered here, and the icons are linked to their pictures. Screens get a picture by the icon's id.
/// </summary>
public sealed class IconModelHolder
{
    readonly AssetHolds holds;
    readonly HashSet<string> newReferences = [], failedReferences = [];
    readonly Dictionary<string, List<Picture>> atlases = [];
    Dictionary<int, Picture?> map = [];
    List<IconModel> icons = [];

    /// <summary>The sheets that contain the icons, by their keys in the asset catalogue.</summary>
    public List<string> atlasReferences = [];

    internal IconModelHolder(Action<string> inRelease) => holds = new AssetHolds(inRelease);

    public List<IconModel> Icons
    {
        get => icons;
        set
        {
            icons = value ?? [];
            map = [];
        }
    }

    /// <summary>The pictures by icon id. If two icons have the same id, the first one is used.</summary>
    public IReadOnlyDictionary<int, Picture?> IconsMap
    {
        get
        {
            if (map.Count > 0) return map;
            foreach (var icon in icons)
            {
                DataLog.Info($"**** Model {icon.id} sprite is null: {!icon.sprite.IsAlive()}");
                map.TryAdd(icon.id, icon.sprite);
            }
            return map;
        }
    }

    public bool HasIcon(int inIconId) => IconsMap.GetValueOrDefault(inIconId).IsAlive();

    /// <summary>Returns the icon's picture, or the one that stands for missing icons.</summary>
    public Picture? GetIcon(int inIconId) => IconsMap.GetValueOrDefault(inIconId).OrNull() ?? NotFoundIcon;

    static Picture? NotFoundIcon => GameHost.HasCurrent ? GameHost.Current.Service<AppParameters>().player.notFoundIcon : null;

    public bool IsLoadedAtlas(string? reference) => !string.IsNullOrEmpty(reference) && atlases.ContainsKey(reference);

    /// <summary>The sheets that still have to be loaded, in their order. A sheet that is listed twice is returned twice.</summary>
    public IEnumerable<string> MissingSheets => (atlasReferences ?? []).Where(reference => !string.IsNullOrEmpty(reference) && !IsLoadedAtlas(reference));

    /// <summary>Adds a loaded sheet, which this registry must release later.</summary>
    public void RegisterAtlas(IReadOnlyList<Picture> inSprites, string inReference)
    {
        DataLog.Info("//. Map Atlas to Reference");
        atlases[inReference] = [.. inSprites.OrderBy(sprite => NumberOf(sprite.Name))];
        newReferences.Add(inReference);
        failedReferences.Remove(inReference);
        holds.Take(inReference);
    }

    public void AddToFailedReferences(string failedReference) => failedReferences.Add(failedReference);

    /// <summary>Returns the number after the last underscore, or 0, so that names without a number come first.</summary>
    internal static int NumberOf(string inName) =>
        int.TryParse(inName.AsSpan(inName.LastIndexOf('_') + 1), NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : 0;

    /// <summary>Gives the icons their pictures. An icon's index is its position in the sorted sheet, not the number in a picture's name.</summary>
    /// <param name="iconType">The name of the icon family in the log.</param>
    public void LinkIcons(string iconType)
    {
        DataLog.Info($"Starting {iconType} link process");
        if (icons.Count == 0)
        {
            DataLog.Info("Icon Models List is NULL");
            newReferences.Clear();
            failedReferences.Clear();
            return;
        }
        foreach (var icon in icons)
            if (!string.IsNullOrEmpty(icon.atlasReference)) Link(icon, iconType);
        newReferences.Clear();
    }

    void Link(IconModel inIcon, string inType)
    {
        var reference = inIcon.atlasReference;
        if (inIcon.sprite.IsAlive() && !newReferences.Contains(reference))
            DataLog.Debug($"//Link {inType}. Icon Model Already Linked to Atlas[{reference}]");
        else if (failedReferences.Contains(reference))
            DataLog.Debug($"<color=red>//Link {inType}. Failed to load this Atlas </color>");
        else if (!atlases.TryGetValue(reference, out var sprites))
            DataLog.Debug($"//Link {inType}. No Atlas with Reference[{reference}]");
        else if (inIcon.index < 0 || inIcon.index >= sprites.Count)
            DataLog.Debug($"<color=yellow> //Link {inType}. Model[{inIcon.id}] Index[{inIcon.index}] passed Atlas({reference}) Size[{sprites.Count}] </color>");
        else
        {
            inIcon.sprite = sprites[inIcon.index];
            DataLog.Debug($"//Link {inType}. Assign Sprite[{inIcon.index}] to model[{inIcon.id}] from Atlas [{reference}]");
        }
    }

    /// <summary>Adds new icons to the map and fills in missing pictures. Existing pictures stay.</summary>
    public void UpdateIconMap()
    {
        foreach (var icon in icons)
            if (!map.GetValueOrDefault(icon.id).IsAlive()) map[icon.id] = icon.sprite;
    }

    /// <summary>Replaces the icons. Sheets that the new icons use, too, stay loaded, and with them the pictures that are being shown.</summary>
    public void Exchange(List<string> inReferences, List<IconModel> inIcons)
    {
        foreach (var gone in atlases.Keys.Except(inReferences).ToList())
        {
            atlases.Remove(gone);
            holds.Release(gone);
        }
        (atlasReferences, Icons) = (inReferences, inIcons);
    }

    /// <summary>Removes all icons and releases the sheets, except those that are still shown elsewhere.</summary>
    public void ClearAll(ICollection<string>? atlasesToKeep = null)
    {
        atlasReferences = [];
        Icons = [];
        atlases.Clear();
        newReferences.Clear();
        failedReferences.Clear();
        holds.Release(atlasesToKeep);
    }

    /// <summary>Releases all pictures, but keeps the icons' records.</summary>
    public void ClearAtlasIcons()
    {
        foreach (var icon in icons) icon.sprite = null;
        atlases.Clear();
        map = [];
        holds.Release();
    }

    /// <summary>Gives all icons their pictures from the sheets again, and puts those without a picture first.</summary>
    public void RefreshSprites()
    {
        DataLog.Debug("Refresh Sprites");
        foreach (var icon in icons)
        {
            if (!atlases.TryGetValue(icon.atlasReference, out var sprites)) DataLog.Debug($"Can't Find: [{icon.atlasReference}]");
            else if (sprites.Count == 0) DataLog.Debug("Atlas Ref is Empty or Null");
            else
            {
                DataLog.Debug($"Found Icon is Null:{!icon.sprite.IsAlive()}");
                icon.sprite = sprites.ElementAtOrDefault(icon.index) ?? icon.sprite;
            }
        }
        Icons = [.. icons.OrderBy(icon => icon.sprite.IsAlive())];
    }
}
