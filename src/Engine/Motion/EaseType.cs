namespace Norvel.Engine;

/// <summary>The curve that an animation follows over its time. The numbers are indexes into the functions of <see cref="Easing"/>.</summary>
public enum EaseType
{
    Linear = 0,
    ExpoEaseInOut = 1, ExpoEaseOut = 2, ExpoEaseIn = 3, ExpoEaseOutIn = 4,
    CircEaseOut = 5, CircEaseIn = 6, CircEaseInOut = 7, CircEaseOutIn = 8,
    QuadEaseOut = 9, QuadEaseIn = 10, QuadEaseInOut = 11, QuadEaseOutIn = 12,
    SineEaseOut = 13, SineEaseIn = 14, SineEaseInOut = 15, SineEaseOutIn = 16,
    CubicEaseOut = 17, CubicEaseIn = 18, CubicEaseInOut = 19, CubicEaseOutIn = 20,
    QuartEaseIn = 21, QuartEaseOut = 22, QuartEaseInOut = 23, QuartEaseOutIn = 24,
    QuintEaseIn = 25, QuintEaseOut = 26, QuintEaseInOut = 27, QuintEaseOutIn = 28,
    ElasticEaseIn = 29, ElasticEaseOut = 30, ElasticEaseInOut = 31, ElasticEaseOutIn = 32,
    BounceEaseIn = 33, BounceEaseOut = 34, BounceEaseInOut = 35, BounceEaseOutIn = 36,
    BackEaseIn = 37, BackEaseOut = 38, BackEaseInOut = 39, BackEaseOutIn = 40,
}
