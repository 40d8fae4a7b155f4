using System.Globalization;

namespace Kiv.Tables.Economy;

/// <summary>Dates in tables, such as "2026-12-01 09:00".</summary>
public static class TableDate
{
    /// <summary>Null for a text that is no date.</summary>
    public static DateTime? Parse(string? text) =>
        DateTime.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.None, out var date) ? date : null;
}
