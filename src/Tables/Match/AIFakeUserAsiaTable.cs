/*
 * Holds the invented player profiles for Asia, keyed by Index, which AIFakeUserUnion converts to
 * entries that look the same for both regions.
 */
namespace Kiv.Tables.Match;

public sealed class AIFakeUserAsiaTable()
    : KeyedTable<AIFakeUserAsiaTable, int, AIFakeUserAsiaTable.AIFakeUserAsiaData>("AIFakeUserAsia", "vk_ai_fake_user_asia.json", row => row.Index)
{
    [SnakeCase]
    public sealed class AIFakeUserAsiaData
    {
        public int Index { get; init; }
        public int Group { get; init; }
        [TextKey] public string Nickname { get; init; } = "";
        public int PlayerLevel { get; init; }
        [RowOf<CharacterTable>] public int CharacterId { get; init; }
    }
}
