namespace Norvel.Editor.Pickers;

/// <summary>A control that gets a picture from the picker.</summary>
public interface IIconReceiver
{
    /// <summary>The id of the present picture; 0 or -1 for none.</summary>
    int GetCurrentIcon { get; }
    /// <param name="inIcon">The chosen picture; its id is -1 for none.</param>
    void SubmitIcon(IconModel inIcon);
}
