using Kiv.Simulation.Board;
using Kiv.Simulation.Players;
using Kiv.Simulation.Projectiles;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;

namespace Kiv.Server;

// Handles requests during play. The judge's bus reports accepted requests, which are broadcast from there. A refusal goes only to the
// sender.
internal sealed partial class HostedMatch
{
    /// <summary>For each player that a client controls. This is several times what an honest client sends.</summary>
    private const int MostRequestsPerSecond = 300;

    /// <summary>Answers that wait for this many more ticks.</summary>
    private readonly List<(int Ticks, Action Answer)> _lateAnswers = [];

    private RequestJudge Judge => Judged.Judge;

    private uint Timestamp => Core.CurrentTimestamp;

    /// <summary>
    /// Counts a request and returns false if the client has sent too many. Those are ignored, since their effects would flood the other
    /// clients.
    /// </summary>
    public bool Hears(Viewer viewer) =>
        viewer.CountRequest(_now) <= MostRequestsPerSecond * Math.Max(1, _steerings.Count(steering => steering.Driver == viewer));

    public void PutBubble(Viewer viewer, MatchPutBubble put)
    {
        if (Act(viewer, put.ShouldSerializeuser_id() ? put.user_id : null, put.move) is not { } player
            || !SteeringOf(player.UID)!.IsFirstRequest(put.shadow_id))
            return;
        Core.TryUpdateShadowBubbleID(player.UID, put.shadow_id);
        if (HasStoodOn(player, put.target_position.ToClient()))
            Judge.PlaceBubble(player.UID, put.target_position.ToClient(), put.shadow_id);
        else
            viewer.Send(VerdictWriter.DescribeRefusedBubble(player.UID, put.shadow_id));
    }

    public void ThrowBubble(Viewer viewer, Player player, CSMatchThrowBubble request)
    {
        if (!Judge.ThrowBubble(player.UID, request.throw_direction.ToClient()))
            viewer.Send(new SCMatchThrowBubbleFailure { result = Refused, bubble_id = request.bubble_id, ts = Timestamp, user_id = player.UID });
    }

    public void PushBlock(Viewer viewer, Player player, CSMatchPushBlock request)
    {
        if (Judge.PushBlock(player.UID, request.object_id, request.direction.ToClient()))
            _verdicts.NotePusher(request.object_id, player.UID);
        else
            viewer.Send(new SCMatchPushBlock { result = Refused, object_id = request.object_id, ts = Timestamp, user = player.UID });
    }

    public void TakeItem(Viewer viewer, Player player, CSMatchGetItem request)
    {
        if (Core.GetTileObject<ItemObject>((uint)request.item_id) is not { } item || !HasStoodOn(player, item.Coordinate)
            || !Judge.TakeItem(player.UID, item.UID))
            viewer.Send(new SCMatchGetItemFailure { result = Refused, item_id = request.item_id, ts = (int)Timestamp, user_id = player.UID });
    }

    /// <summary>
    /// Sends a refusal even if the touch was granted but had no effect. Otherwise the client would never ask for it again.
    /// </summary>
    public void Touch(Viewer viewer, Player player, CSMatchTouch request)
    {
        var isGranted = Judge.Touch(player.UID, request.touched_id);
        AnswerLater(() =>
        {
            if (!isGranted || Core.GetPlayerByUID(request.touched_id)?.State is not (Player.PlayerDeadState or Player.PlayerOutBalloonState))
                viewer.Send(new SCMatchTouchFailure { result = Refused, user_id = player.UID, touched_id = request.touched_id });
        });
    }

    /// <summary>Only answers the request, since the judge itself warps every player who stands on a warp.</summary>
    public void Warp(Viewer viewer, Player player) => AnswerLater(() =>
    {
        // If the judge itself has just granted the warp, the player's state changes in the next tick.
        if (!player.Role!.HasNextState && player.State is not (Player.PlayerWarpReadyState or Player.PlayerWarpHideState or Player.PlayerWarpShowState))
            viewer.Send(new SCMatchUseWarp { result = Refused, user_id = player.UID, ts = Timestamp });
    });

