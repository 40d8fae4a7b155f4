namespace Kiv.Tables.Match;

public sealed class AIFakeUserSouthAmericaTable()
    : KeyedTable<AIFakeUserSouthAmericaTable, int, AIFakeUserSouthAmericaTable.AIFakeUserSouthAmericaData>("AIFakeUserSouthAmerica", "vk_ai_fake_user_south_america.json", row => row.Index)
{
    [SnakeCase]
    public sealed class AIFakeUserSouthAmericaData
    {
        public int Index { get; init; }
        /// <summary>Fake-player group (matched against FakeuserGroup).</summary>
        public int Group { get; init; }
        [TextKey] public string Nickname { get; init; } = "";
        /// <summary>Player level shown.</summary>
        public int PlayerLevel { get; init; }
        /// <summary>Character shown.</summary>
        [RowOf<CharacterTable>] public int CharacterId { get; init; }
    }
}
