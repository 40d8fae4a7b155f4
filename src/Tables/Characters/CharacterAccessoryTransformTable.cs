namespace Kiv.Tables.Characters;

public sealed class CharacterAccessoryTransformTable()
    : ListTable<CharacterAccessoryTransformTable, CharacterAccessoryTransformTable.CharacterAccessoryTransformData>("CharacterAccessoryTransform", "vk_character_accessory_transform.json")
{
    public sealed class CharacterAccessoryTransformData
    {
        /// <summary>Model for which the row places accessory ItemID; 0 marks a row for a pair of items instead.</summary>
        [RowOf<ModelsTable>] public int ModelID { get; init; }
        /// <summary>The accessory placed.</summary>
        [RowOf<CharacterPartTable>] public int ItemID { get; init; }
        /// <summary>Local position: three decimal numbers, x, y and z, separated by commas.</summary>
        public string Position { get; init; } = "";
        /// <summary>Rotation as Euler angles in degrees, in the same form.</summary>
        public string Rotation { get; init; } = "";
        /// <summary>Local scale, in the same form.</summary>
        public string Scale { get; init; } = "";
        /// <summary>JOVMeshCharacter.EBoneType to which the accessory is attached on that model; 0 keeps the accessory's own bone.</summary>
        public int TargetBone { get; init; }
        /// <summary>For a pair row (ModelID 0): the other item; while it is worn too, accessory ItemID takes this row's placement instead of its placement for the model.</summary>
        [RowOf<CharacterPartTable>] public int TargetItemID { get; init; }
    }
}
