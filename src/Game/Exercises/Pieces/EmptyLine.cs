/*
 * Puts a marker of zero size among the children of a layout: Initialize gives it a tag, name and
 * scale, and ChangeParent and ChangeIndex set its position among them.
 */
using System.Numerics;

namespace Norvel.Exercises.Pieces;

/// <summary>An invisible piece that ends a row of a flow layout.</summary>
public sealed class EmptyLine : BlockBase
{
    /// <summary>
    /// Build doesn't set this tag; the piece has only the tag passed to Initialize.
    /// </summary>
    public const string NewLineTag = "LayoutNewLine";

    public static EmptyLine Build(Builder inParent)
    {
        var line = inParent.Add<EmptyLine>("Line end");
        line.Rect.SizeDelta = Vector2.Zero;
        return line;
    }

    public void Initialize(string inTag, string inName, Vector2 inScale)
    {
        Object.Tag = inTag;
        Object.Name = inName;
        Rect.Scale = inScale;
    }

    public void ChangeParent(SceneObject inParent) => Object.SetParent(inParent);
    public void ChangeIndex(int inIndex) => Object.SiblingIndex = inIndex;
    public override void ResetBlock() { }
    public override bool IsCorrect() => true;
}
