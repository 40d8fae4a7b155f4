using System.Globalization;

namespace Kiv.Tables.Economy;

/// <summary>Reads dates from tables, such as "2026-12-01 09:00".</summary>
public static class TableDate
{
    /// <summary>Returns null if the text isn't a date.</summary>
    public static DateTime? Parse(string? text) =>
        DateTime.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.None, out var date) ? date : null;
}
