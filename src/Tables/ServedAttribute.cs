namespace Kiv.Tables;

/// <summary>Marks a table that the server sends to clients whose own copy differs.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ServedAttribute : Attribute
{
    /// <summary>Whether clients ask for the table at their login. Otherwise they ask when they open the page that needs it.</summary>
    public bool AtLogin { get; set; }

    /// <summary>
    /// Whether the host can change the table while the server runs. The server then reads it only by <c>ServedTables.Get</c>, since the
    /// table's own <c>Get</c> returns the old rows.
    /// </summary>
    public bool CanReload { get; set; }
}
