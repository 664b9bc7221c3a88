using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Play;

/// <summary>
/// Everything around a question speaks and reads like the chapter, whatever the program speaks. The chapter's language is
/// chosen before the scene of play is built and stays for all of it.
/// </summary>
public static class PlayLanguage
{
    static Language? Current => PermanentController.GetSystem<MLSystem>()?.CurrentLanguage;

    public static bool IsRightToLeft => Current?.layout == LayoutType.RTL;
    public static LayoutType Layout => IsRightToLeft ? LayoutType.RTL : LayoutType.LTR;

    public static string Text(string inTextId) => UiTexts.InAllLanguages(inTextId).LabelFor((ContentLanguage)(Current?.language ?? 0));

    /// <summary>The colours of the subject that is played.</summary>
    public static SubjectLook Subject
    {
        get
        {
            var subject = Store?.selectedSubject;
            return Look.Subject(subject?.id ?? 0, subject?.icon?.name);
        }
    }

    /// <summary>Everybody who speaks to the pupil is the pupil's own pet.</summary>
    public static int Pet => Store?.currentStudent?.tumboId ?? 1;

    static PlayerModels? Store => PermanentController.GetModels() as PlayerModels;

    /// <summary>As <see cref="Layout.At"/>, for a place given left to right: in an Arabic chapter it is the mirrored one.</summary>
    public static T From<T>(this T inThing, Anchor inAnchor, float inX = 0, float inY = 0) where T : Component =>
        IsRightToLeft ? inThing.At(inAnchor + 2 - 2 * ((int)inAnchor % 3), -inX, inY) : inThing.At(inAnchor, inX, inY);

    /// <summary>Where a text begins.</summary>
    public static TextAnchor Start => IsRightToLeft ? TextAnchor.MiddleRight : TextAnchor.MiddleLeft;
    public static TextAnchor End => IsRightToLeft ? TextAnchor.MiddleLeft : TextAnchor.MiddleRight;

    /// <summary>The glyph that points on, or back.</summary>
    public static string Arrow(bool inOnwards) => inOnwards == IsRightToLeft ? "back" : "next";
}
