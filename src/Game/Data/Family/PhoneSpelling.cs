namespace Norvel.Data;

/// <summary>The one way to write a phone, however people do. The back-end compares numbers by it, the game shows them so.</summary>
static class PhoneSpelling
{
    // Numbers of mobile phones that are written without it are shorter, or begin otherwise.
    const int FewestWithPrefix = 11;
    const int ItalianMobileWithZero = 11;

    /// <summary>
    /// With its country's prefix and without the 0 that people write before it within the country. Some write the prefix there, too, or dial it with 00.
    /// </summary>
    public static string Full(string inDigits, string inPrefix)
    {
        var prefix = inPrefix.TrimStart('+');
        var isDialled = prefix.Length > 0 && inDigits.StartsWith("00" + prefix, StringComparison.Ordinal);
        var digits = isDialled ? inDigits[2..] : inDigits;
        var number = (isDialled || digits.Length >= FewestWithPrefix) && digits.StartsWith(prefix, StringComparison.Ordinal) ? digits[prefix.Length..] : digits;
        // In Italy the 0 belongs to the number, but for mobile ones, which begin with 3. So do area codes behind their 0, with fewer digits.
        var isExtra = prefix != "39" ? number.StartsWith('0') : number.StartsWith("03", StringComparison.Ordinal) && number.Length == ItalianMobileWithZero;
        return inPrefix + (isExtra ? number[1..] : number);
    }
}
