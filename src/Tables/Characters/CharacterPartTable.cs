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
        /// <summary>One of head, body, headtop, headfront, bodyrear, effect, props and mmweapon.</summary>
        public string PartType { get; init; } = "";
        public string FileName { get; init; } = "";
        /// <summary>Empty or NONE if there is none. This is also true for all paths below.</summary>
        public string SubMeshPath { get; init; } = "";
        /// <summary>The bone to which the mesh is attached. With 0, it is a separate mesh.</summary>
        public int SubMeshBone { get; init; }
        /// <summary>Not used, because sub-meshes are always drawn on their own.</summary>
        public bool IsSubmeshCombinable { get; init; }
        public string SubMesh2Path { get; init; } = "";
        public int SubMesh2Bone { get; init; }
        /// <summary>Not used, either.</summary>
        public bool IsSubmesh2Combinable { get; init; }
        /// <summary>A picture on the front of the item.</summary>
        public string DecalTexturePath { get; init; } = "";
        /// <summary>
        /// Where the middle of the picture is, as x and y with a comma between them. Both are shares of the figure's size.
        /// </summary>
        public string DecalPosition { get; init; } = "";
        /// <summary>The width of the picture, as a share of the figure's width.</summary>
        public float DecalScale { get; init; }
        /// <summary>The paths of templates, with semicolons between them.</summary>
        public string AdditionalObject { get; init; } = "";
        public bool IsAfterImageEffect { get; init; }
        /// <summary>Whether this hat has the colour of its wearer's team, because it covers the whole crown, which shows that colour.</summary>
        public bool TakesTeam { get; init; }
        public string Decal2TexturePath { get; init; } = "";
        public string Decal2Position { get; init; } = "";
        public float Decal2Scale { get; init; }
    }
}
