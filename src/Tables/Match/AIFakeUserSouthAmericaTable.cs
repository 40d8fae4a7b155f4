/*
 * Holds the invented player profiles for South America in a separate row type with the same
 * columns as the Asian one; AIFakeUserUnion reads both, so keep them alike.
 */
namespace Kiv.Tables.Match;

public sealed class AIFakeUserSouthAmericaTable()
    : KeyedTable<AIFakeUserSouthAmericaTable, int,
        AIFakeUserSouthAmericaTable.AIFakeUserSouthAmericaData>("AIFakeUserSouthAmerica", "vk_ai_fake_user_south_america.json", row => row.Index)
{
    [SnakeCase]
    public sealed class AIFakeUserSouthAmericaData
    {
        public int Index { get; init; }
        public int Group { get; init; }
        [TextKey] public string Nickname { get; init; } = "";
        public int PlayerLevel { get; init; }
        [RowOf<CharacterTable>] public int CharacterId { get; init; }
    }
}
