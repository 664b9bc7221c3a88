using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts;

/// <summary>A phone number with the list of countries beside it. A search that finds none leaves none chosen as long as it lasts.</summary>
public sealed class CountryChoice
{
    /// <summary>The country that comes first has numbers of one length only.</summary>
    const int FirstCountry = 1, ItsDigits = 8;
    /// <summary>In all other countries.</summary>
    const int FewestDigits = 6;

    readonly CountriesDropDown dropDown;
    readonly PhoneInputField phone;
    readonly List<CustomDropDownItem> items = [];
    /// <summary>The id of the country that somebody has chosen, which whoever only looks around keeps; 0 for the first one.</summary>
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

    /// <summary>Another country, or none.</summary>
    public event Action? OnChanged;

    public string countryItemName = "CountryCustomDropDown";

    public CustomDropDownItem? Chosen { get; private set; }

    /// <summary>What a wrong number needs.</summary>
    public string AdviceId => Chosen?.Id == FirstCountry ? "SignInPhoneWrong" : "SignInPhoneLength";

    /// <summary>For another number: the first one is chosen, whatever was chosen before.</summary>
    /// <param name="inCountries">All that there are.</param>
    public void Begin(IReadOnlyList<Country> inCountries)
    {
        meant = 0;
        dropDown.countries = [.. inCountries];
        Show(inCountries, true);
    }

    /// <summary>Marks the number. Whoever is still typing it, or looks for its country, is not wrong yet.</summary>
    /// <param name="inIsRefused">It has the right length, but is of no use.</param>
    /// <returns>Whether it may be sent.</returns>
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

    /// <summary>Some write the prefix once more, though it stands beside the number, or a 0 before it.</summary>
    void DropExtra(string inPrefix)
    {
        var number = PhoneSpelling.Full(phone.Text, inPrefix)[inPrefix.Length..];
        if (number.Length == ItsDigits && number.Length < phone.Text.Length) phone.Text = number;
    }

    /// <summary>The one that is meant is chosen, or else the first.</summary>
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
        // Whoever types a whole prefix has said which one.
        if (inCountries.Count == 1) meant = inCountries[0].id;
        dropDown.SelectById(meant, inCloseList, true);
        // Nothing found: there is no country to send, and none to show.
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
