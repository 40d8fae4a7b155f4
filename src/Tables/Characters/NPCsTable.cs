/*
 * Describes the NPCs, one row per ID, with their texts, starting and highest values, pictures and
 * model. The rows only hold data: pieces, models and texts are named by id or key and have to be
 * looked up in their own tables.
 */
using System.Text.Json.Serialization;

namespace Kiv.Tables.Characters;

public sealed class NPCsTable()
    : KeyedTable<NPCsTable, int, NPCsTable.NPCsData>("NPCs", "vk_npcs.json", row => row.ID)
{
    public sealed class NPCsData
    {
        public int ID { get; init; }
        public string Name { get; init; } = "";
        [TextKey] public string DispName { get; init; } = "";
        [TextKey] public string Desc { get; init; } = "";
        /// <summary>
        /// The number of bubbles. The list has the same form as in the table of characters, but only the first entry counts.
        /// </summary>
        public int[] MinBalloon { get; init; } = [];
        /// <summary>
        /// Empty if the row lacks the column, so check the length before reading the first entry.
        /// </summary>
        public int[] MaxBalloon { get; init; } = [];
        public int[] MinWater { get; init; } = [];
        public int[] MaxWater { get; init; } = [];
        public int[] MinSpeed { get; init; } = [];
        public int[] MaxSpeed { get; init; } = [];
        public int CharacterSkillId { get; init; }
        [RowOf<ItemTable>] public int CharacterPieceId { get; init; }
        /// <summary>
        /// Only the last part of the path: "a" stands for "UI/Commons/Characters/image/slice/a".
        /// </summary>
        [ResourcePath("UI/Commons/Characters/image/slice/{0}")] public string SlotImage { get; init; } = "";
        public string SilhouetteImage { get; init; } = "";
        [RowOf<ModelsTable>] public int ModelID { get; init; }
        /// <summary>
        /// The column's name has underscores, so without the attribute this would stay 0.
        /// </summary>
        [JsonPropertyName("AI_Head_ID")] public int AIHeadID { get; init; }
        public int DefaultColorID { get; init; }
        public bool IsGuestStar { get; init; }
    }
}
