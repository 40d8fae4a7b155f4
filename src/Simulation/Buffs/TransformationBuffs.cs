/*
 * Turns buffs that change a player's form or look into view tasks, events and skill casts. A task
 * typically starts its effect in OnBeginAbnormality and undoes it in OnEndAbnormality, while
 * Update polls the player and reports through its EAbnormalityResult whether the buff should end
 * early. Several steps that affect the match, such as explosions and skill changes, run only where
 * CanProcessSkill is true, whereas view tasks are pushed without that check. Some tasks work in
 * pairs: one buff type carries the effect and another, such as kEndCamouflageToBlock or
 * kEndRainCloud, brings it to an end.
 */
namespace Kiv.Simulation.Buffs;

/// <summary>
/// Makes the player a giant, who sets off bubbles by walking into them. A full giant, unlike a minor one, also casts a
/// skill on every player they walk over.
/// </summary>
public sealed class GiantizationBuffTask(EBuffType type) : BuffTask
{
    /// <summary>
    /// An index into the row's parameters, not a scale. The parameter is a percentage, so 150 makes
    /// the player 1.5 times as large.
    /// </summary>
    private const int Scale = 0;
    /// <summary>
    /// Index 1 is read in two ways: a full giant takes it as the skill to cast, a minor giant as
    /// the length of the growth in milliseconds. A full giant keeps that length at index 2.
    /// </summary>
    private const int ContactSkill = 1;

    /// <summary>
    /// The cell for which the contact skill was last considered. It starts out invalid so that the
    /// cell where the giant first stands counts as newly entered.
    /// </summary>
    private StCellCoord _lastCoord = StCellCoord.InvalidCoord;

    public override EBuffType Type => type;

    private bool IsMinor => type == EBuffType.kMinorGiantization;

    public override void OnBeginAbnormality(Player player, float duration, uint timestamp) =>
        player.CoreLogic!.PushViewTask(new PlayerViewChangeScaleTask(
            player.UID, Param(Scale, without: 100) / 100f, Param(IsMinor ? 1 : 2, without: 100).MsToSec(), EViewEase.kLinear));

    public override void OnEndAbnormality(Player player, bool remainSameType)
    {
        base.OnEndAbnormality(player, remainSameType);
        // When a buff of the same type remains, the player has to stay large, so the scale goes
        // back to 1 only with the last one.
        if (!remainSameType)
            player.CoreLogic!.PushViewTask(new PlayerViewChangeScaleTask(player.UID, 1, 0.45f, EViewEase.kBackInOut));
    }

    public override EAbnormalityResult Update(float timeDelta, Player player)
    {
        var core = player.CoreLogic!;
        if (!core.CanProcessSkill)
            return EAbnormalityResult.kNone;
        var here = player.TargetCoord;
        // The giant's body reaches ahead of its centre, so the cell that the collider's leading
        // edge touches is tested as well. While both lie in one cell, the check below keeps the
        // bubble there from being set off twice in an update.
        var next = CellCoordUtil.CalculateNextCellCoord(player.Position, player.Toward, player.AdvanceColliderSize);
        SetOffBubble(core, player, here);
        if (next != here)
            SetOffBubble(core, player, next);
        // Bubbles are tested on every update, but the contact skill only on entering a cell.
        if (IsMinor || here == _lastCoord)
            return EAbnormalityResult.kNone;
        // Remembered before the conditions are checked, so a cell gets one chance per visit. If
        // the giant enters an empty cell and somebody joins it there later, nothing is cast until
        // the giant changes cells.
        _lastCoord = here;
        // A player can hold several buffs of this type. Only the one that FindAbnormality returns
        // casts, which keeps one step from causing several casts. The length check comes first
        // because the row may have no skill parameter.
        if (Row!.Params.Length > ContactSkill && player.FindAbnormality(type) == this && player.IsAnybodyElseHere())
            player.TryCastSkill(new StSkillCastParam(Param(ContactSkill)));
        return EAbnormalityResult.kNone;
    }

    protected override bool ActOn(in StBuffCast cast, Player target) => true;

