namespace Kiv.Simulation.Projectiles;

/// <summary>Something that a skill has placed on the board for some time.</summary>
public abstract class SkillTileObject : TileObjectBase, IUpdatableTileObject
{
    private readonly SkillObjectTable.SkillObjectData? _row;

    protected SkillTileObject(UIDProvider provider, in StProjectileOrObjectParam param)
        : base(provider, param.UID, UIDBase.SkillObject)
    {
        ObjectId = param.SkillData.ObjectID;
        InvokedSkillId = param.SkillData.ID;
        IsValidUID = param.UID != INVALID_UID;
        Owner = param.Owner;
        CurIndex = param.CurrentIndex;
        _row = SkillObjectTable.GetTableRow(ObjectId);
        HP = _row?.HP ?? 1;
        SelfBitFlag = _row?.SelfBitFlag ?? 0;
        PenetrateBitFlag = _row?.PenetrateBitFlag ?? 0;
    }

    public int ObjectId { get; }

    public int InvokedSkillId { get; }

    /// <summary>Whether the UID comes from the judge, so that the server can refer to the object by it.</summary>
    public bool IsValidUID { get; }

    public Player Owner { get; }

    /// <summary>One use of a skill can create several objects. This is the index of the object among them.</summary>
    public int CurIndex { get; }

    /// <summary>How many seconds are left until the object disappears.</summary>
    public float LeftTime { get; set; }

    public string TemplatePath => _row?.ResourcePath ?? "";

    protected SkillTable.SkillData? TriggerSkill => SkillTable.GetTableRow(_row?.TriggerSkillId ?? 0);

    public override string? GetCreateSoundClipName() => _row?.SpawnSound;

    public override string? GetDestorySoundClipName() => _row?.DisposeSound;

    /// <summary>Water either removes these objects at once or doesn't affect them, so they can't be damaged.</summary>
    public override void OnBurst(int damage)
    {
    }

    public abstract ETileUpdateResultType UpdateTileObject(GameCore core, float timeDelta);
}

/// <summary>A wall, through which nobody and nothing can pass, not even skills.</summary>
public sealed class SkillWallObject : SkillTileObject
{
    public SkillWallObject(UIDProvider provider, in StProjectileOrObjectParam param)
        : base(provider, param)
    {
        CanPlaceBubble = false;
        CanPassKickedBubble = false;
        LeftTime = param.SkillData.ObjectHoldingTime.MsToSec();
    }

    public override bool CanBlockSkillScope => LeftTime > 0;

    public override ETileUpdateResultType UpdateTileObject(GameCore core, float timeDelta)
    {
        LeftTime -= timeDelta;
        return LeftTime <= 0 ? ETileUpdateResultType.kKiVObjectExpired : ETileUpdateResultType.kSuccess;
    }
}