    /// <summary>Only answers the request, since the judge itself sets off a trap when a player steps on it.</summary>
    public void TriggerTrap(Viewer viewer, Player player, CSMatchTriggerTrap request) => AnswerLater(() =>
    {
        if (Core.GetTileObject<SkillTrapObject>(request.trap_id) is { IsTriggered: false })
            viewer.Send(new SCMatchTriggerTrap { result = Refused, user_id = player.UID, trap_id = request.trap_id, ts = Timestamp });
    });

    public void PrepareSkill(Viewer viewer, Player player, CSMatchPrepareSkill request)
    {
        if (!Judge.PrepareSkill(player.UID, request.skill_id))
            viewer.Send(new SCMatchPrepareSkill { result = EC_SKILL_NOT_USABLE, id = player.UID, skill_id = request.skill_id, ts = Timestamp });
    }

    public bool TryUseSkill(Viewer viewer, Player player, CSMatchUseSkill request, bool isAffordable)
    {
        if (isAffordable && Judge.UseSkill(player.UID, request.skill_id, new(request.target_x, request.target_y), request.skill_direction.ToClient()))
            return true;
        Judge.CancelSkill(player.UID, request.skill_id);
        viewer.Send(new SCMatchUseSkill { result = EC_SKILL_NOT_USABLE, id = player.UID, skill_id = request.skill_id, ts = Timestamp });
        return false;
    }

    /// <summary>Players may change to another of their super skills while they wait to come back.</summary>
    public void ChangeSkill(Viewer viewer, Player player, int skillId)
    {
        var brought = SteeringOf(player.UID)!.Seat.Player;
        var isOwned = brought.SkillLevels?.ContainsKey(skillId) == true || brought.Skills?.SuperSkillId == skillId;
        if (!isOwned || player.State is not Player.PlayerDeadState || SkillTable.GetTableRow(skillId).GetSkillClassType() != ESkillClassType.kSuperSkill
            || !player.PlayerSkillStatusInfos.ContainsKey(player.SuperSkillId))
            viewer.Send(new SCMatchChangeSkill { result = EC_SKILL_NOT_USABLE, user_id = player.UID });
        else if (skillId != player.SuperSkillId)
            Core.SwapSuperSkill(player, skillId);
    }

    private static ErrorCode Refused => EC_GAME_USER_CANNOT_CONTROL;

    /// <summary>
    /// Also checks the player's own path. The judge alone allows so much distance that players could reach into neighbouring cells.
    /// </summary>
    private bool HasStoodOn(Player player, StCellCoord cell) => SteeringOf(player.UID)!.HasStoodOn(cell, MatchTime);

    /// <summary>
    /// Sends the answer two ticks later: the first one decides the request, and the second one changes the players' states.
    /// </summary>
    private void AnswerLater(Action answer) => _lateAnswers.Add((2, answer));

    private void AnswerLateRequests()
    {
        for (var i = 0; i < _lateAnswers.Count; i++)
            _lateAnswers[i] = _lateAnswers[i] with { Ticks = _lateAnswers[i].Ticks - 1 };
        for (; _lateAnswers is [(0, var answer), ..]; _lateAnswers.RemoveAt(0))
            answer();
    }

    private void Announce(object verdict)
    {
        switch (verdict)
        {
            case SCMatchPutBubble { failed_bubbles: [var refused] }:
                SteeringOf(refused.user_id)?.Driver?.Send(verdict);
                return;
            case SCMatchPushBubbleFailure refused:
                SteeringOf(refused.user_id)?.Driver?.Send(verdict);
                return;
            // Sent as a datagram as well, which doesn't have to wait behind a lost packet.
            case SCMatchPutBubble { placed_bubbles: [var placed] }:
                SteeringOf((uint)placed.owner_id)?.Driver?.Send(new SCUDPMatchPutBubble { placed_bubbles = { placed } }, TransportProtocol.kUdp);
                break;
        }
        Broadcast(verdict);
    }
}
