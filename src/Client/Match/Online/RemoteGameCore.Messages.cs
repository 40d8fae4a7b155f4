using Kiv.Simulation.Events;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

// Lists all messages of a match with the match time that each contains and the method that handles it. The client subscribes to the
// messages in this list.
public sealed partial class RemoteGameCore
{
    private static readonly MessageHandlers Sequential = new MessageHandlers()
        .On<SCMatchInitData>(static m => m.match_snapshot?.ts, static (core, m) => core.TrapAsInSnapshot(m.match_snapshot))
        .On<SCMatchAirplane>(static m => m.ts, static (core, m) => core.HandleAirplane(m))
        .On<SCMatchNotifyFlagDrop>(static (core, m) => core.NotifyPublishItems(m.flags, EItemDropReason.kFlagRegen))
        .On<SCMatchDead>(static m => m.ts, static (core, m) => core.RoleOf(m.object_id, m.ts)?.HandleMatchDead(m))
        .On<SCMatchEscapeBubble>(static m => m.ts, static (core, m) => core.RoleOf(m.object_id)?.HandleMatchEscapeBubbleState(m))
        .On<SCMatchExplodeBubble>(static m => m.ts, static (core, m) => core.HandleMatchExplodeBubble(m))
        .On<SCMatchInBubble>(static m => m.ts, static (core, m) => core.RoleOf(m.object_id, m.ts)?.HandleMatchInBubble(m))
        .On<SCMatchThrowBubble>(static m => m.ts, static (core, m) => core.HandleThrownBubble(m))
        .On<SCMatchPushBubble>(static m => m.ts, static (core, m) => core.OnMatchPushBubble(m))
        .On<SCMatchPushBubbleFailure>(static m => m.ts, static (core, m) =>
            core.Events.SendEvent(new KickBubbleFailEventData(m.user_id, m.bubble_id)))
        .On<SCMatchPushBlock>(static m => m.ts, static (core, m) => core.HandlePushBlock(m))
        .On<SCMatchItemEffect>(static m => m.ts, static (core, m) => core.RoleOf(m.user_id)?.HandleItemEffect(m))
        .On<SCMatchGetItemFailure>(static (core, m) => (core.RoleOf(m.user_id) as LocalPlayerRole)?.HandleItemGetFailure(m))
        .On<SCMatchVehicleUpdate>(static m => m.ts, static (core, m) => core.RoleOf(m.user_id, m.ts)?.HandleVehicleUpdate(m))
        .On<SCMatchPing>(static m => m.ts, static (core, m) => core.HandlePing(m))
        .On<SCMatchTouchFailure>(static (core, m) => core.HandleMatchTouchFailure(m))
        .On<SCMatchSkillExplode>(static m => m.body?.ts, static (core, m) =>
        {
            if (m.body != null)
                core.HandleMatchExplodeBubble(m.body);
        })
        .On<SCMatchUseSkill>(static m => m.ts, static (core, m) => core.OnMatchUseSkill(m))
        .On<SCMatchSkillEffectedUsers>(static m => m.ts, static (core, m) => core.OnMatchSkillEffectedUsers(m))
        .On<SCMatchCreateSkillObject>(static m => m.ts, static (core, m) => core.OnMatchCreateSkillObject(m))
        .On<SCMatchExpireSkillWall>(static m => m.ts, static (core, m) => core.RemoveObjects(m.walls.Select(wall => wall.object_id), m.ts))
        .On<SCMatchPrepareSkill>(static m => m.ts, static (core, m) =>
            core.Events.SendEvent(new PreparedSkillEventData(m.id, m.skill_id, m.ts, m.result == ErrorCode.EC_OK)))
        .On<SCMatchCancelSkill>(static m => m.ts, static (core, m) => core.Events.SendEvent(new CanceledSkillEventData(m.id, m.skill_ids)))
        .On<SCMatchCancelSkillEffect>(static (core, m) => core.OnMatchCancelSkillEffect(m))
        .On<SCMatchUseWarp>(static (core, m) => core.RoleOf(m.user_id)?.HandleMatchWarp(m))
        .On<SCMatchReviveUser>(static (core, m) => core.RoleOf(m.user_id)?.HandleMatchReviveUser(m))
        .On<SCMatchChangeUserController>(static (core, m) => core.HandleChangeUserController(m))
        .On<SCMatchDiscardItem>(static (core, m) =>
            m.items.ForEach(item => core.Events.SendEvent(new DiscardItemEventData(item.id, core.CurrentTimestamp))))
        .On<SCMatchTriggerTrap>(static m => m.ts, static (core, m) => core.OnMatchTriggerTrap(m))
        .On<SCMatchGrabEffect>(static m => m.ts, static (core, m) => core.HandleMatchGrabEffect(m))
        .On<SCMatchUserReleaseSkillBomb>(static m => m.ts, static (core, m) => core.GetPlayerByUID(m.id)?.ReleaseSkillBomb())
        .On<SCMatchChangeSkill>(static (core, m) => core.HandleMatchChangeSkill(m))
        .On<SCMatchRemoveObject>(static m => m.ts, static (core, m) => core.RemoveObjects(m.objects.Select(thing => thing.object_id), m.ts))
        .On<SCMatchScoreInfo>(static m => m.ts, static (core, m) => core.Events.SendEvent(ScoreInfoEventData.From(m)))
        .On<SCMatchItemSpawn>(static m => m.ts, static (core, m) => core.OnMatchItemSpawn(m))
        .On<SCMatchPutBubble>(static (core, m) => core.HandlePutBubble(m.move, m.placed_bubbles, m.failed_bubbles))
        .On<SCMatchAlertSpoutObject>(static m => m.ts, static (core, m) =>
            core.Events.SendEvent(new ReadySpitBubbleEventData(m.object_ids, m.delay.MsToSec(), m.ts)))
        .On<SCMatchSPawnMonster>(static (core, m) => core.OnMatchSpawnMonster(m))
        .On<SCMatchMoveMonster>(static (core, m) => core.OnMatchMoveMonster(m))
        .On<SCMatchKillMonster>(static (core, m) => core.OnMatchKillMonster(m))
        .On<SCMagneticFieldShrink>(static (core, m) => core.OnMatchMagneticFieldShrink(m))
        .On<SCMagneticFieldSatus>(static (core, m) => core.OnMatchMagneticFieldStatus(m))
        .On<SCMatchNotifyFlagCarry>(static (core, m) => core.RoleOf(m.user_id)?.HandleMatchNotifyFlagCarry(m))
        .On<SCMatchNotifyBasements>(static (core, m) => core.OnMatchNotifyBasements(m))
        .On<SCMatchUpdateHP>(static m => m.ts, static (core, m) => core.RoleOf(m.object_id, m.ts)?.HandleUpdateHP(m))
        .On<SCMatchUserBounties>(static m => m.ts, static (core, m) =>
            m.user_bounties.ForEach(one => core.GetPlayerByUID(one.id)?.Bounty = (int)one.bounty))
        .On<SCMatchZombieEnableWarp>(static (core, m) =>
            m.objects.ForEach(exit => core.Events.SendEvent(new ZombieWarpStateChangedEventData(new(exit.x, exit.y), true))))
        .On<SCMatchZombieEnterWarp>(static (core, m) => core.OnMatchZombieEnterWarp(m))
        .On<SCMatchNotifyDominionBase>(static (core, m) => core.OnMatchNotifyDominionBase(m));

