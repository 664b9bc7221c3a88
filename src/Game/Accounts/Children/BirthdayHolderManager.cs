using System.Globalization;
using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts.Children;

/// <summary>
/// Day, month and year of birth, each chosen from a list. What is still to choose is said above them, beside the label, as soon as
/// somebody goes on to something else; until all is chosen the stored date stays, also when there is none.
/// </summary>
public sealed class BirthdayHolderManager : SceneBehaviour
{
    public const float Width = 190 + 380 + 258 + 2 * Gap;
    const float Gap = 24;
    const int OldestYear = 2008, RowsBelow = 4;

    string stored = "";
    /// <summary>They come back with a month or day that has them.</summary>
    int chosenDay, chosenYear;
    bool isTouched, isLeft;
    Text missing = null!;

    public event Action? OnChanged;

    public CustomDropDown dayDropDown = null!, monthDropDown = null!, yearDropDown = null!;

    /// <summary>"yyyy-MM-dd", or empty when it is not known.</summary>
    public string Date => IsHalf ? stored : Entered;
    /// <summary>What the lists show, with zeros for what is still to choose.</summary>
    string Entered => isTouched ? string.Create(CultureInfo.InvariantCulture, $"{Year:D4}-{Month:D2}-{Day:D2}") : stored;
    public bool IsChanged => Date != stored;
    /// <summary>Somebody has begun to choose, and is not done.</summary>
    public bool IsHalf => isTouched && (Day == 0 || Month == 0 || Year == 0);

    int Day => dayDropDown.SelectedItem?.Id ?? 0;
    int Month => monthDropDown.SelectedItem?.Id ?? 0;
    int Year => yearDropDown.SelectedItem?.Id ?? 0;

    public static BirthdayHolderManager Build(Builder inInside, string inName)
    {
        var holder = inInside.Add<BirthdayHolderManager>(inName).Size(Width, 88);
        var inside = holder.Inside();
        holder.dayDropDown = inside.DropDown("Day").Width(190);
        holder.monthDropDown = inside.DropDown("Month").Width(380);
        holder.yearDropDown = inside.DropDown("Year").Width(258);
        holder.missing = inside.Text("Missing", "", 28, 600, Look.CoralLip).Edge(Anchor.Top, FieldVerbs.LabelHeight, inDistance: -FieldVerbs.LabelHeight);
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
        Host.Input.OnPress += GoOnTo;
        Host.Input.OnFocus += FollowKeyboard;
    }

    void FollowKeyboard() => GoOnTo((Host.Input.Focused as Component)?.Object);

    // A button that can't be pressed yet never gets the keyboard, and whoever tries it wants to know why.
    void GoOnTo(SceneObject? inObject)
    {
        if (!IsHalf || inObject?.GetUpwards<Control>() is not { } control || control.Object.IsWithin(Object)) return;
        isLeft = true;
        ShowMissing();
    }

    /// <param name="inDate">"yyyy-MM-dd"; empty, and anything else, stands for none.</param>
    /// <param name="inIsSaved">It is the same child, and what is half chosen stays, unless another device knows more.</param>
    public void BindDate(string inDate, bool inIsSaved = false)
    {
        if (inIsSaved && IsHalf && inDate == stored) return;
        stored = inDate;
        isTouched = false;
        var isKnown = DateTime.TryParseExact(inDate, "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out var date);
        (chosenDay, chosenYear) = isKnown ? (date.Day, date.Year) : (0, 0);
        Fill(isKnown ? date.Month : 0);
    }

    /// <summary>Arranges the lists and names the months for the language of the moment.</summary>
    public void OnSetHolder()
    {
        var reading = Reading.Program;
        dayDropDown.At(reading, Anchor.Left);
        monthDropDown.At(reading, Anchor.Left, 190 + Gap);
        yearDropDown.At(reading, Anchor.Left, 190 + 380 + 2 * Gap);
        Fill(Month);
        foreach (var list in (CustomDropDown[])[dayDropDown, monthDropDown, yearDropDown]) list.ChangeItemsLabelsAlignment(reading.FromRight);
    }

    void Fill(int inMonth)
    {
        SetMonths(inMonth);
        SetYears();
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

    /// <summary>Nobody is born after today: this year is there for the days that it has had.</summary>
    void SetYears()
    {
        var today = Host.Clock.Now;
        var newest = Math.Max(today.Year - ((Month, chosenDay).CompareTo((today.Month, today.Day)) > 0 ? 1 : 0), OldestYear);
        var years = Enumerable.Range(OldestYear, newest - OldestYear + 1).Reverse();
        // Whoever was born before that keeps the year, and what is stored stands there until somebody chooses.
        if (chosenYear > 0 && (chosenYear < OldestYear || !isTouched)) years = years.Union([chosenYear]);
        yearDropDown.SetItems(years.Select(static year => (year, year.ToString(CultureInfo.InvariantCulture))), chosenYear, UiTexts.Get("BirthdayYear"));
    }

    /// <summary>As long as month or year may have it, every day is there.</summary>
    void SetDays()
    {
        const int LeapYear = 2008, LongMonth = 1;
        var count = DateTime.DaysInMonth(Year > 0 ? Year : LeapYear, Month > 0 ? Month : LongMonth);
        dayDropDown.SetItems(Enumerable.Range(1, count).Select(static day => (day, day.ToString(CultureInfo.InvariantCulture))), chosenDay, UiTexts.Get("BirthdayDay"));
    }

    void Choose()
    {
        isTouched = true;
        SetYears();
        SetDays();
        ShowMissing();
        OnChanged?.Invoke();
    }

    void ShowMissing()
    {
        isLeft &= IsHalf;
        missing.Object.Active = isLeft;
        missing.Anchor = Reading.Program.Of(TextAnchor.UpperRight);
        missing.Value = string.Format(null, UiTexts.Get("BirthdayMissing"), string.Join(" · ",
            ((CustomDropDown[])[dayDropDown, monthDropDown, yearDropDown]).Where(static list => list.SelectedItem == null).Select(static list => list.mainButton.Label)));
    }

    public override void ReleaseReferences()
    {
        Host.Input.OnPress -= GoOnTo;
        Host.Input.OnFocus -= FollowKeyboard;
        OnChanged = null;
    }
}
