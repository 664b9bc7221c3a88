using System.Collections;
using Norvel.App;
using Norvel.Ui.Staff;

namespace Norvel.Editor.SignIn;

/// <summary>
/// The intro of the authoring tool. Lamps light up one after the other while the program checks whether a member of staff is still signed in.
/// </summary>
public sealed class EditorIntroPanel : AppPanel
{
    EditorIntroSystem? system;
    EditorBrand brand = null!;

    /// <summary>How many times all lamps light up in turn.</summary>
    public int loadingTours = 3;
    /// <summary>Seconds from one lamp to the next.</summary>
    public float animationSpeed = 0.11f;

    EditorIntroSystem IntroSystem => system ??= Need<EditorIntroSystem>();

    /// <summary>
    /// True while the program's own back-end is starting. The intro waits for it: otherwise staff who are still signed in would see the sign-in form.
    /// </summary>
    bool IsServerStarting => Host.Service<ProgramSettings>().ServerStart is { IsCompleted: false };

    public static EditorIntroPanel Build(Builder inScene)
    {
        var panel = inScene.Box("EditorIntro", StaffLook.Page).Fill().Object.Add<EditorIntroPanel>();
        panel.brand = EditorBrand.Build(panel.Inside());
        return panel;
    }

    public override void OpenPanel(Action? callback = null)
    {
        base.OpenPanel(callback);
        StartLoadingAnimation();
    }

    public void StartLoadingAnimation()
    {
        IntroSystem.StartLoading();
        StartRoutine(PassLight());
    }

    IEnumerator PassLight()
    {
        for (var tour = 0; tour < loadingTours; tour = IsServerStarting ? 0 : tour + 1)
            for (var lamp = 0; lamp < brand.loadingImages.Count; lamp++)
            {
                brand.Light((lamp + brand.loadingImages.Count - 1) % brand.loadingImages.Count, false);
                brand.Light(lamp, true);
                yield return Wait.Seconds(animationSpeed);
            }
        IntroSystem.OnFinishLoading();
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        system = null;
    }
}
