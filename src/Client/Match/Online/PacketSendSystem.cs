using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Projectiles;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Wire;

namespace Kiv.Client.Match;

/// <summary>Sends requests to the server for the actions of the players whom this client controls.</summary>
public sealed class PacketSendSystem(RemoteGameCore core) : GameSystem(core)
{
    /// <summary>In seconds. If the server doesn't answer a kick within this time, the player may kick again.</summary>
    private const float KickPatience = 2;

    private readonly List<(MatchPutBubble Put, int SendCount)> _putBubbles = [];
    private readonly Dictionary<uint, float> _kickedAt = [];

    public override ESystemOrder Order => ESystemOrder.kLowOrder;

    public override void Initailize()
    {
        Listen<ReqPlaceBubbleEventData>(OnPlace);
        Listen<ThrowBubbleEventData>(OnThrow);
        Listen<ReqKickBubbleEventData>(OnKick);
        Listen<ResKickBubbleEventData>(kicks => ReleaseKicks(kicks.KickedBubbleList.Select(kick => kick.KickerUID)));
        Listen<KickBubbleFailEventData>(kicks => ReleaseKicks(kicks.FailedBubbleDataList.Select(kick => kick.KickerUID)));
        Listen<PrepareSkillEventData>(prepare => Ask(prepare.Skill.Owner, prepare.Timestamp,
            move => new CSMatchPrepareSkill { move = move, skill_id = prepare.Skill.Param.InitialSkillId }, static (request, uid) => request.user_id = uid));
        Listen<CastSkillEventData>(cast => Ask(cast.Skill.Owner, cast.Timestamp,
            move => DescribeUse(move, cast.Skill.Param with { Level = cast.SkillLevel, TargetCoord = cast.TargetCoord }, cast.DirectionType),
            static (request, uid) => request.user_id = uid));
        Listen<CancelSkillEventData>(cancel => Ask(Core.GetPlayerByUID(cancel.CasterUID), 0,
            _ => new CSMatchCancelSkill { force = true, skill_id = cancel.SkillId }, static (request, uid) => request.user_id = uid));
        Listen<CancelSkillEffectEventData>(OnProceed);
        Listen<PlayerEnterToTileObjectEventData>(OnTrap);
        Listen<ReqPlayerTakeItemEventData>(take => Ask(take.TargetPlayer, take.Timestamp,
            move => new CSMatchGetItem { move = move, item_id = (int)take.TakeItemObject.UID }, static (request, uid) => request.user_id = uid));
        Listen<ReqTouchPlayerEventData>(touch => Ask(touch.TouchPlayer, touch.Timestamp,
            move => new CSMatchTouch { move = move, touched_id = touch.BeTouchedPlayer.UID }, static (request, uid) => request.user_id = uid));
        Listen<ReqWarpEventData>(warp => Ask(warp.TargetPlayer, warp.EventTimestamp,
            move => new CSMatchUseWarp { move = move, position = warp.TargetCoord.ToServer(), warp_color = (uint)warp.WarpGroup },
            static (request, uid) => request.user_id = uid));
        Listen<ReqTouchdownEventData>(goal => Ask(goal.Player, goal.EventTimestamp,
            move => new CSMatchScoreFlag { move = move }, static (request, uid) => request.user_id = uid));
    }

    /// <summary>Sends the request for a bubble once over TCP and twice over UDP. UDP is faster if a packet is lost.</summary>
    public override void PostUpdate(float timeDelta)
    {
        if (_putBubbles.Count == 0)
            return;
        SendPuts(_putBubbles.Where(pending => pending.SendCount == 0), TransportProtocol.kTcp);
        if (GameConfig.UseUdpPutBubble)
            SendPuts(_putBubbles, TransportProtocol.kUdp);
        for (var i = 0; i < _putBubbles.Count; i++)
            _putBubbles[i] = _putBubbles[i] with { SendCount = _putBubbles[i].SendCount + 1 };
        _putBubbles.RemoveAll(pending => pending.SendCount >= GameConfig.SEND_DUPLICATE_PUT_BUBBLE_COUNT);
    }

