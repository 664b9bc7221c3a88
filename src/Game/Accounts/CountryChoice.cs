using Norvel.App;
using Norvel.Ui;

namespace Norvel.Accounts;

/// <summary>The list of countries beside a phone number. A search that finds none leaves none chosen.</summary>
public sealed class CountryChoice
{
    readonly CountriesDropDown dropDown;
    readonly List<CustomDropDownItem> items = [];
    bool isKnown;

    public CountryChoice(CountriesDropDown inDropDown)
    {
        dropDown = inDropDown;
        dropDown.Initialize();
        dropDown.OnSearch += found => Reset(found, false);
    }

    /// <summary>Another country, or none.</summary>
    public event Action? OnChanged;

    public string countryItemName = "CountryCustomDropDown";

    public CustomDropDownItem? Chosen { get; private set; }

    /// <summary>The first one is chosen.</summary>
    public void Init(IReadOnlyList<Country> inCountries, bool inCloseList)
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
            if (!isKnown) dropDown.AddCountry(country);
        }
        dropDown.UpdateLayoutAndSize();
        isKnown = true;
        dropDown.SelectById(inCountries[0].id, inCloseList, true);
        Choose(dropDown.SelectedItem!);
    }

    void Reset(IReadOnlyList<Country> inCountries, bool inCloseList)
    {
        Chosen = null;
        var pool = Application.Need<PoolSystem>();
        foreach (var item in items)
        {
            item.ResetItem();
            item.Unselect();
            pool.Despawn(item.Object);
        }
        items.Clear();
        Init(inCountries, inCloseList);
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
