using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Tests;

public class DropDownTests
{
    static UiApp Open(out CustomDropDown outMonths, out CountriesDropDown outCountries, string inLanguage = "en", float inTop = 200)
    {
        var app = new UiApp(inLanguage, "ParentHome", (plan, scene) =>
        {
            scene.Host.Assets.AddPrefab(nameof(CustomDropDownItem), CustomDropDownItem.Build);
            plan.System<PoolSystem>();
            scene.Box("Page", Look.Cream).Fill();
        });
        var page = app.Find("Page");
        var countries = app.Host.Build(page, static b => b.Countries("Country")).At(Anchor.UpperLeft, 1000, -200);
        var months = app.Host.Build(page, static b => b.DropDown("Month")).At(Anchor.UpperLeft, 300, -inTop);
        app.Host.Build(page, static b => b.Entry("Later", "")).At(Anchor.UpperLeft, 300, -inTop - 120);
        months.Initialize();
        countries.Initialize();
        (outMonths, outCountries) = (months, countries);
        return app;
    }

    static IEnumerable<(int, string)> Months(int inCount) => Enumerable.Range(1, inCount).Select(static i => (i, new DateTime(2026, i, 1).ToString("MMMM")));

    [Theory]
    [InlineData("en", 200)]
    [InlineData("ar", 900)]
    public void AnEntryIsChosenFromTheList(string inLanguage, float inTop)
    {
        using var app = Open(out var months, out _, inLanguage, inTop);
        var chosen = new List<int>();
        months.OnSelectNewElement += item => chosen.Add(item.Id);
        months.SetItems(Months(1));
        app.Tap("Main");
        Assert.False(months.IsExpanded);
        app.Pass(0.6f);
        months.SetItems(Months(12));
        months.SelectById(2, true, true);
        app.Tap(months.mainButton.Object);
        app.Pass(0.1f);
        app.Picture("dropdown-" + inLanguage);
        // The whole list is on the screen, and covers the fields that follow in the form.
        var list = months.Object.Find("List")!.Rect;
        Assert.InRange(list.Position.Y, list.Height / 2, 1080 - list.Height / 2);
        app.Tap(months.Items[2].Object);
        Assert.Equal([3], chosen);
        Assert.Equal("March", months.mainButton.Label);
        Assert.False(months.IsExpanded);
        app.Tap(months.mainButton.Object);
        app.Key(Key.Down);
        app.Key(Key.Enter);
        Assert.Equal([3, 4], chosen);
        app.Tap(months.mainButton.Object);
        app.Tap("Later");
        Assert.False(months.IsExpanded);
        Assert.Empty(app.Problems);
    }

    [Fact]
    public void CountriesAreFoundByTheirPrefix()
    {
        using var app = Open(out _, out var countries);
        var items = new List<CustomDropDownItem>();
        void List(List<Country> inCountries)
        {
            foreach (var country in inCountries)
            {
                var item = app.Host.Build(null, CustomDropDownItem.Build);
                item.Initialize();
                item.BindCountry(country);
                countries.AddElement(item);
                items.Add(item);
            }
            countries.UpdateLayoutAndSize();
        }
        List<Country> all = [new() { id = 1, name = "Aland", countryCode = "XA", countryPhonePrefix = "+00" }, new() { id = 2, name = "Beland", countryCode = "XB", countryPhonePrefix = "+121" }, new() { id = 3, name = "Celand", countryCode = "XC", countryPhonePrefix = "+213" }];
        all.ForEach(countries.AddCountry);
        List(all);
        countries.OnSearch += found =>
        {
            items.ForEach(static item => item.Object.Destroy());
            items.Clear();
            List(found);
        };
        countries.SelectById(1, true, true);
        app.Tap(countries.mainButton.Object);
        app.Picture("countries");
        app.Tap("Search");
        app.Type("21");
        Assert.Equal([2, 3], countries.Items.Select(static item => item.Id));
        app.Key(Key.Backspace);
        app.Key(Key.Backspace);
        Assert.Equal(3, countries.Items.Count);
        app.Tap(countries.Items[2].Object);
        app.Picture("countries-chosen");
        Assert.Equal("+213", countries.mainButton.Label);
    }

    [Fact]
    public void TheLanguageOfAQuestionIsChosenByStaff()
    {
        MLDropDown languages = null!;
        using var app = new UiApp("en", "InEditor", (plan, scene) =>
        {
            scene.Host.Assets.AddPrefab(nameof(CustomDropDownItem), CustomDropDownItem.Build);
            plan.System<PoolSystem>();
            plan.System<MLSystem>();
            scene.Box("Page", Look.Paper).Fill();
        });
        var system = Application.GetSystem<MLSystem>()!;
        languages = app.Host.Build(app.Find("Page"), static b => MLDropDown.Build(b, "Language").At(Anchor.Center, 0, 200).Width(200));
        var stored = new List<int>();
        languages.OnUpdateQuestionLanguage += stored.Add;
        languages.Initialize(system.CurrentLanguage!);
        app.Tap("Main");
        app.Picture("dropdown-staff");
        app.Tap(languages.list.GetItemById(14)!.Object);
        Assert.Equal([14], stored);
        Assert.Equal(14, system.CurrentLanguage!.language);
        // When another question is opened, its language is selected, but not stored again.
        languages.SelectLanguage(10);
        Assert.Equal((10, "English"), (system.CurrentLanguage.language, languages.list.mainButton.Label));
        Assert.Equal([14], stored);
        Assert.Empty(app.Problems);
    }
}
