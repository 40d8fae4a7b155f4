/*
 * Checks that loading survives a damaged file and that changed rows can be put back. Each test
 * loads the project's tables, disturbs them, and compares row counts from before and after. The
 * tables are shared with other tests, so Dispose loads sound ones again after each case.
 */
using System.Text;
using Kiv.Common;
using Xunit;

namespace Kiv.Tables.Tests;

[Collection("Loaded tables")]
public sealed class LoaderTests : IDisposable
{
    /// <summary>
    /// Passes each path on to the project's folder except one. For that one it returns the given
    /// text, or throws an IOException when the text is null, as an unreadable file would.
    /// </summary>
    private sealed class DamagedTexts(string damagedPath, string? text) : ITextSource
    {
        private readonly FolderTextSource _sound = FolderTextSource.OfProject();

        public byte[]? Read(string path) => path != damagedPath ? _sound.Read(path) : Encoding.UTF8.GetBytes(text ?? throw new IOException("unreadable"));

        public IEnumerable<string> PathsBelow(string folder) => _sound.PathsBelow(folder);
    }

    public void Dispose() => GameTables.Load(FolderTextSource.OfProject());

    /// <summary>
    /// The cases are an empty file, a file that cannot be read, and JSON whose member name is half
    /// of a surrogate pair.
    /// </summary>
    [Theory]
    [InlineData("Tables/Json/Maps", "")]
    [InlineData("Tables/Json/Maps", null)]
    [InlineData("Tables/Json/InGameConfig", "{\"\\ud800\":1}")]
    public void One_damaged_file_is_reported_and_costs_no_rows(string path, string? text)
    {
        GameTables.Load(FolderTextSource.OfProject());
        var before = DataTableLoader.Instance.Tables.Sum(table => table.AllRows.Count());
        using var errors = new ErrorLog();
        GameTables.Load(new DamagedTexts(path, text));
        Assert.Equal(before, DataTableLoader.Instance.Tables.Sum(table => table.AllRows.Count()));
        Assert.Contains(errors.Take(), error => error.StartsWith(path));
    }

    [Fact]
    public void Rows_that_a_program_has_changed_do_not_reach_the_next()
    {
        GameTables.Load(FolderTextSource.OfProject());
        var items = Items.ItemTable.Get()!;
        var before = items.Rows.Count;
        items.LoadDataFromText("""[{"ID": 1}]""");
        // Restore works on the same table object, so a reference taken earlier sees its rows
        // return.
        DataTableLoader.Instance.Restore();
        Assert.Equal(before, items.Rows.Count);
    }
}
