/*
 * Builds the form for a new phone number and words its labels. Build stacks the current number,
 * the country with the new number, and the parent's consent, while ShowNumber and ShowAdvice fill
 * in the texts later.
 */
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts.Care;

partial class UpdateParentPhonePanel
{
    /// <summary>
    /// Country and number fill one line: 212 + 16 + (Inner - 228) = Inner. The consent below takes
    /// the full Inner, which must be at least 740.
    /// </summary>
    const float CountryWidth = 212, NumberTop = 134, ConsentTop = 240;

    Text label = null!;

    public static UpdateParentPhonePanel Build(Builder inScene)
    {
        var panel = Begin<UpdateParentPhonePanel>(inScene, "Phone number", 11, 904, 640, 768);
        var inside = panel.Card.Inside();
        panel.currentPhoneNumber = inside.Text("Now", "", 32, 700, Look.Ink, Reading.Program.Start).Edge(Anchor.Top, 44, Edge, Edge, 22);
        panel.label = inside.FieldLabel("New").Edge(Anchor.Top, FieldVerbs.LabelText, Edge, Edge, NumberTop - Label);
        // Phone numbers are written from left to right in every language.
        panel.countriesDropDown = inside.Countries("Country").At(Anchor.UpperLeft, Edge, -NumberTop).Size(CountryWidth, Field);
        panel.phoneField = inside.Phone("New number").At(Anchor.UpperLeft, Edge + CountryWidth + 16, -NumberTop).Size(Inner - CountryWidth - 16, Field);
        panel.consent = ParentConsent.Build(inside, "Consent", Inner).At(Anchor.Top, 0, -ConsentTop);
        return panel;
    }

    /// <summary>
    /// Shows the stored number, not the typed one, and has to run again when Parent changes.
    /// </summary>
    void ShowNumber() => currentPhoneNumber.Value = UiTexts.Get("ChangePhoneNow") + "  " + PhoneText.Write(Parent.phone, Parent.countryId);

    /// <summary>Shows above the number what is wrong with it.</summary>
    void ShowAdvice()
    {
        // The first reason that applies wins: same number, then refused number, then the country's
        // own advice.
        var isWrong = phoneField.dress.State == EntryState.Wrong;
        label.Value = UiTexts.Get(!isWrong ? "ChangePhoneNew" : IsSame ? "ChangePhoneSame" : IsRefused ? "ChangePhoneRefused" : countries.AdviceId);
        label.Color = isWrong ? Look.CoralLip : Look.Ink;
    }
}
