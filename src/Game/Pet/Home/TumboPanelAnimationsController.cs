using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Pet.Home;

/// <summary>
/// The lamps in the room show how Tumbo feels. When he is happy, they pulse out of step, and the beams swing. When he is sad,
/// only the red ones on the floor blink, all together.
/// </summary>
public sealed class TumboPanelAnimationsController : Component
{
    const float PulseSeconds = 1.3f, SwingSeconds = 4, SwingAngle = 12, Least = 0.45f;

    readonly List<Tween> running = [];
    PetRoom room = null!;
    bool? isWhite;

    internal static TumboPanelAnimationsController Build(PetRoom inRoom) => inRoom.Object.Add(new TumboPanelAnimationsController { room = inRoom });

    /// <summary>Lights the room for a happy or a sad Tumbo. If his mood is the same as before, nothing changes.</summary>
    public void UpdateLightsState(bool toWhiteLight)
    {
        if (isWhite == toWhiteLight) return;
        isWhite = toWhiteLight;
        foreach (var tween in running) tween.Kill();
        running.Clear();
        room.IsSad = !toWhiteLight;
        foreach (var light in (IEnumerable<Cutout>)[.. room.TopLights, .. room.Beams, .. room.WhiteLights]) Light(light, toWhiteLight ? 1 : 0);
        foreach (var light in room.RedLights) Light(light, toWhiteLight ? 0 : 1);
        if (toWhiteLight)
        {
            foreach (var light in (IEnumerable<Cutout>)[.. room.TopLights, .. room.WhiteLights]) Pulse(light, PulseSeconds * (1 + Host.Whim.NextSingle()));
            for (var i = 0; i < room.Beams.Count; i++) Swing(room.Beams[i].Rect, i % 2 == 0 ? 1 : -1);
        }
        else foreach (var light in room.RedLights) Pulse(light, 0);
    }

    static void Light(Cutout inLight, float inAlpha) => inLight.Color = SKColors.White.WithAlpha((byte)(255 * inAlpha));

    void Pulse(Cutout inLight, float inDelay) =>
        running.Add(inLight.FadeTo(Least, PulseSeconds).Delay(inDelay).Ease(EaseType.SineEaseInOut).Loop(-1, true).Decoration());

    void Swing(RectTransform inBeam, int inDirection)
    {
        inBeam.Angle = -inDirection * SwingAngle;
        running.Add(inBeam.TurnBy(2 * inDirection * SwingAngle, SwingSeconds).Ease(EaseType.SineEaseInOut).Loop(-1, true).Decoration());
    }
}