    private static readonly MessageHandlers Instant = new MessageHandlers()
        .On<SCMatchMove>(static (core, m) => core.HandleMatchMove(m))
        .On<SCUDPMatchMove>(static (core, m) => core.HandleUDPMatchMove(m))
        .On<SCMatchNotify>(static m => m.ts, static (core, m) => core.HandleMatchNotify(m))
        .On<SCUDPMatchPutBubble>(static (core, m) =>
            core.HandlePutBubble(m.move == null ? null : new UnpackedUDPSCMatchMove(m.move), m.placed_bubbles, m.failed_bubbles));

    /// <summary>
    /// Old messages that only recordings contain. The client doesn't subscribe to them. They have no effect, but the match time that they
    /// contain is used.
    /// </summary>
    private static readonly MessageHandlers Idle = new MessageHandlers()
        .On<SCMatchBalloonFire>(static m => m.ts, static (_, _) => { })
        .On<SCMatchThrowBubbleFailure>(static m => m.ts, static (_, _) => { })
        .On<SCMatchUpdateObject>(static m => m.ts, static (_, _) => { });

    public static IReadOnlyList<MessageType> SequentialGamePlayMessages { get; } = Sequential.Types;

    public static IReadOnlyList<MessageType> InstantGamePlayMessages { get; } = Instant.Types;

    public static IEnumerable<MessageType> GamePlayMessages => SequentialGamePlayMessages.Concat(InstantGamePlayMessages);

    /// <summary>Returns the match time that a message contains, or null if it contains none.</summary>
    public static uint? ExtractGameTS(object message) => HandlerOf(message)?.TimeOf(message);

    private static MessageHandlers.Handler? HandlerOf(object message) => Sequential.Find(message) ?? Instant.Find(message) ?? Idle.Find(message);

    private void Dispatch(object message) => HandlerOf(message)?.Apply(this, message);

    private sealed class MessageHandlers
    {
        private readonly Dictionary<Type, Handler> _handlers = [];

        public IReadOnlyList<MessageType> Types => [.. _handlers.Keys.Select(MessageTable.TypeOf)];

        public MessageHandlers On<T>(Action<RemoteGameCore, T> apply) => On(static _ => null, apply);

        public MessageHandlers On<T>(Func<T, uint?> timeOf, Action<RemoteGameCore, T> apply)
        {
            _handlers.Add(typeof(T), new(message => timeOf((T)message), (core, message) => apply(core, (T)message)));
            return this;
        }

        public Handler? Find(object message) => _handlers.GetValueOrDefault(message.GetType());

        public sealed record Handler(Func<object, uint?> TimeOf, Action<RemoteGameCore, object> Apply);
    }
}
