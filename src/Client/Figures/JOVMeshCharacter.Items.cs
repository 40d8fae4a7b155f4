using Kiv.Engine.Drawing;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Figures;

public sealed partial class JOVMeshCharacter
{
    private readonly Dictionary<EPartsEquipRegion, ItemResource> _defaults = [];
    private readonly Dictionary<EPartsEquipRegion, WornItem> _items = [];

    /// <summary>The texture with the character's own faces. It is also used for a head costume that has no faces of its own.</summary>
    private Texture? _ownFace;
    private Texture? _paintedFace;

    /// <summary>Increases each time the character puts something on or takes something off.</summary>
    public int ConfigAlterSequence { get; private set; }

    /// <summary>The ids of everything that the character wears, except its own head and body.</summary>
    public IEnumerable<int> ItemIdentifiers => GetItemList().Except(_defaults.Values.Select(item => item.ItemID));

    public List<int> GetItemList() => [.. _items.Values.Select(item => item.Resource.ItemID)];

    /// <summary>Returns the id of the item in this region, or 0.</summary>
    public int GetItem(EPartsEquipRegion region) => _items.GetValueOrDefault(region)?.Resource.ItemID ?? 0;

    /// <summary>
    /// Puts an item on and replaces the previous one. Returns false and changes nothing if the item doesn't fit the character.
    /// </summary>
    public bool AddItem(ItemResource? item)
    {
        if (item == null)
            return false;
        if (GetItem(item.PartType) != item.ItemID)
        {
            if (PutOn(item) is not { } worn)
                return false;
            if (_items.TryGetValue(item.PartType, out var before))
                before.Objects.ForEach(Detach);
            _items[item.PartType] = worn;
            OnDressed(item.PartType);
        }
        ConfigAlterSequence++;
        return true;
    }

    /// <summary>Takes an item off. The character's own head or body replaces a costume.</summary>
    public bool RemoveItem(EPartsEquipRegion region)
    {
        if (!_items.Remove(region, out var worn))
            return false;
        worn.Objects.ForEach(Detach);
        if (_defaults.TryGetValue(region, out var own) && PutOn(own) is { } item)
            _items[region] = item;
        OnDressed(region);
        ConfigAlterSequence++;
        return true;
    }

    /// <summary>Stops the movement and the particles of everything that the character wears.</summary>
    public void PauseAnimationsOfAccessory()
    {
        foreach (var attached in Attached)
            attached.PauseActing();
    }

    public void RestartAniamtionsOfAccessory()
    {
        foreach (var attached in Attached)
            attached.RestartActing();
    }

    /// <summary>Replaces the sheet from which the character takes its faces. The next change of its head brings the usual faces back.</summary>
    public void SetFaceTexture(Texture sheet)
    {
        _paintedFace = sheet;
        MarkStale();
    }

    internal void SetDefaultMeshSegment(ItemResource item)
    {
        _defaults[item.PartType] = item;
        AddItem(item);
    }

    protected override Texture? FaceTexture => _paintedFace ?? _items.GetValueOrDefault(EPartsEquipRegion.kHead)?.Segment?.Texture ?? _ownFace;

    private protected override IEnumerable<MeshPart> GetParts(bool fine)
    {
        var covered = _items.Values.Where(item => item.Resource.IsAccessory).Select(item => item.Bone).ToHashSet();
        foreach (var item in _items.Values.OrderBy(item => item.Resource.PartType))
        {
            if (item.Segment == null)
                continue;
            var part = new MeshPart(item.Segment.Of(fine)) { Decal = item.Resource.Decal, Decal2 = item.Resource.Decal2 };
            yield return item.Resource.IsAccessory
                ? part with { Bone = BoneNameOf((int)item.Bone), Placement = item.Placement, Prefix = item.JointPrefix, Joints = item.Accessory?.JointNames }
                : part;
            foreach (var (segment, bone) in item.SubMeshes)
                if (!covered.Contains(bone))
                    yield return bone == EBoneType.kNone ? new MeshPart(segment.Of(fine)) : part with { Mesh = segment.Of(fine) };
        }
    }

    private protected override void ForgetParts()
    {
        foreach (var (region, item) in _items.ToArray())
            _items[region] = item with { Segment = null, SubMeshes = [] };
    }

    private WornItem? PutOn(ItemResource item)
    {
        var segment = item.LoadSegment(item.Row.FileName, ModelName);
        var worn = item.IsAccessory ? Hang(item, segment) : segment == null ? null : new WornItem(item, segment, [.. SubMeshesOf(item)]);
        if (worn == null)
            return null;
        if (item.PartType == EPartsEquipRegion.kHead)
            (_ownFace, _paintedFace) = (_ownFace ?? segment!.Texture, null);
        foreach (var path in item.AdditionalObjectPaths)
            if (MeshTemplates.Create<JOVAdditionalObject>(path, Object) is { } additional)
                worn.Objects.Add(additional);
        worn.Objects.ForEach(Attach);
        worn.Accessory?.SetAnimatorTrigger(TriggerOf(MeshAnimator.CurrentState));
        return worn;
    }

    private WornItem? Hang(ItemResource item, MeshSegment? segment)
    {
        var accessory = MeshTemplates.Create<JOVMeshAccessory>(item.TemplatePath, Object);
        var bone = new[] { JOVMeshCreator.GetPlacement(ModelID, item.ItemID, GetItemList()).Bone, accessory?.ParentBone ?? EBoneType.kNone, item.Bone }
            .First(bone => bone != EBoneType.kNone);
        if (BoneNameOf((int)bone) is not { } name || segment == null && accessory == null)
        {
            accessory?.Object.Destroy();
            return null;
        }
        var worn = new WornItem(item, segment, []) { Accessory = accessory, Bone = bone };
        if (accessory != null)
        {
            accessory.Initialize(item.ItemID, name, worn.JointPrefix);
            worn.Objects.Add(accessory);
        }
        return worn;
    }

    private IEnumerable<(MeshSegment, EBoneType)> SubMeshesOf(ItemResource item)
    {
        foreach (var (name, bone) in new[] { (item.Row.SubMeshPath, item.Row.SubMeshBone), (item.Row.SubMesh2Path, item.Row.SubMesh2Bone) })
            if (item.LoadSegment(name, ModelName) is { } segment)
                yield return (segment, (EBoneType)bone);
    }

    private void OnDressed(EPartsEquipRegion changed)
    {
        // Hats and glasses can sit on another bone when a hood covers the hair.
        if (changed == EPartsEquipRegion.kHead)
            foreach (var region in new[] { EPartsEquipRegion.kHeadTop, EPartsEquipRegion.kHeadFront })
                if (_items.TryGetValue(region, out var before) && PutOn(before.Resource) is { } again)
                {
                    before.Objects.ForEach(Detach);
                    _items[region] = again;
                }
        var worn = GetItemList();
        foreach (var item in _items.Values.Where(item => item.Resource.IsAccessory))
        {
            item.Placement = JOVMeshCreator.GetPlacement(ModelID, item.Resource.ItemID, worn).Placement;
            item.Accessory?.Placement = item.Placement;
        }
        MarkStale();
        _isTrailStale = true;
    }

    /// <summary>Returns the name of a state without the leading "k".</summary>
    private static string TriggerOf(int state) => Enum.GetName((EState)state)?[1..] ?? "";

    private void TriggerAccessories(int previous, int current)
    {
        var trigger = TriggerOf(current);
        foreach (var item in _items.Values)
            item.Accessory?.SetAnimatorTrigger(trigger);
    }
}
