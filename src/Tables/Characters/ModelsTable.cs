using System.Text.Json.Serialization;

namespace Kiv.Tables.Characters;

public sealed class ModelsTable()
    : KeyedTable<ModelsTable, int, ModelsTable.ModelsData>("Models", "vk_models.json", row => row.ModelID)
{
    protected override void OnRowsReplaced()
    {
        foreach (var row in Rows)
            row.AnimationTablePathDataList = ReadAnimations("Tables/Json/" + row.AnimationTablePath);
    }

    private IReadOnlyList<AnimationTablePathData> ReadAnimations(string path)
    {
        IReadOnlyList<AnimationTablePathData> rows = [];
        try
        {
            if (DataTableLoader.Instance.Texts.Read(path) is { } text)
                TableJson.ReadRows<AnimationTablePathData>(text, onlyWhole: false, read => rows = read);
        }
        catch (TableException error)
        {
            AddFault(new TableFault(path, error.Line, error.Message));
        }
        return rows;
    }

    public sealed class ModelsData
    {
        public int ModelID { get; init; }
        public string Name { get; init; } = "";
        public string RootPath { get; init; } = "";
        /// <summary>Whose states the animations name: 1 character, 2 vehicle, 3 and 5 monster, 4 pet.</summary>
        public int StateType { get; init; }
        public string BonePath { get; init; } = "";
        /// <summary>A further text among the tables.</summary>
        public string AnimationTablePath { get; init; } = "";
        /// <summary>Pixels.</summary>
        public int FaceTextureSizeX { get; init; }
        public int FaceTextureSizeY { get; init; }
        [RowOf<CharacterPartTable>] public int HeadID { get; init; }
        [RowOf<CharacterPartTable>] public int BodyID { get; init; }
        /// <summary>The mesh of pets, vehicles and monsters.</summary>
        public string SubData1 { get; init; } = "";
        /// <summary>Its second, animated part; NONE for none.</summary>
        public string SubData2 { get; init; } = "";
        public string AdditionalObject { get; init; } = "";
        /// <summary>x, y and z, separated by commas; likewise for the shadows.</summary>
        public string SkinningScale { get; init; } = "";
        /// <summary>From here on, bones of the skeleton that things hang on.</summary>
        public string BoneBodyrear { get; init; } = "";
        public string BoneTail { get; init; } = "";
        public string BoneHeadFront { get; init; } = "";
        public string BoneHeadTop { get; init; } = "";
        public string BoneFxBg { get; init; } = "";
        public string BoneHeadtopEffect { get; init; } = "";
        public string BoneBodyfx { get; init; } = "";
        public string BoneShadowPoint { get; init; } = "";
        public string BonePelvis { get; init; } = "";
        public string BoneLeftHand { get; init; } = "";
        public string BoneRIghtHand { get; init; } = "";
        public string BoneDummyHeadtop { get; init; } = "";
        public string BoneSeat { get; init; } = "";
        public string BoneDummyForFx { get; init; } = "";
        public string BoneShotPoint { get; init; } = "";
        [JsonPropertyName("UI_Shadow_Pos")] public string UIShadowPos { get; init; } = "";
        [JsonPropertyName("UI_Shadow_Scale")] public string UIShadowScale { get; init; } = "";
        [JsonPropertyName("Ingame_Shadow_Pos")] public string IngameShadowPos { get; init; } = "";
        [JsonPropertyName("Ingame_Shadow_Scale")] public string IngameShadowScale { get; init; } = "";

        /// <summary>The rows of the text that <see cref="AnimationTablePath"/> names, in file order.</summary>
        [JsonIgnore] public IReadOnlyList<AnimationTablePathData> AnimationTablePathDataList { get; internal set; } = [];
    }

    /// <summary>One group of clips of an animation state; a state may have several.</summary>
    public sealed class AnimationTablePathData
    {
        /// <summary>Rows with the same state add further clips to it.</summary>
        public int StateID { get; init; }
        public string StateName { get; init; } = "";
        /// <summary>A clip played once; the loop follows. Empty or NONE when there is none.</summary>
        public string Start { get; init; } = "";
        /// <summary>Moves of the face's texture such as "0.5(64,0);": seconds, then pixels.</summary>
        [JsonPropertyName("Start_FaceUV")] public string StartFaceUV { get; init; } = "";
        public string Loop { get; init; } = "";
        [JsonPropertyName("Loop_FaceUV")] public string LoopFaceUV { get; init; } = "";
        /// <summary>Clips that may take the place of the loop.</summary>
        public string Random0 { get; init; } = "";
        public string Random1 { get; init; } = "";
        public string Random2 { get; init; } = "";
        public string Random3 { get; init; } = "";
        public string Random4 { get; init; } = "";
        public string Random5 { get; init; } = "";
        [JsonPropertyName("Random0_FaceUV")] public string Random0FaceUV { get; init; } = "";
        [JsonPropertyName("Random1_FaceUV")] public string Random1FaceUV { get; init; } = "";
        [JsonPropertyName("Random2_FaceUV")] public string Random2FaceUV { get; init; } = "";
        [JsonPropertyName("Random3_FaceUV")] public string Random3FaceUV { get; init; } = "";
        [JsonPropertyName("Random4_FaceUV")] public string Random4FaceUV { get; init; } = "";
        [JsonPropertyName("Random5_FaceUV")] public string Random5FaceUV { get; init; } = "";
    }
}
