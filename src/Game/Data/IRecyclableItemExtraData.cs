namespace Norvel.Data;

/// <summary>The state of an entry in a picker's list, while the list is open.</summary>
public interface IRecyclableItemExtraData
{
    bool IsSelected { get; set; }
    bool IsDisabled { get; set; }
}
