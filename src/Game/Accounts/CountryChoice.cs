using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts;

/// <summary>The choice of a country beside a phone number. It also checks the number. While a search finds no country, none is chosen.</summary>
public sealed class CountryChoice
{
    /// <summary>The id of the back-end's first country, and the number of digits that all its phone numbers have.</summary>
    const int FirstCountry = 1, ItsDigits = 8;
    /// <summary>The smallest number of digits in all other countries.</summary>
    const int FewestDigits = 6;

    readonly CountriesDropDown dropDown;
    readonly PhoneInputField phone;
    readonly List<CustomDropDownItem> items = [];
    /// <summary>The id of the chosen country; 0 for the first in the list. A search changes it only if it finds a single country.</summary>
    int meant;

    public CountryChoice(CountriesDropDown inDropDown, PhoneInputField inPhone)
    {
        (dropDown, phone) = (inDropDown, inPhone);
        dropDown.Initialize();
        dropDown.OnSearch += found =>
        {
            Show(found, false);
            OnChanged?.Invoke();
        };
    }

    /// <summary>Raised when the user has chosen a country or searched for one.</summary>
    public event Action? OnChanged;

    public string countryItemName = "CountryCustomDropDown";

    public CustomDropDownItem? Chosen { get; private set; }

    /// <summary>The id of the text that says how to correct a wrong number.</summary>
    public string AdviceId => Chosen?.Id == FirstCountry ? "SignInPhoneWrong" : "SignInPhoneLength";

    /// <summary>Prepares for another number: the first country in the list is chosen, whatever was chosen before.</summary>
    /// <param name="inCountries">All countries to choose from.</param>
    public void Begin(IReadOnlyList<Country> inCountries)
    {
        meant = 0;
        dropDown.countries = [.. inCountries];
        Show(inCountries, true);
    }

    /// <summary>
    /// Marks the number as right or wrong. While the user still types it or searches for its country, an incomplete number isn't marked as wrong.
    /// </summary>
    /// <param name="inIsRefused">Whether the number can't be used, although its length is right.</param>
    /// <returns>Whether the number may be sent.</returns>
    public bool Judge(bool inIsRefused = false)
    {
        if (Chosen?.Id == FirstCountry) DropExtra(dropDown.countries.Find(static country => country.id == FirstCountry).countryPhonePrefix);
        var length = phone.Text.Length;
        var (fewest, most) = Chosen?.Id == FirstCountry ? (ItsDigits, ItsDigits) : (FewestDigits, PhoneInputField.MostDigits);
        var isRight = Chosen != null && length >= fewest && length <= most && !inIsRefused;
        if (length == 0 || (Chosen == null || length < fewest) && (phone.Field.HasFocus || dropDown.IsExpanded)) phone.ResetToDefault();
        else if (isRight) phone.SetAsCorrect();
        else phone.SetAsWrong();
        return isRight;
    }

    /// <summary>Some users type the prefix again, although it stands beside the number, or a 0 before the number. Both are removed.</summary>
    void DropExtra(string inPrefix)
    {
        var number = PhoneSpelling.Full(phone.Text, inPrefix)[inPrefix.Length..];
        if (number.Length == ItsDigits && number.Length < phone.Text.Length) phone.Text = number;
    }

    /// <summary>Lists countries and selects the one that the user has chosen, or else the first.</summary>
    void Show(IReadOnlyList<Country> inCountries, bool inCloseList)
    {
        var pool = Application.Need<PoolSystem>();
        foreach (var item in items)
        {
            item.ResetItem();
            item.Unselect();
            pool.Despawn(item.Object);
        }
        items.Clear();
        dropDown.ResetDropDown();
        foreach (var country in inCountries)
        {
            var item = pool.Spawn<CustomDropDownItem>(countryItemName);
            item.Initialize();
            item.BindCountry(country);
            items.Add(item);
            item.OnSelectItem += Choose;
            dropDown.AddElement(item);
        }
        dropDown.UpdateLayoutAndSize();
        // If a search finds a single country, for example by its whole prefix, that country is chosen.
        if (inCountries.Count == 1) meant = inCountries[0].id;
        dropDown.SelectById(meant, inCloseList, true);
        // If a search finds nothing, no country is shown beside the number.
        if (items.Count == 0) dropDown.MainButton.BindCountry(new Country { countryPhonePrefix = "+" });
        Chosen = dropDown.SelectedItem;
    }

    void Choose(CustomDropDownItem inItem)
    {
        Chosen = inItem;
        meant = inItem.Id;
        OnChanged?.Invoke();
    }
}
