using Norvel.App;

namespace Norvel.PopUps;

/// <summary>The picture for one type of message.</summary>
public sealed record PopUpIconMap(PopUpIconType type, SceneObject icon);

/// <summary>Shows the picture for the type of a message, or none.</summary>
public sealed class PopUpIcon : SceneBehaviour
{
    PopUpIconMap? active;

    public List<PopUpIconMap> icons = [];

    public bool HasIcon => active != null;

    public void Initialize()
    {
        foreach (var row in icons) row.icon.Active = false;
        active = null;
    }

    public void SetIcon(PopUpIconType inType)
    {
        if (active?.type == inType) return;
        if (active != null) active.icon.Active = false;
        active = inType == PopUpIconType.None ? null : icons.Find(row => row.type == inType);
        if (active != null) active.icon.Active = true;
    }

    public override void ReleaseReferences() => icons = [];
}
