using Norvel.App;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Accounts;

/// <summary>
/// While a request locks the screen, taps are ignored. If that takes long, this sign shows three lamps above the scene, and later a button to cancel.
/// </summary>
public sealed class WaitingSign : SceneBehaviour
{
    const float Patience = 0.8f;

    BusyCover cover = null!;
    float waited;

    public static WaitingSign Build(Builder inScene)
    {
        var sign = inScene.Add<WaitingSign>("Waiting").Fill();
        sign.Object.Add<Canvas>().Order = ScenePlan.LockOrder;
        sign.cover = sign.Inside().BusyCover(UiTexts.Get("BusyMoment"));
        sign.cover.OnCancel += DataBaseManager.StopWaiting;
        return sign;
    }

    protected override void OnUpdate()
    {
        var before = waited;
        waited = Application.Interactive ? 0 : waited + Host.Clock.UnscaledDelta;
        if (before <= LoginLoadingScreen.LongWait && waited > LoginLoadingScreen.LongWait) cover.OfferToCancel();
        var isLong = waited > Patience;
        if (isLong != cover.IsShown) cover.IsShown = isLong;
    }

    public override void ReleaseReferences() { }
}
