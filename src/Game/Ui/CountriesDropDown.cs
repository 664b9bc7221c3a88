namespace Norvel.Ui;

/// <summary>Countries with their phone prefixes, and a field to search by prefix.</summary>
public sealed class CountriesDropDown : CustomDropDown
{
    const float SearchHeight = 76;

    /// <summary>The countries whose prefix holds what was typed; all of them once the field is empty again. The owner lists them anew.</summary>
    public event Action<List<Country>>? OnSearch;

    Control? typist;

    public InputField searchText = null!;
    public List<Country> countries = [];

    protected override bool OpensOnClick => true;
    protected override float HeadHeight => SearchHeight + 12;
    protected override float ListWidth => 632;

    public override void Initialize()
    {
        base.Initialize();
        searchText.OnChanged += OnUpdateDropDown;
        searchText.OnSubmitted += _ => SelectedItem?.mainButton.Click();
    }

    /// <summary>What is typed while the list is open is meant for it.</summary>
    protected override void OnClickMainButton(CustomDropDownItem inMainButton)
    {
        searchText.Placeholder!.Value = UiTexts.Get("CountrySearch");
        base.OnClickMainButton(inMainButton);
        if (!IsExpanded) return;
        // Also when the arrow keys have led into the list.
        (typist, Host.Input.Typist) = (Host.Input.Typist, searchText);
        searchText.Focus();
    }

    /// <summary>A search ends with its list, which shows all countries again.</summary>
    protected override void Closed()
    {
        if (Host.Input.Typist == searchText) Host.Input.Typist = typist;
        searchText.Value = "";
    }

    public void AddCountry(Country inCountry) => countries.Add(inCountry);

    /// <summary>The countries that are known stay, for the next search.</summary>
    public void ResetDropDown()
    {
        Forget();
        ClearDropList();
    }

    void OnUpdateDropDown(string inText)
    {
        ResetDropDown();
        var wanted = inText.Trim();
        OnSearch?.Invoke(wanted.Length == 0 ? [.. countries] : countries.FindAll(country => country.countryPhonePrefix.Contains(wanted, StringComparison.Ordinal)));
        UpdateLayoutAndSize();
    }

    protected override void AddHead(Builder inList)
    {
        var entry = inList.Entry("Search", "", 32).Edge(Anchor.Top, SearchHeight, 12, 12, 12);
        searchText = entry.Field;
        searchText.Filter = static (_, _, letter) => char.IsDigit(letter) ? (char)('0' + char.GetNumericValue(letter)) : letter == '+' ? letter : '\0';
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        OnSearch = null;
        countries = [];
    }
}
