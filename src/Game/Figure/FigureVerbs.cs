namespace Norvel.Figure;

public static class FigureVerbs
{
    /// <summary>Adds Tumbo, who stands on the lower edge of his rectangle. Its size is 400 x 420 unless another one is set.</summary>
    public static TumboFigure Tumbo(this Builder inInside, string inName, int inVariant = 1) => TumboFigure.Build(inInside, inName, inVariant);

    /// <summary>
    /// Adds Tumbo's shape without a face, large enough to cover the screen. To cover it while another screen is loading, use <see cref="Curtain"/>.
    /// </summary>
    public static BodyShape BodyShape(this Builder inInside, string inName, int inVariant = 1) => Figure.BodyShape.Build(inInside, inName, inVariant);

    /// <summary>Adds a curtain in Tumbo's shape. It is open at first.</summary>
    public static Curtain Curtain(this Builder inInside, string inName, int inVariant = 1) => Figure.Curtain.Build(inInside, inName, inVariant);

    /// <summary>Adds the intro, which starts by itself in its first frame.</summary>
    public static IntroShow Intro(this Builder inInside, int inVariant = 1) => IntroShow.Build(inInside, inVariant);
}
