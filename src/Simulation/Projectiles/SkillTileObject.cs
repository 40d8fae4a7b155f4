namespace Kiv.Simulation.Projectiles;

/// <summary>Something that a skill has put on the board for a time.</summary>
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

    /// <summary>The judge has named it, so a server can refer to it by its UID.</summary>
    public bool IsValidUID { get; }

    public Player Owner { get; }

    /// <summary>Its place among the objects of one use of the skill.</summary>
    public int CurIndex { get; }

    /// <summary>Seconds that it still stands.</summary>
    public float LeftTime { get; set; }

    public string TemplatePath => _row?.ResourcePath ?? "";

    protected SkillTable.SkillData? TriggerSkill => SkillTable.GetTableRow(_row?.TriggerSkillId ?? 0);

    public override string? GetCreateSoundClipName() => _row?.SpawnSound;

    public override string? GetDestorySoundClipName() => _row?.DisposeSound;

    /// <summary>Water takes it away or leaves it as it is.</summary>
    public override void OnBurst(int damage)
    {
    }

    public abstract ETileUpdateResultType UpdateTileObject(GameCore core, float timeDelta);
}

/// <summary>Stops everybody and everything, skills too.</summary>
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
