using System.Globalization;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Accounts.Children;

/// <summary>Day, month and year of birth, each chosen from a list. Until somebody chooses, and has said the year, the stored date stays, also when there is none.</summary>
public sealed class BirthdayHolderManager : SceneBehaviour
{
    public const float Width = 190 + 380 + 258 + 2 * Gap;
    const float Gap = 24;
    const int OldestYear = 2008, RowsBelow = 4;

    string stored = "";
    /// <summary>The year is 0 until it is known: no pupil was born in the one that the list begins with.</summary>
    int chosenDay = 1, chosenYear;
    bool isTouched;

    public event Action? OnChanged;

    public CustomDropDown dayDropDown = null!, monthDropDown = null!, yearDropDown = null!;

    /// <summary>"yyyy-MM-dd", or empty when it is not known.</summary>
    public string Date => isTouched && chosenYear > 0 ? string.Create(CultureInfo.InvariantCulture, $"{Year}-{Month:D2}-{Day:D2}") : stored;
    public bool IsChanged => Date != stored;

    int Day => dayDropDown.SelectedItem!.Id;
    int Month => monthDropDown.SelectedItem!.Id;
    int Year => yearDropDown.SelectedItem!.Id;

    public static BirthdayHolderManager Build(Builder inInside, string inName)
    {
        var holder = inInside.Add<BirthdayHolderManager>(inName).Size(Width, 88);
        var inside = holder.Inside();
        holder.dayDropDown = inside.DropDown("Day").Width(190);
        holder.monthDropDown = inside.DropDown("Month").Width(380);
        holder.yearDropDown = inside.DropDown("Year").Width(258);
        return holder;
    }

    public void Initialize()
    {
        CustomDropDown[] lists = [dayDropDown, monthDropDown, yearDropDown];
        foreach (var list in lists)
        {
            list.Initialize();
            list.numberOfVisibleItems = RowsBelow;
            list.OnSelectMainItem += () =>
            {
                foreach (var other in lists)
                    if (other != list) other.CloseDropList();
            };
        }
        dayDropDown.OnSelectNewElement += day =>
        {
            chosenDay = day.Id;
            Choose();
        };
        monthDropDown.OnSelectNewElement += _ => Choose();
        yearDropDown.OnSelectNewElement += year =>
        {
            chosenYear = year.Id;
            Choose();
        };
    }

    /// <param name="inDate">"yyyy-MM-dd"; empty, and anything else, stands for none.</param>
    public void BindDate(string inDate)
    {
        stored = inDate;
        isTouched = false;
        var isKnown = DateTime.TryParseExact(inDate, "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out var date);
        if (!isKnown) date = new DateTime(Host.Clock.Now.Year, 1, 1);
        (chosenDay, chosenYear) = (date.Day, isKnown ? date.Year : 0);
        SetMonths(date.Month);
        SetYears();
        SetDays();
        Show();
    }

    /// <summary>As if somebody had chosen it.</summary>
    public void Enter(string inDate)
    {
        var before = stored;
        BindDate(inDate);
        (stored, isTouched) = (before, true);
        Show();
    }

    /// <summary>Arranges the lists and names the months for the language of the moment.</summary>
    public void OnSetHolder()
    {
        var reading = Reading.Program;
        dayDropDown.At(reading, Anchor.Left);
        monthDropDown.At(reading, Anchor.Left, 190 + Gap);
        yearDropDown.At(reading, Anchor.Left, 190 + 380 + 2 * Gap);
        if (monthDropDown.SelectedItem != null) SetMonths(Month);
        foreach (var list in (CustomDropDown[])[dayDropDown, monthDropDown, yearDropDown]) list.ChangeItemsLabelsAlignment(reading.FromRight);
    }

    void SetMonths(int inChosen)
    {
        var models = Application.GetPlayerModel()!;
        var language = models.availableLanguages.Find(language => language.id == models.appLanguagesData?.CurrentLanguageId);
        var names = CultureInfo.GetCultureInfo(language is { isoCountry.Length: > 0 } ? language.isoCountry : "ar-TN").DateTimeFormat.MonthNames;
        monthDropDown.SetItems(names.Take(12).Select(static (name, i) => (i + 1, name)));
        monthDropDown.SelectById(inChosen, true, true);
    }

    /// <summary>Nobody is born after today: this year is there for the days that it has had.</summary>
    void SetYears()
    {
        var today = Host.Clock.Now;
        var newest = Math.Max(today.Year - ((Month, chosenDay).CompareTo((today.Month, today.Day)) > 0 ? 1 : 0), OldestYear);
        var years = Enumerable.Range(OldestYear, newest - OldestYear + 1).Reverse();
        // Whoever was born before that keeps the year, and what is stored stands there until somebody chooses.
        if (chosenYear > 0 && (chosenYear < OldestYear || !isTouched)) years = years.Union([chosenYear]);
        yearDropDown.SetItems(years.Select(static year => (year, year.ToString(CultureInfo.InvariantCulture))));
        yearDropDown.SelectById(chosenYear, true, true);
    }

    /// <summary>A day that the month lacks becomes the first, and comes back with a month that has it.</summary>
    void SetDays()
    {
        var count = DateTime.DaysInMonth(Year, Month);
        dayDropDown.SetItems(Enumerable.Range(1, count).Select(static day => (day, day.ToString(CultureInfo.InvariantCulture))));
        dayDropDown.SelectById(chosenDay <= count ? chosenDay : 1, true, true);
    }

    void Choose()
    {
        isTouched = true;
        SetYears();
        SetDays();
        Show();
        OnChanged?.Invoke();
    }

    /// <summary>What nobody has said yet looks like a hint.</summary>
    void Show()
    {
        foreach (var list in (CustomDropDown[])[dayDropDown, monthDropDown, yearDropDown]) list.mainButton.label.Color = Date.Length > 0 ? Look.Ink : Look.InkSoft;
    }

    public override void ReleaseReferences() => OnChanged = null;
}
