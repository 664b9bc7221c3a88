namespace Norvel.Ui.Fields;

/// <summary>Creates the fields of forms, ready to be placed. Numbers are written from the left on every screen.</summary>
public static class FieldVerbs
{
    /// <summary>Accepts only digits. Those of an Arabic keyboard are converted to 0 to 9.</summary>
    internal static void TakeDigits(this InputField inField) =>
        inField.Filter = static (_, _, letter) => char.IsDigit(letter) ? (char)('0' + char.GetNumericValue(letter)) : '\0';

    /// <summary>Creates four boxes for a code. The row is 632 units wide.</summary>
    public static CodeRow Code(this Builder inInside, string inName, bool inIsHidden = true)
    {
        const float Width = 136, Gap = 88 / 3f;
        var row = inInside.Add<CodeRow>(inName).Size(4 * Width + 3 * Gap, 152);
        for (var i = 0; i < 4; i++)
        {
            var dress = row.Inside().Entry("Digit " + i, "", 64).At(Anchor.UpperLeft, i * (Width + Gap)).Size(Width, 152);
            dress.ShowsTick = false;
            dress.Frame.Corner = 36;
            dress.Frame.Border = 5;
            dress.Field.Text.Style = dress.Field.Text.Style with { Weight = 800, Anchor = TextAnchor.MiddleCenter };
            dress.Field.Text.Rect.Parent!.Object.Get<CanvasGroup>()!.Fill(8, 4, 8, 4);
            // The frame shows where the next digit goes, so no caret is needed.
            dress.Field.Marks!.CaretWidth = 0;
            row.fields.Add(dress.Object.Add(new CustomInputFieldPassword { dress = dress, index = i, isPassword = true }));
        }
        row.IsHidden = inIsHidden;
        return row;
    }

    /// <summary>The height from the top of a label to the field below it.</summary>
    public const float LabelHeight = 46;
    /// <summary>
    /// The height of a label itself, which reaches a little over its field: Arabic letters have dots far below the line. In a higher label, the
    /// usual space above vowel marks would push the text into the field.
    /// </summary>
    public const float LabelText = 50;

    /// <summary>Creates the label above a field. Its text is aligned to the top.</summary>
    public static Text FieldLabel(this Builder inInside, string inName, string inText = "")
    {
        var label = inInside.Text(inName, inText, 30, 700, Look.Ink, Reading.Program.Of(TextAnchor.UpperLeft)).Height(LabelText);
        label.Overflow = TextOverflow.Shrink;
        return label;
    }

    /// <summary>Creates a text field that checks its text for the form.</summary>
    public static StylizedInputField FormField(this Builder inInside, string inName, string inPlaceholder = "", int inMinLength = 3)
    {
        var dress = inInside.Entry(inName, inPlaceholder);
        dress.Reading = Reading.Program;
        return dress.Object.Add(new StylizedInputField { dress = dress, minLength = inMinLength });
    }

    public static PhoneInputField Phone(this Builder inInside, string inName, string inPlaceholder = "")
    {
        var dress = inInside.Entry(inName, inPlaceholder, 40);
        dress.Field.Text.Weight = 700;
        dress.Field.Text.RightToLeft = false;
        return dress.Object.Add(new PhoneInputField { dress = dress });
    }
}
