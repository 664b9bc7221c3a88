namespace Norvel.Data;

/// <summary>Reading direction of texts and of the layout around them.</summary>
public enum LayoutType { RTL = 0, LTR = 1 }