    private static void SetOffBubble(GameCore core, Player player, StCellCoord cell)
    {
        // A cell without a tile gives null, which differs from kBurst, so it is skipped like a
        // tile that has nothing to burst.
        if (core.TileAt(cell)?.TestBurst(EDirectionType.kNone, null).Result != Tile.TileBurstTestType.kBurst)
            return;
        core.Events.SendEvent(new AdditionalExplosivesEventData(
            new ExplosionFromSkill(core, cell, player, isPiercing: false, power: 0), core.CurrentTimestamp));
    }
}

/// <summary>Makes the player look like a block of the map until they use a skill, or are stunned or silenced.</summary>
public sealed class CamouflageToBlockBuffTask : BuffTask
{
    /// <summary>
    /// Stays null unless the player's role is judged here.
    /// </summary>
    private IDisposable? _casts;
    /// <summary>
    /// Set by the event callback and acted on in the next Update, so the buff isn't ended in the
    /// middle of event handling.
    /// </summary>
    private bool _isInterrupted;
    private bool _isWarned;
    private uint _warningStart;
    private float _warningSeconds;

    public override EBuffType Type => EBuffType.kCamouflageToBlock;

    public override void OnBeginAbnormality(Player player, float duration, uint timestamp)
    {
        var core = player.CoreLogic!;
        var warning = SkillTable.GetTableRow(InvokedSkillId)?.FinalizeDurationInMs ?? 0;
        _warningSeconds = warning.MsToSec();
        // The warning fills the last part of the buff. With a timestamp of 5000, a duration of 10
        // s and a warning of 2000 ms, it starts at 5000 + 8000 = 13000. If the buff is shorter
        // than the warning, Math.Max makes it start at once.
        _warningStart = timestamp + Math.Max(0, duration - _warningSeconds).SecToMs();
        // A negative duration gives no end to count back from, so the warning is marked as already
        // given.
        _isWarned = duration < 0;
        core.PushViewTask(new PlayerViewCamouflageTask(this, player.UID, Param(0), PlayerViewCamouflageTask.ECamouflageStepType.kStart, 0));
        if (!player.Role!.IsJudgedHere)
            return;
        // The |= keeps an interruption once it is noted; a later skill that doesn't end the
        // camouflage can't clear it before Update reads it.
        _casts = core.Events.RegisterEventCallback<EffectOfSkillEventData>(effect =>
            _isInterrupted |= effect.CasterUID == player.UID && SkillTable.GetTableRow(effect.SkillId) is { EndsCamouflage: true });
    }

    public override EAbnormalityResult Update(float timeDelta, Player player)
    {
        var core = player.CoreLogic!;
        if (!_isWarned && core.CurrentTimestamp >= _warningStart)
        {
            _isWarned = true;
            // Only team-mates see the warning that the camouflage is about to end.
            if (core.MyPlayer?.Team == player.Team)
            {
                core.PushViewTask(new PlayerViewCamouflageTask(
                    this, player.UID, Param(0), PlayerViewCamouflageTask.ECamouflageStepType.kFinalizeStart, _warningSeconds));
            }
        }
        // For a server-driven role this never asks for the end, not even on a stun or silence.
        return !player.Role!.IsServerDriven && (_isInterrupted || player.HasStun || player.HasSilenceBuff)
            ? EAbnormalityResult.kForceEndAllContainer
            : EAbnormalityResult.kNone;
    }

    public override void OnEndAbnormality(Player player, bool remainSameType)
    {
        base.OnEndAbnormality(player, remainSameType);
        // Without this the callback would stay registered and keep this task alive after the buff
        // has ended.
        _casts?.Dispose();
        player.CoreLogic!.PushViewTask(new PlayerViewCamouflageTask(this, player.UID, -1, PlayerViewCamouflageTask.ECamouflageStepType.kFinalized, 0));
        if (!remainSameType)
            player.CoreLogic.Events.SendEvent(new PlayerCamouflageEndEventData(player));
    }

    protected override bool ActOn(in StBuffCast cast, Player target) => true;
}

/// <summary>Gives the player one of several camouflages, at random.</summary>
public sealed class RandomizeCamouflageToBlockBuffTask : BuffTask
{
    private static readonly int[] Camouflages = [80800, 80801, 80802];

    public override EBuffType Type => EBuffType.kRandomizeCamouflageToBlock;

