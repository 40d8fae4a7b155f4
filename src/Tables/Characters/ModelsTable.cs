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

    public enum EStateType { kNone, kCharacter, kVehicle, kGgomul, kPet, kMonster }

    public sealed class ModelsData
    {
        public int ModelID { get; init; }
        public string Name { get; init; } = "";
        public string RootPath { get; init; } = "";
        /// <summary>The kind of model. The names of its animation states depend on it.</summary>
        [ValueOf<EStateType>] public int StateType { get; init; }
        /// <summary>Not used, because every mesh has its own bones.</summary>
        public string BonePath { get; init; } = "";
        /// <summary>The path of another table, which has the animations of this model.</summary>
        public string AnimationTablePath { get; init; } = "";
        /// <summary>In pixels.</summary>
        public int FaceTextureSizeX { get; init; }
        public int FaceTextureSizeY { get; init; }
        [RowOf<CharacterPartTable>] public int HeadID { get; init; }
        [RowOf<CharacterPartTable>] public int BodyID { get; init; }
        /// <summary>The mesh of pets, vehicles and monsters.</summary>
        public string SubData1 { get; init; } = "";
        /// <summary>A second, animated part of the mesh; NONE if there isn't one.</summary>
        public string SubData2 { get; init; } = "";
        public string AdditionalObject { get; init; } = "";
        /// <summary>x, y and z with commas between them. The columns for the shadow have the same form.</summary>
        public string SkinningScale { get; init; } = "";
        /// <summary>This column and the following ones name the bones to which things can be attached.</summary>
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

        /// <summary>The rows of the table at <see cref="AnimationTablePath"/>, in the order of the file.</summary>
        [JsonIgnore] public IReadOnlyList<AnimationTablePathData> AnimationTablePathDataList { get; internal set; } = [];
    }

    /// <summary>Some animation clips of a state. A state can have several such rows.</summary>
    public sealed class AnimationTablePathData
    {
        /// <summary>If several rows have the same state, all their clips belong to it.</summary>
        public int StateID { get; init; }
        public string StateName { get; init; } = "";
        /// <summary>A clip that plays once before the clip that repeats. Empty or NONE if there is none.</summary>
        public string Start { get; init; } = "";
        /// <summary>How the texture of the face moves. "0.5(64,0);" means: after 0.5 seconds, by 64 pixels to the side.</summary>
        [JsonPropertyName("Start_FaceUV")] public string StartFaceUV { get; init; } = "";
        public string Loop { get; init; } = "";
        [JsonPropertyName("Loop_FaceUV")] public string LoopFaceUV { get; init; } = "";
        /// <summary>A clip that can sometimes play instead of the one that repeats.</summary>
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
