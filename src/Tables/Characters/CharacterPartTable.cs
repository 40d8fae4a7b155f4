namespace Kiv.Tables.Characters;

public sealed class CharacterPartTable()
    : KeyedTable<CharacterPartTable, int, CharacterPartTable.CharacterPartData>("CharacterPart", "vk_character_part.json", row => row.ItemID)
{
    public sealed class CharacterPartData
    {
        public int ItemID { get; init; }
        public int ContentVersion { get; init; }
        /// <summary>Resource root of the part's character.</summary>
        public string RootPath { get; init; } = "";
        /// <summary>Internal name of the part (used by development tools).</summary>
        public string Name { get; init; } = "";
        /// <summary>Slot word of the part.</summary>
        public string PartType { get; init; } = "";
        /// <summary>File of the mesh part, or name of the accessory template, in the folder above.</summary>
        public string FileName { get; init; } = "";
        /// <summary>File of a first sub-mesh in the part's folder; empty or "NONE" for none.</summary>
        public string SubMeshPath { get; init; } = "";
        /// <summary>JOVMeshCharacter.EBoneType of the first sub-mesh. 0: the sub-mesh is loaded as a mesh of its own.</summary>
        public int SubMeshBone { get; init; }
        /// <summary>Whether the first sub-mesh joins the character's combined mesh.</summary>
        public bool IsSubmeshCombinable { get; init; }
        /// <summary>The same for a second sub-mesh.</summary>
        public string SubMesh2Path { get; init; } = "";
        /// <summary>The same for the second sub-mesh.</summary>
        public int SubMesh2Bone { get; init; }
        /// <summary>The same for the second sub-mesh.</summary>
        public bool IsSubmesh2Combinable { get; init; }
        /// <summary>Texture of a first decal painted on the part; empty or "NONE" for none.</summary>
        public string DecalTexturePath { get; init; } = "";
        /// <summary>Position of the first decal: two decimal numbers, x and y, separated by a comma.</summary>
        public string DecalPosition { get; init; } = "";
        /// <summary>Scale of the first decal.</summary>
        public float DecalScale { get; init; }
        /// <summary>Names of additional object templates, separated by ";".</summary>
        public string AdditionalObject { get; init; } = "";
        /// <summary>The part gives its wearer the after-image effect.</summary>
        public bool IsAfterImageEffect { get; init; }
        /// <summary>Texture of a second decal; empty or "NONE" for none.</summary>
        public string Decal2TexturePath { get; init; } = "";
        /// <summary>Position of the second decal, in the same form.</summary>
        public string Decal2Position { get; init; } = "";
        /// <summary>Scale of the second decal.</summary>
        public float Decal2Scale { get; init; }
    }
}
