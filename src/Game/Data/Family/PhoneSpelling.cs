namespace Norvel.Data;

/// <summary>
/// Converts a phone number to one form, however it was typed. The back-end compares numbers in this form, and the game shows them in it.
/// </summary>
static class PhoneSpelling
{
    // The fewest digits of a mobile number that contains the country's prefix. Without it, numbers are shorter, or begin with other digits.
    const int FewestWithPrefix = 11;
    const int ItalianMobileWithZero = 11;

    /// <summary>
    /// Returns the number with its country's prefix, and without the 0 that is only dialled
    /// within the country. People may also have typed the prefix themselves, with or without 00.
    /// </summary>
    public static string Full(string inDigits, string inPrefix)
    {
        var prefix = inPrefix.TrimStart('+');
        var isDialled = prefix.Length > 0 && inDigits.StartsWith("00" + prefix, StringComparison.Ordinal);
        var digits = isDialled ? inDigits[2..] : inDigits;
        var number = (isDialled || digits.Length >= FewestWithPrefix) && digits.StartsWith(prefix, StringComparison.Ordinal) ? digits[prefix.Length..] : digits;
        // In Italy the 0 belongs to the number, except for mobile numbers, which begin
        // with 3. Some area codes also begin with 03, but their numbers have fewer digits.
        var isExtra = prefix != "39" ? number.StartsWith('0') : number.StartsWith("03", StringComparison.Ordinal) && number.Length == ItalianMobileWithZero;
        return inPrefix + (isExtra ? number[1..] : number);
    }
}
