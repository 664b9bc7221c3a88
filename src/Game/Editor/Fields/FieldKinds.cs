/*
 * Turns a field type into a new field object, whose constructor hands its controls to the base
 * class in display order. Plain fields derive from QuizFieldBase, and those that hold inner fields
 * from ComposedQuizFieldBase. Make finds the factory for a type in a table, and TakesText creates
 * a field only to ask it about its controls. A new type therefore needs a class that lists its
 * controls and an entry in the table.
 */
using static Norvel.Editor.Fields.FieldPart;
using Needs = Norvel.Editor.Fields.QuizFieldDataType;

namespace Norvel.Editor.Fields;

/// <summary>A control that the line of a field can contain.</summary>
public enum FieldPart { TextA, TextB, Paragraph, PictureA, PictureB, Switch, VoiceA, VoiceB, Font, FontName, Column }

// Each of these classes lists the controls of one type of field, in their order, and which of them are marked while they are empty.

public sealed class TextField() : QuizFieldBase(TextA, VoiceA) { protected override Needs All => Needs.TextA; }
/// <summary>The second text comes first, because pupils see the first text of a pair on the right, in every language.</summary>
public sealed class TextTextField() : QuizFieldBase(TextB, VoiceB, TextA, VoiceA) { protected override Needs All => Needs.TextAB; }
/// <summary>
/// Requires the same TextA flag as TextField, although its control is Paragraph.
/// </summary>
public sealed class ParagraphField() : QuizFieldBase(Paragraph, VoiceA) { protected override Needs All => Needs.TextA; }

public sealed class ImageField() : QuizFieldBase(PictureA) { protected override Needs All => Needs.SpriteA; }
public sealed class ImageABField() : QuizFieldBase(PictureA, PictureB) { protected override Needs All => Needs.SpriteAB; }
/// <summary>
/// Overrides One, where ImageField overrides All, so its flags reach the base class through a
/// different property. Keep this difference when copying a class.
/// </summary>
public sealed class ImageTextField() : QuizFieldBase(PictureA, TextA, VoiceA) { protected override Needs One => Needs.TextSprite; }
public sealed class ImageABTextABField() : QuizFieldBase(PictureA, TextA, VoiceA, PictureB, TextB, VoiceB) { protected override Needs One => Needs.TextABImageAB; }

/// <summary>
/// A switch is either on or off and never empty, so no required data is declared.
/// </summary>
public sealed class ToggleField() : QuizFieldBase(Switch);
public sealed class ToggleTextField() : QuizFieldBase(Switch, TextA, VoiceA, Font) { protected override Needs All => Needs.TextA; }
public sealed class ToggleImageField() : QuizFieldBase(Switch, PictureA) { protected override Needs All => Needs.SpriteA; }
/// <summary>
/// Only the picture is listed as required, although the line has a text as well.
/// </summary>
public sealed class ToggleImageTextField() : QuizFieldBase(Switch, PictureA, TextA) { protected override Needs All => Needs.SpriteA; }
public sealed class ToggleFontField() : QuizFieldBase(Switch, FontName);
public sealed class FontField() : QuizFieldBase(FontName);
/// <summary>The text is the number of the column.</summary>
public sealed class ExclusiveFieldTabC1() : QuizFieldBase(PictureA, Column, Switch) { protected override Needs All => Needs.TextA; }

/// <summary>
/// The field's own text isn't listed, only Inside. NeedsOthers keeps its default of true here, so
/// the flag depends on the number of children.
/// </summary>
public sealed class ParentTextField() : ComposedQuizFieldBase(TextA, VoiceA) { protected override Needs All => Needs.Inside; }
/// <summary>
/// Joins two flags, one for its own picture and one for the inner fields; the voice is not among
/// them.
/// </summary>
public sealed class ParentImageField() : ComposedQuizFieldBase(PictureA, VoiceA) { protected override Needs All => Needs.SpriteA | Needs.Inside; }
public sealed class ParentToggleTextField() : ComposedQuizFieldBase(Switch, TextA, VoiceA)
{
    /// <summary>
    /// Inside stays listed even while the switch is off. Filled then reports it as present, because
    /// NeedsOthers is false: a part with a text, toggleA off and no children still has both flags.
    /// </summary>
    protected override Needs All => Needs.TextA | Needs.Inside;
    // Only a part that is marked as the mistake needs corrections.
    protected internal override bool NeedsOthers => model.toggleA;
}
public sealed class ChildToggleImageField() : QuizFieldBase(Switch, PictureA) { protected override Needs All => Needs.SpriteA; }
/// <summary>
/// Differs from ToggleTextField in that it has no Font control.
/// </summary>
public sealed class ChildToggleTextField() : QuizFieldBase(Switch, TextA, VoiceA) { protected override Needs All => Needs.TextA; }

static class FieldKinds
{
    /// <summary>
    /// Holds factories instead of finished fields, because each field is a component with its own
    /// model and place. WordsGenerator serves two types, told apart by its constructor argument.
    /// </summary>
    static readonly Dictionary<QuizFieldsType, Func<QuizFieldBase>> fieldsMapping = new()
    {
        [QuizFieldsType.Text] = static () => new TextField(),
        [QuizFieldsType.Image] = static () => new ImageField(),
        [QuizFieldsType.Toggle] = static () => new ToggleField(),
        [QuizFieldsType.TextText] = static () => new TextTextField(),
        [QuizFieldsType.ImageImage] = static () => new ImageABField(),
        [QuizFieldsType.ImageText] = static () => new ImageTextField(),
        [QuizFieldsType.ToggleText] = static () => new ToggleTextField(),
        [QuizFieldsType.ToggleImage] = static () => new ToggleImageField(),
        [QuizFieldsType.Paragraph] = static () => new ParagraphField(),
        [QuizFieldsType.ImageABTextAB] = static () => new ImageABTextABField(),
        [QuizFieldsType.WordsGenerator] = static () => new WordsGenerator(true),
        [QuizFieldsType.DecoysGenerator] = static () => new WordsGenerator(false),
        [QuizFieldsType.ParentToggleTextField] = static () => new ParentToggleTextField(),
        [QuizFieldsType.ChildToggleText] = static () => new ChildToggleTextField(),
        [QuizFieldsType.ExtraWord] = static () => new BoardGenerator(),
        [QuizFieldsType.Tab_C1] = static () => new ExclusiveFieldTabC1(),
        [QuizFieldsType.ArrowsGenerator] = static () => new ArrowsGenerator(),
        [QuizFieldsType.ParentText] = static () => new ParentTextField(),
        [QuizFieldsType.Font] = static () => new FontField(),
        [QuizFieldsType.ToggleFont] = static () => new ToggleFontField(),
        [QuizFieldsType.ChildToggleImage] = static () => new ChildToggleImageField(),
        [QuizFieldsType.ToggleImageText] = static () => new ToggleImageTextField(),
        [QuizFieldsType.ParentImage] = static () => new ParentImageField(),
    };

    /// <summary>Whether a field of this type has an ordinary input field.</summary>
    public static bool TakesText(QuizFieldsType inKind) => Make(inKind).TakesText;

    /// <summary>
    /// Throws a KeyNotFoundException for a type that has no entry in the table, and TakesText does
    /// the same through this call.
    /// </summary>
    public static QuizFieldBase Make(QuizFieldsType inKind) => fieldsMapping[inKind]();
}
