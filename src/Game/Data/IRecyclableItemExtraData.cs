namespace Norvel.Data;

/// <summary>What picker lists remember about an entry while they are open.</summary>
public interface IRecyclableItemExtraData
{
    bool IsSelected { get; set; }
    bool IsDisabled { get; set; }
}
