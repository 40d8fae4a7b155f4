using Kiv.Common;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using Xunit;

namespace Kiv.Tables.Tests;

/// <summary>The tables of the project as the game loads them.</summary>
[Collection(nameof(RegisteredTables))]
public class ContentTests(RegisteredTables tables)
{
    [Fact]
    public void Every_text_is_read_to_its_end()
    {
        Assert.Empty(tables.Loader.Tables.SelectMany(table => table.Faults));
        Assert.NotNull(CharacterTable.GetTableRow(12));
        Assert.Equal(2400, InGameConfigTable.Get()?.InGame.BubbleExpireInMs);
    }
}

/// <summary>Tables are registered for the whole process, so the tests that use them run one after the other.</summary>
[CollectionDefinition(nameof(RegisteredTables))]
public sealed class RegisteredTables : ICollectionFixture<RegisteredTables>
{
    public RegisteredTables()
    {
        Loader.Texts = FolderTextSource.OfProject();
        Loader.AddSet(MatchTables.Set);
        Loader.Initialized();
    }

    public DataTableLoader Loader => DataTableLoader.Instance;
}
