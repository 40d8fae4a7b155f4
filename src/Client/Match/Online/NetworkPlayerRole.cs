using System.Numerics;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>Applies the server's messages about one player. It makes no difference who controls the player.</summary>
public abstract class NetworkPlayerRole(GameCore core, Player player) : PlayerRole(core, player)
{
    public override bool CanInvokePassiveSkill => false;

    public override int P2PLatency => Latency;

    protected int Latency { get; set; }

    protected RemoteGameCore Core { get; } = (RemoteGameCore)core;

    public virtual void FeedP2PLatency(int localLatency, int playerLatency) => Latency = (localLatency + playerLatency) / 2;

    /// <summary>
    /// Marks a player as popped who was popped before the user joined. This happens at once unless other changes of state are waiting, so
    /// that the player never appears alive.
    /// </summary>
    public void SetPlayerInitiallyDead(bool isPermanentDeath)
    {
        if (HasNextState)
            ChangeDeadState();
        else
            ChangeStateForcibly<Player.PlayerDeadState>();
        Core.Events.SendEvent(new PlayerInitiallyDeadEventData(Self, isPermanentDeath));
    }

    internal abstract void HandleMatchMove(SCMatchMove move);

    internal abstract void HandleMatchWarp(SCMatchUseWarp warp);

    internal void HandleVehicleUpdate(SCMatchVehicleUpdate update)
    {
        var item = (int)update.vehicle_id;
        if (Vehicle.Create(ItemObject.GetVehicleID(item), item, invokedSkillId: 0) is not EmptyVehicle and var vehicle)
        {
            Self.SetVehicle(vehicle);
            ProceedNext<Player.PlayerInVehicleState>();
            return;
        }
        if (update.ShouldSerializeposX() && update.ShouldSerializeposY())
            Place(new(update.posX, update.posY));
        ProceedNext<Player.PlayerOutVehicleState>();
    }

    internal void HandleMatchInBubble(SCMatchInBubble trap)
    {
        TakeSequence(trap.ShouldSerializemseq(), trap.mseq);
        ProcessToInBalloon(new(trap.x, trap.y), trap.ts, (ulong)trap.bubble_expire);
    }

    internal void ProcessToInBalloon(Vector2 position, uint timestamp, ulong expires)
    {
        Core.ClearHoldSendingMatchTouchByTarget(Self.UID);
        Place(position);
        Self.HP = 0;
        Self.SetCapturedExpires(expires);
        Core.Events.SendEvent(new InBubbledEventData(Array.Empty<uint>(), Self, timestamp));
        ProceedNext<Player.PlayerInBalloonState>();
    }

    internal void HandleMatchDead(SCMatchDead death)
    {
        ChangeDeadState();
        Self.LoseGains();
        Core.ClearHoldSendingMatchTouchByTarget(Self.UID);
        TakeSequence(death.ShouldSerializemseq(), death.mseq);
        var source = Self.Position;
        if (death.respawn_position?.ToClient() is { } start)
        {
            Core.SetRespawnInfo(Self, start, death.respawn_delay.MsToSec(), death.ts);
            Core.PerformSetPlayerPosition(Self, start.Center, StFacingAngle.Down, stopped: true, ignorePass: true);
        }
        if (death.ShouldSerializerespawn_delay())
            Self.LastReservedRevivalTs = Core.CurrentTimestamp + death.respawn_delay;
        if (death.ShouldSerializelife_count())
            Self.Life = (int)death.life_count;
        Core.NotifyPublishItems(death.items, EItemDropReason.kDead, source);
        if (death.ShouldSerializealive_user_count())
            Core.Events.SendEvent(new AliveUserCountEventData(Core.AliveUserCount = death.alive_user_count));
        var killer = death.ShouldSerializetoucher_id() ? Core.GetPlayerByUID(death.toucher_id) : null;
        Core.Events.SendEvent(new PlayerDeathEventData(
            Self, killer, death.items.Select(drop => new PlayerDeathEventData.StItemDrop((int)drop.item_id, drop.object_id, drop.position.ToClient())),
            death.ShouldSerializerespawn_delay() ? death.respawn_delay.MsToSec() : -1, death.alive_user_count, death.ts,
            isPermanentDeathEvent: death.ShouldSerializelife_count() && death.life_count == 0,
            isFinaleDeathEvent: killer != null && IsCalculatedLastKill(killer.Team)));
    }

