namespace Kiv.Tables.Characters;

public sealed class NPCsTable()
    : KeyedTable<NPCsTable, int, NPCsTable.NPCsData>("NPCs", "vk_npcs.json", row => row.ID)
{
    public sealed class NPCsData
    {
        public int ID { get; init; }
        /// <summary>Name of the NPC (labels it in the developer mesh test scene).</summary>
        public string Name { get; init; } = "";
        /// <summary>Localisation key of the shown name; not read for NPCs.</summary>
        [TextKey] public string DispName { get; init; } = "";
        /// <summary>Localisation key of a description; not read for NPCs.</summary>
        [TextKey] public string Desc { get; init; } = "";
        /// <summary>Starting (and lowest) bubble-count level of the NPC player.</summary>
        public int[] MinBalloon { get; init; } = [];
        /// <summary>Highest bubble-count level.</summary>
        public int[] MaxBalloon { get; init; } = [];
        /// <summary>Starting (and lowest) bubble-power level.</summary>
        public int[] MinWater { get; init; } = [];
        /// <summary>Highest bubble-power level.</summary>
        public int[] MaxWater { get; init; } = [];
        /// <summary>Starting (and lowest) speed level.</summary>
        public int[] MinSpeed { get; init; } = [];
        /// <summary>Highest speed level.</summary>
        public int[] MaxSpeed { get; init; } = [];
        public int CharacterSkillId { get; init; }
        /// <summary>Item id of the NPC's character piece; becomes the piece id of the NPC's character information.</summary>
        public int CharacterPieceId { get; init; }
        /// <summary>Sprite file name of the NPC's slot image, under "UI/Commons/Characters/image/slice/".</summary>
        public string SlotImage { get; init; } = "";
        public string SilhouetteImage { get; init; } = "";
        /// <summary>Key of the NPC's row in the Models table.</summary>
        [RowOf<ModelsTable>] public int ModelID { get; init; }
        /// <summary>Key "AI_Head_ID"; not read by the client.</summary>
        public int AIHeadID { get; init; }
        /// <summary>Id of the NPC's default colour, a key of the colour configuration table (ConfigColorsTable).</summary>
        public int DefaultColorID { get; init; }
        public bool IsGuestStar { get; init; }
    }
}
