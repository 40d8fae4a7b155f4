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
        /// <summary>Name of the model.</summary>
        public string Name { get; init; } = "";
        /// <summary>Resource root of the model.</summary>
        public string RootPath { get; init; } = "";
        /// <summary>Which state enumeration names the model's animation states.</summary>
        public int StateType { get; init; }
        /// <summary>Resource path of the model's skeleton template.</summary>
        public string BonePath { get; init; } = "";
        /// <summary>Name of the model's nested animation table file, a text resource under "Tables/Json/".</summary>
        public string AnimationTablePath { get; init; } = "";
        /// <summary>Width in pixels of the face texture; divisor of the x offsets in face-UV keyframes.</summary>
        public int FaceTextureSizeX { get; init; }
        /// <summary>Height in pixels of the face texture; divisor of the y offsets in face-UV keyframes.</summary>
        public int FaceTextureSizeY { get; init; }
        /// <summary>Characters: item id (a CharacterPartTable key) of the default head part.</summary>
        [RowOf<CharacterPartTable>] public int HeadID { get; init; }
        /// <summary>Characters: item id (a CharacterPartTable key) of the default body part.</summary>
        [RowOf<CharacterPartTable>] public int BodyID { get; init; }
        /// <summary>Pets, vehicles and monsters: file name of the main mesh part under the kind's "Parts/" folder.</summary>
        public string SubData1 { get; init; } = "";
        /// <summary>Pets, vehicles and monsters: file name of a second, texture-animated mesh part; "NONE" for none.</summary>
        public string SubData2 { get; init; } = "";
        /// <summary>Pets, vehicles and monsters: name of an additional object template attached to a bone; "NONE" for none.</summary>
        public string AdditionalObject { get; init; } = "";
        /// <summary>Scale of the skinned model as vector text.</summary>
        public string SkinningScale { get; init; } = "";
        /// <summary>Fifteen bone-name columns: the name of the skeleton bone that serves as an attachment point.</summary>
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
        /// <summary>Position of the shadow shown in UI scenes, vector text (characters and pets).</summary>
        [JsonPropertyName("UI_Shadow_Pos")] public string UIShadowPos { get; init; } = "";
        /// <summary>Scale of that shadow, vector text.</summary>
        [JsonPropertyName("UI_Shadow_Scale")] public string UIShadowScale { get; init; } = "";
        /// <summary>Position of the in-match shadow, vector text (all kinds).</summary>
        [JsonPropertyName("Ingame_Shadow_Pos")] public string IngameShadowPos { get; init; } = "";
        /// <summary>Scale of that shadow, vector text.</summary>
        [JsonPropertyName("Ingame_Shadow_Scale")] public string IngameShadowScale { get; init; } = "";

        /// <summary>The rows of the text that <see cref="AnimationTablePath"/> names, in file order.</summary>
        [JsonIgnore] public IReadOnlyList<AnimationTablePathData> AnimationTablePathDataList { get; internal set; } = [];
    }

    /// <summary>One group of clips of an animation state; a state may have several.</summary>
    public sealed class AnimationTablePathData
    {
        /// <summary>Animation state: a value of the enumeration chosen by the model's StateType.</summary>
        public int StateID { get; init; }
        /// <summary>A label for the authors; the state's name is taken from the enumeration, not from this column.</summary>
        public string StateName { get; init; } = "";
        /// <summary>Resource path of a clip played once when the state begins; the clip's name is the text after the last '/'.</summary>
        public string Start { get; init; } = "";
        /// <summary>Face-UV keyframes of the Start clip.</summary>
        [JsonPropertyName("Start_FaceUV")] public string StartFaceUV { get; init; } = "";
        /// <summary>Resource path of the clip that loops while the state lasts.</summary>
        public string Loop { get; init; } = "";
        /// <summary>Face-UV keyframes of the Loop clip.</summary>
        [JsonPropertyName("Loop_FaceUV")] public string LoopFaceUV { get; init; } = "";
        /// <summary>Up to six alternative clips that the animator may play in place of the loop clip.</summary>
        public string Random0 { get; init; } = "";
        public string Random1 { get; init; } = "";
        public string Random2 { get; init; } = "";
        public string Random3 { get; init; } = "";
        public string Random4 { get; init; } = "";
        public string Random5 { get; init; } = "";
        /// <summary>Face-UV keyframes of each alternative clip.</summary>
        [JsonPropertyName("Random0_FaceUV")] public string Random0FaceUV { get; init; } = "";
        [JsonPropertyName("Random1_FaceUV")] public string Random1FaceUV { get; init; } = "";
        [JsonPropertyName("Random2_FaceUV")] public string Random2FaceUV { get; init; } = "";
        [JsonPropertyName("Random3_FaceUV")] public string Random3FaceUV { get; init; } = "";
        [JsonPropertyName("Random4_FaceUV")] public string Random4FaceUV { get; init; } = "";
        [JsonPropertyName("Random5_FaceUV")] public string Random5FaceUV { get; init; } = "";
    }
}
