namespace Norvel.PopUps;

/// <summary>A screen whose content lies on the device: no message about the connection covers it.</summary>
public interface IOfflineScreen
{
    /// <summary>It is seen and asks the back-end for nothing.</summary>
    bool IsEnough { get; }
}
