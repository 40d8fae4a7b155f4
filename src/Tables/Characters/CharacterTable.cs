namespace Kiv.Tables.Characters;

public sealed class CharacterTable()
    : KeyedTable<CharacterTable, int, CharacterTable.CharacterData>("Character", "vk_character.json", row => row.ID)
{
    public sealed class CharacterData
    {
        public int ID { get; init; }
        /// <summary>Internal name.</summary>
        public string Name { get; init; } = "";
        [TextKey] public string DispName { get; init; } = "";
        /// <summary>Content version from which the character exists: the character counts as released only while the content version that the version server reports is at least this value.</summary>
        public int ContentsVersion { get; init; }
        /// <summary>Sort order of the character in lists.</summary>
        public int Order { get; init; }
        [TextKey] public string Desc { get; init; } = "";
        /// <summary>Per grade: the starting bubble count.</summary>
        public int[] MinBalloon { get; init; } = [];
        /// <summary>Per grade: the maximum bubble count.</summary>
        public int[] MaxBalloon { get; init; } = [];
        /// <summary>Per grade: the starting power.</summary>
        public int[] MinWater { get; init; } = [];
        /// <summary>Per grade: the maximum power.</summary>
        public int[] MaxWater { get; init; } = [];
        /// <summary>Per grade: the starting speed.</summary>
        public int[] MinSpeed { get; init; } = [];
        /// <summary>Per grade: the maximum speed.</summary>
        public int[] MaxSpeed { get; init; } = [];
        /// <summary>The character's own skill; 0 for none.</summary>
        [RowOf<SkillTable>] public int CharacterSkillId { get; init; }
        /// <summary>Item id of the character's piece; the inventory record of this item holds the character's grade and the number of pieces owned.</summary>
        public int CharacterPieceId { get; init; }
        /// <summary>Sprite name of the character's slot picture.</summary>
        public string SlotImage { get; init; } = "";
        /// <summary>Sprite name of the character's silhouette picture.</summary>
        public string SilhouetteImage { get; init; } = "";
        /// <summary>Row of the models table for the character's mesh.</summary>
        [RowOf<ModelsTable>] public int ModelID { get; init; }
        /// <summary>JSON key "AI_Head_ID".</summary>
        public int AIHeadID { get; init; }
        /// <summary>Row of the colour configuration table that gives the character's default owner and opponent colour indices.</summary>
        public int DefaultColorID { get; init; }
        /// <summary>Marks a character of a collaboration line: the shops leave it out of their character filter, and the character screen offers no way to the gacha for it.</summary>
        public bool IsGuestStar { get; init; }
    }
}
