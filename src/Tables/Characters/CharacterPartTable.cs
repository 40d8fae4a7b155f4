namespace Kiv.Tables.Characters;

public sealed class CharacterPartTable()
    : KeyedTable<CharacterPartTable, int, CharacterPartTable.CharacterPartData>("CharacterPart", "vk_character_part.json", row => row.ItemID)
{
    public sealed class CharacterPartData
    {
        public int ItemID { get; init; }
        public int ContentVersion { get; init; }
        public string RootPath { get; init; } = "";
        public string Name { get; init; } = "";
        /// <summary>head, body, headtop, headfront, bodyrear, effect, props or mmweapon.</summary>
        public string PartType { get; init; } = "";
        public string FileName { get; init; } = "";
        /// <summary>Empty or NONE when there is none; likewise for all paths below.</summary>
        public string SubMeshPath { get; init; } = "";
        /// <summary>The bone the mesh hangs on; 0 makes it a mesh of its own.</summary>
        public int SubMeshBone { get; init; }
        public bool IsSubmeshCombinable { get; init; }
        public string SubMesh2Path { get; init; } = "";
        public int SubMesh2Bone { get; init; }
        public bool IsSubmesh2Combinable { get; init; }
        /// <summary>A picture printed on the front of the item's meshes.</summary>
        public string DecalTexturePath { get; init; } = "";
        /// <summary>Where its middle lies, as shares of the figure: x to its right and y, separated by a comma.</summary>
        public string DecalPosition { get; init; } = "";
        /// <summary>Its width, as a share of the figure.</summary>
        public float DecalScale { get; init; }
        /// <summary>Templates, separated by semicolons.</summary>
        public string AdditionalObject { get; init; } = "";
        public bool IsAfterImageEffect { get; init; }
        public string Decal2TexturePath { get; init; } = "";
        public string Decal2Position { get; init; } = "";
        public float Decal2Scale { get; init; }
    }
}
