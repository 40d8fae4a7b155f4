namespace Kiv.Simulation.Bubbles;

public sealed partial class Bubble
{
    /// <summary>How many cells a second a kicked bubble slides.</summary>
    public const float KickSpeed = 18;

    public static Bubble Create(UIDProvider provider, in StNewBubble config)
    {
        var skill = config.BubbleItemId > 0 ? SkillTable.GetTableRow(config.BubbleItemId) : null;
        return new Bubble(provider, config.RemoteUID)
        {
            Coordinate = config.Coordinate,
            BubbleItemId = config.BubbleItemId,
            Power = config.Power,
            CreatedTimestamp = config.CreatedTimestamp,
            OwnerUID = config.OwnerUID,
            ExpireGameTime = config.ExpireGameTime,
            ExplodeTimestamp = InGameConfigExtension.SecToMs(config.ExpireGameTime),
            Team = config.Team,
            ObjectId = skill?.ObjectID ?? 0,
            IsRemote = skill?.RemoteActive ?? false,
            BuffActivatorList = skill == null ? null : [],
        };
    }

    public float GetRemainTime(IGameWorld world) => Math.Max(0, ExpireGameTime - world.CurrentTime);

    public bool CheckExpired(IGameWorld world) => FloatUtil.LTE(ExpireGameTime, world.CurrentTime);

    public float GetKickingCompleteTimeLeft(IGameWorld world) =>
        Math.Max(0, KickingExpiresGameTime - world.CurrentTime);

    /// <summary>Whether the bubble is still sliding from a kick.</summary>
    public bool CheckKicked(IGameWorld world) => FloatUtil.GT(KickingExpiresGameTime, world.CurrentTime);

    public bool CheckCanExplode(IGameWorld world) =>
        (!IsRemote || HasRemoteExplodeTriggered || IsLit) && !CheckKicked(world);

    /// <summary>Makes the bubble slide over this many cells. If it is already sliding, it never stops earlier than it would have.</summary>
    public void ApplyKick(int distance, IGameWorld world) =>
        KickingExpiresGameTime = Math.Max(KickingExpiresGameTime, world.CurrentTime + distance / KickSpeed);

    /// <summary>Restarts the fuse. A remote bubble that has neither a fuse nor been set off still waits for its owner.</summary>
    public void ExpireAfterInSec(IGameWorld world, float after)
    {
        ExpireGameTime = world.CurrentTime + (IsRemote && !IsLit && !HasRemoteExplodeTriggered ? GameCore.RemoteFuse : after);
        ExplodeTimestamp = InGameConfigExtension.SecToMs(ExpireGameTime);
    }

    public void ExplodeNextFrame()
    {
        ExpireGameTime = 0;
        HasRemoteExplodeTriggered = true;
    }

    /// <summary>Gives a remote bubble the usual fuse, because its owner can't set it off any more.</summary>
    public void LightFuse(GameCore core)
    {
        IsLit = true;
        ExpireAfterInSec(core, core.GetBubbleExplodeTime());
    }

    public ETileUpdateResultType UpdateTileObject(GameCore core, float timeDelta) =>
        BeingThrownState ? ETileUpdateResultType.kSuccess : core.DetermineBubbleExplode(this);

    /// <summary>Called when the bubble has burst. If it was a remote bubble, the cooldown of its skill starts now.</summary>
    public void SetExploded(IGameWorld world)
    {
        if (!world.CanProcessSkill || BuffActivatorList == null || !IsRemote)
            return;
        if (world.GetPlayerByUID(OwnerUID) is not { } owner)
            return;
        int skillId = owner.GetInitialSkillId(BubbleItemId);
        owner.ApplySkillCooltimeExpires(skillId, (world.CurrentTimestamp + owner.GetCoolTimeMs(skillId)).MsToSec());
    }
}
