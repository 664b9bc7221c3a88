namespace Norvel.Editor.Pickers;

/// <summary>Gets a picture from the picker.</summary>
public interface IIconReceiver
{
    /// <summary>The number of the picture that it has now; 0 and -1 mean none.</summary>
    int GetCurrentIcon { get; }
    /// <param name="inIcon">Its number is -1 when there should be none.</param>
    void SubmitIcon(IconModel inIcon);
}
