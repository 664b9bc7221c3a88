using Norvel.App;

namespace Norvel.Ui;

/// <summary>A button that leads to another of the pupil's scenes.</summary>
public sealed class NavigationButton : SceneBehaviour
{
    public event Action<PlayerSceneName>? OnClick;

    public PlayerSceneName scene;

    /// <summary>Lets a button open this scene.</summary>
    public static NavigationButton Of(Button inButton, PlayerSceneName inScene)
    {
        var way = inButton.Object.Add(new NavigationButton { scene = inScene });
        inButton.OnClick += way.TestClickNavBtn;
        return way;
    }

    /// <summary>Does the same as a tap on the button.</summary>
    public void TestClickNavBtn() => OnClick?.Invoke(scene);

    public override void ReleaseReferences() => OnClick = null;
}
