using Kiv.Tables.Characters;
using static Kiv.Client.Figures.JOVMeshCharacter;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Figures;

/// <summary>One thing that a character can wear, such as a head, a body or a hat. Its mesh is loaded when a character puts it on.</summary>
public sealed record ItemResource(CharacterPartTable.CharacterPartData Row, EPartsEquipRegion PartType)
{
    /// <summary>The region for weapons in Monster Mode. The table of items doesn't have this region.</summary>
    public const EPartsEquipRegion MM_WEAPON = (EPartsEquipRegion)101;

    /// <summary>
    /// A placeholder in the file names of the table, which is replaced by the name of the character's model. So the same hood can have a
    /// version for each face.
    /// </summary>
    public const string ModelName = "{model}";

    public int ItemID => Row.ItemID;

    public bool IsAccessory => Bone != EBoneType.kNone;

    /// <summary>The bone to which the item is attached, unless its template or the table of placements names another one.</summary>
    public EBoneType Bone => PartType switch
    {
        EPartsEquipRegion.kHeadTop => EBoneType.kHeadTop,
        EPartsEquipRegion.kHeadFront => EBoneType.kHeadFront,
        EPartsEquipRegion.kBodyRear => EBoneType.kBodyrear,
        EPartsEquipRegion.kEffect => EBoneType.kHeadtopEffect,
        EPartsEquipRegion.kProps => EBoneType.kLeftHand,
        MM_WEAPON => EBoneType.kRightHand,
        _ => EBoneType.kNone,
    };

    public string PartsFolder => IsAccessory ? $"{Row.RootPath}/Accessories/Parts/" : MeshKind.Character.PartsOf(Row.RootPath);

    /// <summary>The template with the moving or sparkling parts of an accessory. An accessory without such parts has no template.</summary>
    public string TemplatePath => $"{Row.RootPath}/Accessories/Template/{Row.FileName}";

    public IEnumerable<string> AdditionalObjectPaths =>
        Row.AdditionalObject.Split(';').Where(AnimationData.IsPresent).Select(name => $"{Row.RootPath}/Characters/Parts/Templates/{name}");

    internal Decal? Decal => DecalOf(Row.DecalTexturePath, Row.DecalPosition, Row.DecalScale);

    /// <summary>A second picture, which is only printed together with the first one.</summary>
    internal Decal? Decal2 => Decal == null ? null : DecalOf(Row.Decal2TexturePath, Row.Decal2Position, Row.Decal2Scale);

    /// <summary>Returns null if characters don't show this type of item.</summary>
    public static ItemResource? Of(CharacterPartTable.CharacterPartData row) => row.PartType switch
    {
        "head" => new(row, EPartsEquipRegion.kHead),
        "body" => new(row, EPartsEquipRegion.kBody),
        "headtop" => new(row, EPartsEquipRegion.kHeadTop),
        "headfront" => new(row, EPartsEquipRegion.kHeadFront),
        "bodyrear" => new(row, EPartsEquipRegion.kBodyRear),
        "effect" => new(row, EPartsEquipRegion.kEffect),
        "props" => new(row, EPartsEquipRegion.kProps),
        "mmweapon" => new(row, MM_WEAPON),
        _ => null,
    };

    private static Decal? DecalOf(string path, string middle, float size) =>
        AnimationData.IsPresent(path) && size > 0 && Host.Current.Resources.Exists(path)
            ? new(path, JOVMeshCreator.ConvertStringToVector2(middle), size) : null;

    public MeshSegment? LoadSegment(string name, string model) =>
        AnimationData.IsPresent(name) ? MeshSegment.Load(PartsFolder, name.Replace(ModelName, model)) : null;
}
