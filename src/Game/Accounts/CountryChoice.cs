using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts;

/// <summary>The list of countries beside a phone number. A search that finds none leaves none chosen.</summary>
public sealed class CountryChoice
{
    /// <summary>Digits behind a prefix: with fewer, another prefix may still be meant.</summary>
    const int FewestDigits = 6;

    readonly CountriesDropDown dropDown;
    readonly List<CustomDropDownItem> items = [];

    public CountryChoice(CountriesDropDown inDropDown, PhoneInputField inPhone)
    {
        dropDown = inDropDown;
        inPhone.TakePrefix = TakePrefix;
        dropDown.Initialize();
        dropDown.OnSearch += found => Reset(found, false);
    }

    /// <summary>Another country, or none.</summary>
    public event Action? OnChanged;

    public string countryItemName = "CountryCustomDropDown";

    public CustomDropDownItem? Chosen { get; private set; }

    /// <summary>All that there are, with their names of the moment. What was chosen stays; at first that is the first one.</summary>
    public void List(IReadOnlyList<Country> inCountries)
    {
        dropDown.countries = [.. inCountries];
        dropDown.ShowAll();
        Reset(inCountries, true);
    }

    /// <summary>The first one is chosen, unless another is named that is among them.</summary>
    void Init(IReadOnlyList<Country> inCountries, bool inCloseList, int? inChosen)
    {
        if (inCountries.Count == 0) return;
        var pool = Application.Need<PoolSystem>();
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
        dropDown.SelectById(inChosen ?? inCountries[0].id, inCloseList, true);
        Choose(dropDown.SelectedItem!);
    }

    /// <summary>A number that somebody has copied brings its country along.</summary>
    string? TakePrefix(string inDigits)
    {
        static string Prefix(Country inCountry) => inCountry.countryPhonePrefix.TrimStart('+');
        var fitting = dropDown.countries.Where(country => inDigits.StartsWith(Prefix(country), StringComparison.Ordinal) && inDigits.Length >= Prefix(country).Length + FewestDigits)
            .OrderByDescending(country => Prefix(country).Length).ThenByDescending(country => country.id == Chosen?.Id).ToList();
        if (fitting.Count == 0) return inDigits.Length < PhoneInputField.LongestPrefix + FewestDigits ? null : inDigits;
        dropDown.ShowAll();
        dropDown.SelectById(fitting[0].id, true, true);
        Choose(dropDown.SelectedItem!);
        return inDigits[Prefix(fitting[0]).Length..];
    }

    void Reset(IReadOnlyList<Country> inCountries, bool inCloseList)
    {
        var before = Chosen?.Id;
        Chosen = null;
        var pool = Application.Need<PoolSystem>();
        foreach (var item in items)
        {
            item.ResetItem();
            item.Unselect();
            pool.Despawn(item.Object);
        }
        items.Clear();
        // Whoever only looks around keeps what was chosen.
        Init(inCountries, inCloseList, before);
        // Nothing found: there is no country to send, and none to show.
        if (items.Count == 0) dropDown.MainButton.BindCountry(new Country { countryPhonePrefix = "+" });
        OnChanged?.Invoke();
    }

    void Choose(CustomDropDownItem inItem)
    {
        if (Chosen == inItem) return;
        Chosen = inItem;
        OnChanged?.Invoke();
    }
}