    private static CSMatchUseSkill DescribeUse(CSMatchMove move, StSkillCastParam use, EDirectionType direction) => new()
    {
        move = move, skill_id = use.InitialSkillId, level = use.Level, use_reserve = use.UseReserve,
        skill_direction = direction.ToServer(), target_x = use.TargetCoord.X, target_y = use.TargetCoord.Y,
    };

    /// <summary>
    /// Sends a request. Nearly every request contains the player's move. A request for a computer player also contains that player's UID.
    /// </summary>
    private void Ask<T>(Player? player, uint timestamp, Func<CSMatchMove, T> describe, Action<T, uint> name) where T : class
    {
        if (player?.Role is not LocalPlayerRole)
            return;
        var request = describe(NetworkUtil.CreateMatchMove(player, timestamp));
        if (player.CheckAI())
            name(request, player.UID);
        core.Enqueue(request);
    }

    private void SendPuts(IEnumerable<(MatchPutBubble Put, int SendCount)> puts, TransportProtocol protocol)
    {
        var request = new CSMatchPutBubble();
        request.bubbles.AddRange(puts.Select(pending => pending.Put));
        if (request.bubbles.Count > 0)
            core.Enqueue(request, protocol);
    }

    private void OnPlace(ReqPlaceBubbleEventData place)
    {
        var player = place.PlayerWhoPlaceBubble;
        var put = new MatchPutBubble
        {
            shadow_id = place.BubbleShadowId, target_position = player.TargetCoord.ToServer(), move = NetworkUtil.CreateMatchMove(player, place.Timestamp),
        };
        if (player.CheckAI())
            put.user_id = player.UID;
        _putBubbles.Add((put, 0));
    }

    private void OnThrow(ThrowBubbleEventData thrown)
    {
        if (thrown.ThrownBubbleData is not { Thrower: { } thrower } bubble)
            return;
        Ask(thrower, bubble.BeginTimestamp, move => new CSMatchThrowBubble
        {
            move = move, bubble_id = bubble.UID, throw_direction = thrower.Facing.ToServer(), target_position = thrower.TargetCoord.ToServer(),
        }, static (request, uid) => request.user_id = uid);
    }

    private void OnKick(ReqKickBubbleEventData kicks)
    {
        var now = Core.Environment.Uptime;
        foreach (var kick in kicks.KickBubbleDataList)
        {
            if (kick.Kicker.Role is not LocalPlayerRole || _kickedAt.TryGetValue(kick.Kicker.UID, out var last) && now - last <= KickPatience)
                continue;
            _kickedAt[kick.Kicker.UID] = now;
            Ask(kick.Kicker, kick.BeginTimestamp, move => new CSMatchKickBubble
            {
                move = move, bubble_id = kick.TargetBubble.UID, kick_direction = kick.ToDir.ToServer(),
                target_position = kick.TargetBubble.Coordinate.ToServer(),
            }, static (request, uid) => request.user_id = uid);
        }
    }

    private void ReleaseKicks(IEnumerable<uint> kickers)
    {
        foreach (var uid in kickers)
            _kickedAt.Remove(uid);
    }

    private void OnProceed(CancelSkillEffectEventData proceed) => Ask(proceed.TargetPlayer, proceed.Timestamp, move => new CSMatchCancelSkillEffect
    {
        move = move, skill_id = (uint)proceed.CancelSkillId, use_skill = DescribeUse(move, proceed.SkillCastParam, proceed.TargetPlayer.Facing),
    }, static (request, uid) => request.user_id = request.use_skill.user_id = uid);

    private void OnTrap(PlayerEnterToTileObjectEventData step)
    {
        if (step.TileObject is not SkillTileObject { IsValidUID: true } trap)
            return;
        Ask(step.TargetPlayer, step.Timestamp, move => new CSMatchTriggerTrap { move = move, trap_id = trap.UID, position = trap.Coordinate.ToServer() },
            static (request, uid) => request.user_id = uid);
    }
}