    internal void HandleMatchEscapeBubbleState(SCMatchEscapeBubble escape)
    {
        ProceedNext<Player.PlayerOutBalloonState>();
        if (escape.ShouldSerializecurrent_hp())
            Self.HP = (int)escape.current_hp;
        Core.ClearHoldSendingMatchTouchByTarget(Self.UID);
        var saviour = escape.ShouldSerializetoucher_id() && escape.toucher_id != Self.UID ? Core.GetPlayerByUID(escape.toucher_id) : null;
        if (saviour?.Team == Self.Team)
        {
            saviour.ApplySaveBonusFrom(escape.ts);
            saviour.SetLastSavePlayerUID(Self.UID);
        }
        Core.Events.SendEvent(new PlayerEscapedEventData(Self, saviour, escape.ts));
    }

    internal void HandleMatchReviveUser(SCMatchReviveUser revival)
    {
        Core.SetPlayerRespawnPosition(Self, revival.position.ToClient(), revival.ts);
        TakeSequence(revival.ShouldSerializemseq(), revival.mseq);
        if (revival.super_skill is { } skill)
            Self.ApplySkillCooltimeExpires(skill.skill_id, skill.cooldown_ms.MsToSec());
        Self.HP = Self.MaxHP;
        Self.MoveHint = new(Player.MoveHintType.kRespawn, false, default);
        Self.ApplySpawnBuffs(revival.ts + revival.superman_expire);
        ProceedNext<Player.PlayerRespawnState>();
        Core.Events.SendEvent(new PlayerReviveEventData(Self, revival.ts));
    }

    internal void HandleMatchNotifyFlagCarry(SCMatchNotifyFlagCarry carry)
    {
        Self.SetFlag(carry.is_flag);
        Core.Events.SendEvent(new PlayerFlagStateChangedEventData(Self, carry.is_flag));
    }

    /// <summary>Sets the player's hit points. A juggernaut can get more than its previous maximum.</summary>
    internal void HandleUpdateHP(SCMatchUpdateHP update)
    {
        Self.HP = (int)update.current_hp;
        Self.MaxHP = Math.Max(Self.MaxHP, Self.HP);
        TakeSequence(update.ShouldSerializemseq(), update.mseq);
        Place(new(update.x, update.y));
    }

    internal void HandleItemEffect(SCMatchItemEffect taken)
    {
        Core.Events.SendEvent(new ResPlayerTakeItemEventData(Self, taken.object_id, (int)taken.item_id, true, taken.ts, taken.field_money_item_amount));
        RemoteGameCore.UpdatePlayerSkillColltimeInfo(Self, taken.active_items, taken.super_skill);
    }

    protected void TakeSequence(bool isGiven, uint sequence)
    {
        if (isGiven)
            Self.MoveSequence = sequence;
    }

    /// <summary>Moves the player to the position that the server has sent, even if there is a bubble by now.</summary>
    protected virtual void Place(Vector2 position) =>
        Core.PerformSetPlayerPosition(Self, position, Self.FacingAngle, Self.Toward == EDirectionType.kNone, ignorePass: true);

    private void ChangeDeadState()
    {
        if (Self.RezozeroState >= 0)
            Self.MaxHP = 1;
        if (Self.HasPolymorphBuff)
            Self.EndPolymorph();
        ProceedNext<Player.PlayerDeadState>();
    }

    private bool IsCalculatedLastKill(int team) => ModeRules.Get(Core.CurrentGameMode, Core.Players.Count).PopsScore
        && Core.TryGetScoreInfo(out var scores) && scores!.GoalScore >= 0 && scores.GetTeamScore((uint)team) + 1 >= scores.GoalScore;
}
