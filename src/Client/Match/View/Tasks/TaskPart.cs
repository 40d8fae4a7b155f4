using Kiv.Simulation.Events;
using Kiv.Tables.Characters;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>Carries out the tasks that the match sends to its view, in the order of their arrival.</summary>
public sealed class TaskPart : MatchPart
{
    private readonly Queue<ViewTask> _waiting = [];
    private readonly Disguises _disguises;

    public TaskPart(MatchView view) : base(view)
    {
        _disguises = new Disguises(view);
        Core.OnPushViewTask += _waiting.Enqueue;
        while (Core.InitViewTasks.TryDequeue(out var early))
            _waiting.Enqueue(early);
    }

    /// <summary>Raised after a task has been carried out. The buttons of the interface also react to some tasks.</summary>
    public event Action<ViewTask>? OnTask;

    /// <summary>True while the user's own player charges a skill. The interface then explains how to use it.</summary>
    public bool ShowsChargingGuide { get; private set; }

    public override void Update(float delta)
    {
        _disguises.Update();
        while (_waiting.TryDequeue(out var task))
        {
            if (TimeOf(task) is { } time && !View.IsRecent(time))
                continue;
            View.Host.Guard((this, task), static call => call.Item1.Apply(call.task));
            View.Host.Guard((this, task), static call => call.Item1.OnTask?.Invoke(call.task));
        }
    }

    public override void Dispose()
    {
        Core.OnPushViewTask -= _waiting.Enqueue;
        base.Dispose();
    }

    /// <summary>
    /// Returns the match time of a task that is skipped if it arrives late. Returns null for tasks that are never skipped, such as a change
    /// of shape, which may last for the whole match.
    /// </summary>
    private static uint? TimeOf(ViewTask task) => task switch
    {
        ActivateParticleTask order => order.EventTimestamp,
        ActivateParticleToPlayerTask order => order.EventTimestamp,
        PlayerViewSkillChargingTask order => order.Timestamp,
        PlayerViewSmokeShowTask order => order.InvokeTimestamp,
        PlayerViewWaitUpdatePosition order => order.EventTimestamp,
        _ => null,
    };

    private void Apply(ViewTask task)
    {
        switch (task)
        {
            case ActivateParticleTask order:
                View.Effects.Play((EEffect)order.ParticleId, order.Coord);
                break;
            case ShowSkillDirectionsViewTask order:
                View.Aim.Show(order.SkillDirectionData);
                break;
            case HideSkillDirectionsViewTask:
                View.Aim.Hide();
                break;
            case PlayerViewTask order when View.Players.Find(order.UID) is { } player:
                Apply(order, player);
                break;
        }
    }

    private void Apply(PlayerViewTask task, PlayerView player)
    {
        switch (task)
        {
            // An effect that stays on the board would show where a rival hides.
            case ActivateParticleToPlayerTask order when ((EEffect)order.ParticleId).IsOfBoard()
                && player.CurrentTransparentState == ETransparentState.kInBushHidden:
                break;
            case ActivateParticleToPlayerTask order:
                player.PlayEffect((EEffect)order.ParticleId);
                break;
            case DeactivateParticleToPlayerTask { ParticleId: > 0 and < 1000 } order:
                player.StopEffect((EEffect)order.ParticleId);
                break;
            case StopViewParticleTask order:
                player.StopEffect((EEffect)order.ParticleId);
                break;
            case RemoveAllViewParticlesTask:
                View.Effects.StopAll(player.BoardEffects);
                break;
            case PlayerViewThrowAnimTask:
                player.Figure.Play(EPlayerAnimState.kSwing, untilEnd: true);
                player.PlayEffect(EEffect.BatForThrow);
                break;
            case PlayerViewKickAnimTask:
                player.Figure.Play(EPlayerAnimState.kPush, untilEnd: true);
                break;
            case PlayerViewChangeRushEndIfPlayingAnim order when player.Figure.State == order.PlayingAnim:
                player.Figure.Play(order.ToAnim, untilEnd: true);
                break;
            case PlayerViewChangeScaleTask order:
                player.Growth.To(order.Scale, order.Duration, order.Ease == EViewEase.kBackInOut ? EJOVEasingType.kBackInOut : EJOVEasingType.kLinear);
                break;
            case PlayerViewChangeVisibleTask order:
                player.IsGone = !order.IsVisible;
                break;
            case PlayerViewSetHeadUpDisplayVisibilityTask order:
                player.Sign.IsHidden = !order.IsVisible;
                break;
            case PlayerViewSetBuffEffectVisibilityTask order:
                player.Buffs.IsHidden = !order.IsVisible;
                break;
            case PlayerViewSetEmphasizeColorTask order when order.ColorIndex >= 0 && order.ColorIndex < GraphicConstant.Instance.EmphasizeColorPreset.Length:
                player.Glow.SetMark(GraphicConstant.Instance.EmphasizeColorPreset[order.ColorIndex], order.TimeScale, order.DoubleTimeFrom, order.Power);
                break;
            case PlayerViewUnsetEmphasizeColorTask:
                player.Glow.ClearMark();
                break;
            case PlayerViewPolymorphTask order:
                player.Figure.TurnInto(order.PolymorphType);
                break;
            // The end of a match ends all transformations, but the result must still show which players were hunters.
            case PlayerViewPolymorphEndTask when Core.IsFinished && player.Figure.IsHunter:
                break;
            case PlayerViewPolymorphEndTask order:
                if (player.Figure.TurnBack() && order.AdditionalParticleId > 0)
                    player.PlayEffect((EEffect)order.AdditionalParticleId);
                break;
            case PlayerViewCamouflageTask order:
                _disguises.Apply(order, player);
                break;
            case PlayerViewRoutineVisualMove order:
                player.Motion.GlideToPlayer(order.DurationSec, snaps: order.ForceHardSnapAtInterrupted);
                break;
            case PlayerViewRoutineVisualCenterMove order:
                player.Motion.GlideToCell(order.DurationSec);
                break;
            case PlayerViewWaitUpdatePosition order:
                player.Motion.Wait(order.WaitUpdatePositionSec);
                break;
            case PlayerViewSkillChargingTask order when SkillTable.GetTableRow(order.SkillId) is { } skill:
                Charge(order, skill, player);
                break;
            case PlayerViewSkillCastTask order when SkillTable.GetTableRow(order.SkillId) is { } skill:
                Cast(order, skill, player);
                break;
            case PlayerViewSkillCancelTask order when SkillTable.GetTableRow(order.SkillId) is { } skill:
                Cancel(order, skill, player);
                break;
        }
    }

