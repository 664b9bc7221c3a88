using System.Globalization;
using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts.Children;

/// <summary>
/// Day, month and year of birth, each chosen from a list. The missing parts are named above the lists, beside the label. While only
/// some are chosen, the stored date stays, even if it is empty. A button beside the lists empties them.
/// </summary>
public sealed class BirthdayHolderManager : SceneBehaviour
{
    public const float Width = 190 + 380 + 258 + 2 * Gap;
    const float Gap = 24;
    const int OldestYear = 2008, RowsBelow = 4;

    string stored = "";
    /// <summary>The day that was chosen. A shorter month hides it; a month that has this day selects it again.</summary>
    int chosenDay;
    Text missing = null!;
    Button none = null!;

    public event Action? OnChanged;

    public CustomDropDown dayDropDown = null!, monthDropDown = null!, yearDropDown = null!;

    /// <summary>"yyyy-MM-dd", or empty when the date is unknown.</summary>
    public string Date => IsWhole ? string.Create(CultureInfo.InvariantCulture, $"{Year:D4}-{Month:D2}-{Day:D2}") : IsHalf ? stored : "";
    public bool IsChanged => Date != stored;
    /// <summary>True when only some of the three parts are chosen.</summary>
    public bool IsHalf => Day + Month + Year > 0 && !IsWhole;

    bool IsWhole => Day > 0 && Month > 0 && Year > 0;
    int Day => dayDropDown.SelectedItem?.Id ?? 0;
    int Month => monthDropDown.SelectedItem?.Id ?? 0;
    int Year => yearDropDown.SelectedItem?.Id ?? 0;

    public static BirthdayHolderManager Build(Builder inInside, string inName)
    {
        var holder = inInside.Add<BirthdayHolderManager>(inName).Size(Width, 88);
        var (inside, reading) = (holder.Inside(), Reading.Program);
        holder.dayDropDown = inside.DropDown("Day").Width(190).At(reading, Anchor.Left);
        holder.monthDropDown = inside.DropDown("Month").Width(380).At(reading, Anchor.Left, 190 + Gap);
        holder.yearDropDown = inside.DropDown("Year").Width(258).At(reading, Anchor.Left, 190 + 380 + 2 * Gap);
        holder.none = inside.Tool("No birthday", "close").Framed().At(reading, Anchor.Left, Width + Gap);
        holder.missing = inside.Text("Missing", "", 28, 600, Look.CoralLip, reading.Of(TextAnchor.UpperRight)).Edge(Anchor.Top, FieldVerbs.LabelText, inDistance: -FieldVerbs.LabelHeight);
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
        yearDropDown.OnSelectNewElement += _ => Choose();
        none.OnClick += () =>
        {
            // This button disappears, so the Tab key goes on from the first list.
            Host.Keyboard.Focus(dayDropDown.mainButton.mainButton, none.State.HasFlag(ControlState.Focused));
            chosenDay = 0;
            Fill(0, 0);
            OnChanged?.Invoke();
        };
    }

    /// <param name="inDate">"yyyy-MM-dd"; an empty or invalid text means that the date is unknown.</param>
    /// <param name="inIsSaved">Whether the same child is shown again after a save.
    /// Then a half-chosen date stays, unless the stored date has changed.</param>
    public void BindDate(string inDate, bool inIsSaved = false)
    {
        var isKnown = DateTime.TryParseExact(inDate, "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out var date);
        if (!isKnown) inDate = "";
        if (inIsSaved && IsHalf && inDate == stored) return;
        stored = inDate;
        chosenDay = isKnown ? date.Day : 0;
        Fill(isKnown ? date.Year : 0, isKnown ? date.Month : 0);
    }

    /// <summary>Names the months in the current language. The chosen date stays.</summary>
    public void OnSetHolder() => Fill(Year, Month);

    void Fill(int inYear, int inMonth)
    {
        SetMonths(inMonth);
        SetYears(inYear);
        SetDays();
        ShowMissing();
    }

    void SetMonths(int inChosen)
    {
        var models = Application.GetPlayerModel()!;
        var language = models.availableLanguages.Find(language => language.id == models.appLanguagesData?.CurrentLanguageId);
        var names = CultureInfo.GetCultureInfo(language is { isoCountry.Length: > 0 } ? language.isoCountry : "ar-TN").DateTimeFormat.MonthNames;
        monthDropDown.SetItems(names.Take(12).Select(static (name, i) => (i + 1, name)), inChosen, UiTexts.Get("BirthdayMonth"));
    }

    /// <summary>Lists the possible years of birth. If the chosen year isn't one of them, it is added.</summary>
    void SetYears(int inChosen)
    {
        var years = Enumerable.Range(OldestYear, Math.Max(0, Host.Clock.Now.Year - OldestYear + 1)).Reverse();
        if (inChosen > 0) years = years.Union([inChosen]);
        yearDropDown.SetItems(years.Select(static year => (year, year.ToString(CultureInfo.InvariantCulture))), inChosen, UiTexts.Get("BirthdayYear"));
    }

    /// <summary>Lists the days of the chosen month. While month or year are missing, the longest possible month counts.</summary>
    void SetDays()
    {
        const int LeapYear = 2008, LongMonth = 1;
        var count = DateTime.DaysInMonth(Year > 0 ? Year : LeapYear, Month > 0 ? Month : LongMonth);
        dayDropDown.SetItems(Enumerable.Range(1, count).Select(static day => (day, day.ToString(CultureInfo.InvariantCulture))), chosenDay, UiTexts.Get("BirthdayDay"));
    }

    void Choose()
    {
        SetDays();
        ShowMissing();
        OnChanged?.Invoke();
    }

    void ShowMissing()
    {
        none.Object.Active = Day + Month + Year > 0;
        missing.Object.Active = IsHalf;
        missing.Value = string.Format(null, UiTexts.Get("BirthdayMissing"), string.Join(" · ",
            ((CustomDropDown[])[dayDropDown, monthDropDown, yearDropDown]).Where(static list => list.SelectedItem == null).Select(static list => list.mainButton.Label)));
    }

    public override void ReleaseReferences() => OnChanged = null;
}
