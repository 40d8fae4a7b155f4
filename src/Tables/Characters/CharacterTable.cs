using System.Text.Json.Serialization;

namespace Kiv.Tables.Characters;

[Served(AtLogin = true)]
public sealed class CharacterTable()
    : KeyedTable<CharacterTable, int, CharacterTable.CharacterData>("Character", "vk_character.json", row => row.ID)
{
    public sealed class CharacterData
    {
        public int ID { get; init; }
        /// <summary>Used in the names of the character's pictures and sounds.</summary>
        public string Name { get; init; } = "";
        [TextKey] public string DispName { get; init; } = "";
        /// <summary>The character is available when the server's content has at least this version.</summary>
        public int ContentsVersion { get; init; }
        public int Order { get; init; }
        [TextKey] public string Desc { get; init; } = "";
        /// <summary>
        /// The levels at the start and the highest ones, for bubbles, power and speed. Each list has five
        /// entries, for the grades from 1 on.
        /// </summary>
        public int[] MinBalloon { get; init; } = [];
        public int[] MaxBalloon { get; init; } = [];
        public int[] MinWater { get; init; } = [];
        public int[] MaxWater { get; init; } = [];
        public int[] MinSpeed { get; init; } = [];
        public int[] MaxSpeed { get; init; } = [];
        /// <summary>A skill that works by itself, without a button.</summary>
        [RowOf<SkillTable>] public int CharacterSkillId { get; init; }
        /// <summary>The character's super skill, if the player doesn't choose another one.</summary>
        [RowOf<SkillTable>] public int OwnSuperSkillId { get; init; }
        /// <summary>The item under which the account stores the character's grade and pieces.</summary>
        [RowOf<ItemTable>] public int CharacterPieceId { get; init; }
        [ResourcePath("UI/Commons/Characters/image/slice/{0}")] public string SlotImage { get; init; } = "";
        [ResourcePath("UI/Commons/Characters/image/slice/{0}")] public string SilhouetteImage { get; init; } = "";
        [RowOf<ModelsTable>] public int ModelID { get; init; }
        [JsonPropertyName("AI_Head_ID")] public int AIHeadID { get; init; }
        public int DefaultColorID { get; init; }
        /// <summary>Whether the character is only a guest. Players can't draw guests in the shop, or filter by them.</summary>
        public bool IsGuestStar { get; init; }
    }
}
