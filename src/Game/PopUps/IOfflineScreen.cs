namespace Norvel.PopUps;

/// <summary>A screen whose content is stored on the device, so that no message about the connection needs to cover it.</summary>
public interface IOfflineScreen
{
    /// <summary>True while the screen is visible and needs nothing from the back-end.</summary>
    bool IsEnough { get; }
}
