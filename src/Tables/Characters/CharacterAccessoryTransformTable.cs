namespace Kiv.Tables.Characters;

public sealed class CharacterAccessoryTransformTable()
    : ListTable<CharacterAccessoryTransformTable,
        CharacterAccessoryTransformTable.CharacterAccessoryTransformData>("CharacterAccessoryTransform", "vk_character_accessory_transform.json")
{
    public sealed class CharacterAccessoryTransformData
    {
        /// <summary>0 if the row is for two accessories that a character wears together.</summary>
        [RowOf<ModelsTable>] public int ModelID { get; init; }
        [RowOf<CharacterPartTable>] public int ItemID { get; init; }
        /// <summary>x, y and z with commas between them. The rotation, in degrees, and the scale have the same form.</summary>
        public string Position { get; init; } = "";
        public string Rotation { get; init; } = "";
        public string Scale { get; init; } = "";
        /// <summary>The bone to which the accessory is attached; 0 for its own.</summary>
        public int TargetBone { get; init; }
        /// <summary>The second accessory, if the row is for two.</summary>
        [RowOf<CharacterPartTable>] public int TargetItemID { get; init; }
    }
}
