using System.Text.Json.Serialization;

namespace Kiv.Tables.Characters;

public sealed class CharacterTable()
    : KeyedTable<CharacterTable, int, CharacterTable.CharacterData>("Character", "vk_character.json", row => row.ID)
{
    public sealed class CharacterData
    {
        public int ID { get; init; }
        /// <summary>Names the character's pictures and sounds.</summary>
        public string Name { get; init; } = "";
        [TextKey] public string DispName { get; init; } = "";
        /// <summary>The character is released once the server's content has reached this version.</summary>
        public int ContentsVersion { get; init; }
        public int Order { get; init; }
        [TextKey] public string Desc { get; init; } = "";
        /// <summary>Bubbles, power and speed level at the start and at most, by grade from 1 on. Five entries each.</summary>
        public int[] MinBalloon { get; init; } = [];
        public int[] MaxBalloon { get; init; } = [];
        public int[] MinWater { get; init; } = [];
        public int[] MaxWater { get; init; } = [];
        public int[] MinSpeed { get; init; } = [];
        public int[] MaxSpeed { get; init; } = [];
        /// <summary>Acts by itself, without a button.</summary>
        [RowOf<SkillTable>] public int CharacterSkillId { get; init; }
        /// <summary>The super skill that the character uses unless its player chooses another.</summary>
        [RowOf<SkillTable>] public int OwnSuperSkillId { get; init; }
        /// <summary>The item whose record holds the character's grade and pieces.</summary>
        [RowOf<ItemTable>] public int CharacterPieceId { get; init; }
        [ResourcePath("UI/Commons/Characters/image/slice/{0}")] public string SlotImage { get; init; } = "";
        [ResourcePath("UI/Commons/Characters/image/slice/{0}")] public string SilhouetteImage { get; init; } = "";
        [RowOf<ModelsTable>] public int ModelID { get; init; }
        [JsonPropertyName("AI_Head_ID")] public int AIHeadID { get; init; }
        public int DefaultColorID { get; init; }
        /// <summary>Guests can't be drawn or filtered in the shop.</summary>
        public bool IsGuestStar { get; init; }
    }
}
