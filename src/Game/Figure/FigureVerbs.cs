namespace Norvel.Figure;

public static class FigureVerbs
{
    /// <summary>Tumbo, standing on the lower edge of his rectangle; 400 x 420 unless sized otherwise.</summary>
    public static TumboFigure Tumbo(this Builder inInside, string inName, int inVariant = 1) => TumboFigure.Build(inInside, inName, inVariant);

    /// <summary>His outline, so large that it covers the screen. For a curtain that moves by itself see <see cref="Curtain"/>.</summary>
    public static BodyShape BodyShape(this Builder inInside, string inName, int inVariant = 1) => Figure.BodyShape.Build(inInside, inName, inVariant);

    /// <summary>A curtain in Tumbo's shape, open at first.</summary>
    public static Curtain Curtain(this Builder inInside, string inName, int inVariant = 1) => Figure.Curtain.Build(inInside, inName, inVariant);

    /// <summary>The show of the first seconds. It starts by itself in its first frame.</summary>
    public static IntroShow Intro(this Builder inInside, int inVariant = 1) => IntroShow.Build(inInside, inVariant);
}
