namespace Norvel.Ui;

/// <summary>A list of countries with their phone prefixes, and a field to search by prefix.</summary>
public sealed class CountriesDropDown : CustomDropDown
{
    const float SearchHeight = 76;

    /// <summary>
    /// Raised with the countries whose prefix contains the typed text, or with all
    /// countries when the field is empty. The owner then fills the list with them.
    /// </summary>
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

    /// <summary>Opens or closes the list. While it is open, everything that is typed goes into the search field.</summary>
    protected override void OnClickMainButton(CustomDropDownItem inMainButton)
    {
        searchText.Placeholder!.Value = UiTexts.Get("CountrySearch");
        base.OnClickMainButton(inMainButton);
        if (!IsExpanded) return;
        // The search field also gets what is typed after the arrow keys have moved the focus into the list.
        (typist, Host.Keyboard.Typist) = (Host.Keyboard.Typist, searchText);
        searchText.Focus();
    }

    /// <summary>Clears the search, so that the list shows all countries again.</summary>
    protected override void Closed()
    {
        if (Host.Keyboard.Typist == searchText) Host.Keyboard.Typist = typist;
        searchText.Value = "";
    }

    public void AddCountry(Country inCountry) => countries.Add(inCountry);

    /// <summary>Clears the list, but keeps the known countries for the next search.</summary>
    public void ResetDropDown()
    {
        ClearChoice();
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
