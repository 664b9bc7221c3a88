using Norvel.Figure;
using SkiaSharp;

namespace Norvel.Shell.Loading;

/// <summary>The look of the game's loading screen for one pet.</summary>
public sealed record LoadingScreenData(int tumboId, TumboFigure tumbo, SKColor loadingBarColor, SKColor textColor);
