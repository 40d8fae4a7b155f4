using Kiv.Tables.Characters;
using static Kiv.Client.Match.JOVMeshCharacter;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Match;

/// <summary>What a character can wear in one place: a head, a body, a hat. It holds nothing until it is put on.</summary>
public sealed record ItemResource(CharacterPartTable.CharacterPartData Row, EPartsEquipRegion PartType)
{
    /// <summary>The place of a Monster Mode weapon, which is no region of the item table.</summary>
    public const EPartsEquipRegion MM_WEAPON = (EPartsEquipRegion)101;

    /// <summary>In a file name of the part table: the name of the wearer's model. That lets one hood fit every face.</summary>
    public const string ModelName = "{model}";

    public int ItemID => Row.ItemID;

    public bool IsAccessory => Bone != EBoneType.kNone;

    /// <summary>Where it hangs unless its template or the placement table says otherwise.</summary>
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

    /// <summary>What moves or sparkles about an accessory. One that only hangs there needs none.</summary>
    public string TemplatePath => $"{Row.RootPath}/Accessories/Template/{Row.FileName}";

    public IEnumerable<string> AdditionalObjectPaths =>
        Row.AdditionalObject.Split(';').Where(AnimationData.IsPresent).Select(name => $"{Row.RootPath}/Characters/Parts/Templates/{name}");

    internal Decal? Decal => DecalOf(Row.DecalTexturePath, Row.DecalPosition, Row.DecalScale);

    internal Decal? Decal2 => DecalOf(Row.Decal2TexturePath, Row.Decal2Position, Row.Decal2Scale);

    /// <summary>Null for a row whose type is not seen on a character.</summary>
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
