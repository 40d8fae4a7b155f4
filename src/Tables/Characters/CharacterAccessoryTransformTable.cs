namespace Kiv.Tables.Characters;

public sealed class CharacterAccessoryTransformTable()
    : ListTable<CharacterAccessoryTransformTable,
        CharacterAccessoryTransformTable.CharacterAccessoryTransformData>("CharacterAccessoryTransform", "vk_character_accessory_transform.json")
{
    public sealed class CharacterAccessoryTransformData
    {
        /// <summary>0 when the row is for two accessories worn together.</summary>
        [RowOf<ModelsTable>] public int ModelID { get; init; }
        [RowOf<CharacterPartTable>] public int ItemID { get; init; }
        /// <summary>x, y and z, separated by commas; likewise for rotation, in degrees, and scale.</summary>
        public string Position { get; init; } = "";
        public string Rotation { get; init; } = "";
        public string Scale { get; init; } = "";
        /// <summary>0 keeps the accessory's own bone.</summary>
        public int TargetBone { get; init; }
        /// <summary>The other accessory of a pair.</summary>
        [RowOf<CharacterPartTable>] public int TargetItemID { get; init; }
    }
}