    private void Charge(PlayerViewSkillChargingTask order, SkillTable.SkillData skill, PlayerView player)
    {
        player.Figure.Play((EPlayerAnimState)skill.ChargingAnimState, untilEnd: true);
        player.Keep((EEffect)skill.ChargingPlayerParticleType, skill.ChargingPlayerParticleType > 0);
        View.Charges.Begin(player, skill);
        ShowsChargingGuide |= player.Player is { IsMe: true, IsAI: false };
        foreach (var sound in SkillSFXTable.FindFor(skill, player.Player.CharacterType))
            View.PlaySound(sound.ChargingSound, order.Position);
    }

    private void Cast(PlayerViewSkillCastTask order, SkillTable.SkillData skill, PlayerView player)
    {
        // The charge of the skill must end even if the message is too old for the skill itself to be shown.
        var isRecent = View.IsRecent(order.Timestamp);
        EndCharge(skill, player, isRecent ? order.TargetCoord : null);
        if (!isRecent)
            return;
        player.Figure.Play((EPlayerAnimState)skill.CastAnimState, untilEnd: true);
        // Only friends see the skills of an invisible player. The same is true for automatic skills of a player who is disguised as a
        // block.
        var isUnseen = player.Player.HasGhostCapeBuff || (player.Disguise != null && skill.IsPassiveSkill());
        if ((!isUnseen || Core.MyPlayer?.Team == player.Player.Team)
            && (skill.PlayerParticleVisibleStates.Length == 0 || skill.PlayerParticleVisibleStates.Contains((int)player.CurrentTransparentState)))
            player.PlayEffect((EEffect)skill.PlayerParticleType)?.Custom
                ?.CustomizeFromSkillCast(new SkillCast(View.Effects, order.CasterDirection, order.TargetCoord, order.AreaCoordList));
        if (order.IsMe || skill.GetSkillActiveType() != ESkillActiveType.kPassive)
            foreach (var sound in SkillSFXTable.FindFor(skill, player.Player.CharacterType))
                View.PlaySound(sound.CastingSound, order.TargetCoord.Center);
    }

    private void Cancel(PlayerViewSkillCancelTask order, SkillTable.SkillData skill, PlayerView player)
    {
        // This task names the skill without its level.
        if (EndCharge(SkillTable.GetTableRow(player.Player.GetApplySkillId(skill.ID)) ?? skill, player, target: null) && player.Player.IsMe)
            View.Aim.EndCharge();
        if (order.IsPreparing || player.Figure.State == (EPlayerAnimState)skill.ChargingAnimState)
            player.Figure.Play((EPlayerAnimState)skill.ChargingCancelAnimState, untilEnd: true);
        else if (player.Figure.State == (EPlayerAnimState)skill.CastAnimState)
            player.Figure.Interrupt();
    }

    /// <summary>Returns false if the player wasn't charging this skill.</summary>
    private bool EndCharge(SkillTable.SkillData skill, PlayerView player, StCellCoord? target)
    {
        if (!View.Charges.End(player, skill.ID, target))
            return false;
        player.StopEffect((EEffect)skill.ChargingPlayerParticleType);
        player.StopEffect((EEffect)skill.FullChargingPlayerParticleType);
        ShowsChargingGuide &= !player.Player.IsMe;
        return true;
    }
}