    /// <summary>
    /// Needs both the right to process skills and a chain to continue; otherwise it returns false
    /// without trying a camouflage.
    /// </summary>
    protected override bool ActOn(in StBuffCast cast, Player target) =>
        cast.World.CanProcessSkill && cast.Chain != null && cast.TryChainOneOf(Camouflages, target);
}

/// <summary>
/// Ends a running camouflage as soon as this buff begins, by removing the abnormalities that
/// contain the camouflage buff. ActOn has nothing left to do.
/// </summary>
public sealed class EndCamouflageToBlockBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kEndCamouflageToBlock;

    public override void OnBeginAbnormality(Player player, float duration, uint timestamp) =>
        player.RemoveAllAbnormalitesHasBuffType(EBuffType.kCamouflageToBlock);

    protected override bool ActOn(in StBuffCast cast, Player target) => true;
}

/// <summary>Gives the player another super skill while they are a rain cloud.</summary>
public sealed class RainCloudBuffTask : BuffTask
{
    /// <summary>The rain is a part of the cloud's skill, so it isn't counted as another use of a super skill.</summary>
    public const int RainSkill = 1029015;

    public override EBuffType Type => EBuffType.kRainCloud;

    public override void OnBeginAbnormality(Player player, float duration, uint timestamp)
    {
        if (player.CoreLogic!.CanProcessSkill)
            player.CoreLogic.Events.SendEvent(new ChangePlayerSkillEventData(player, RainSkill, EInputType.kSuperSkillButton));
    }

    public override void OnEndAbnormality(Player player, bool remainSameType)
    {
        // Names the same skill and button as at the start; IsReset is what marks this as taking
        // the rain skill back.
        if (player.CoreLogic!.CanProcessSkill)
            player.CoreLogic.Events.SendEvent(new ChangePlayerSkillEventData(player, RainSkill, EInputType.kSuperSkillButton, IsReset: true));
        base.OnEndAbnormality(player, remainSameType);
    }

    public override EAbnormalityResult Update(float timeDelta, Player player)
    {
        // Both conditions must hold. An end buff that arrives before the super skill has been
        // switched to the rain has no effect until the switch is done.
        if (player.SuperSkillId != RainSkill || !player.HasEndRainCloudBuff)
            return EAbnormalityResult.kNone;
        CanRemoveAll = true;
        // The judge itself ends the cloud, but doesn't tell the clients.
        return player.CoreLogic!.CanProcessSkill ? EAbnormalityResult.kForceInvokeNextSkill : EAbnormalityResult.kForceEndAllContainer;
    }

    protected override bool ActOn(in StBuffCast cast, Player target) => true;
}

/// <summary>
/// Cancels the follow-up skills waiting in the target's abnormality containers, but only where
/// skills are processed. It reports success either way, and RainCloudBuffTask reacts to the end
/// buff in its own Update.
/// </summary>
public sealed class EndRainCloudBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kEndRainCloud;

    protected override bool ActOn(in StBuffCast cast, Player target)
    {
        if (cast.World.CanProcessSkill)
            target.CancelAllNextSkillInAbnormalityContainer(isBySilence: false);
        return true;
    }
}

/// <summary>Colours an infected player. Towards the end the colour pulses faster.</summary>
public sealed class InfectionBuffTask : BuffTask
{
    /// <summary>
    /// In seconds, like the duration it is compared with.
    /// </summary>
    private const float FasterForLast = 4;

    public override EBuffType Type => EBuffType.kInfection;

    /// <summary>
    /// The last argument is when the fast pulse begins. A buff of 10 s that starts at 5000 gives
    /// 5000 + 6000 = 11000. At 4 s or less it is null, so no such moment is passed on.
    /// </summary>
    public override void OnBeginAbnormality(Player player, float duration, uint timestamp) =>
        player.CoreLogic!.PushViewTask(new PlayerViewSetEmphasizeColorTask(
            player.UID, Param(0), Param(1, without: 1), Param(2, without: 1),
            duration > FasterForLast ? timestamp + (duration - FasterForLast).SecToMs() : null));

    public override void OnEndAbnormality(Player player, bool remainSameType)
    {
        player.CoreLogic!.PushViewTask(new PlayerViewUnsetEmphasizeColorTask(player.UID));
        base.OnEndAbnormality(player, remainSameType);
    }

    protected override bool ActOn(in StBuffCast cast, Player target) => true;
}
