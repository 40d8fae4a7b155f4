/*
 * Client requests take one path here: the handler calls Play, which finds the sender's Viewer
 * through Matches.Find and runs the deed inside the match's Guard. Handlers whose deed needs a
 * player use the longer Play, which first hands the request's move to Act and goes on only if Act
 * returns a player. The class keeps no state of its own, and handlers run between the server's
 * steps, so they reach the match without a lock. Only UseSkill also touches the sender's
 * inventory, to charge for the skill.
 */
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>Passes the requests of players in a match to the match, which answers them after it has judged them.</summary>
internal static class PlayHandlers
{
    [Handler(TakesDatagrams = true)]
    private static void Move(Call call, CSUDPMatchMove request) => Play(call, viewer =>
    {
        // Take comes before Select, so words beyond one per slot aren't even unpacked, however
        // long the datagram's list is. NoSlot becomes null, the same value that the longer Play
        // passes to Act for a request that names no player.
        foreach (var word in request.packed_moves.Take(GameConfig.MATCH_SLOT_COUNT).Select(NetworkUtil.UnpackUDPMove))
            viewer.Match.Act(viewer, word.id == NetworkUtil.NoSlot ? null : word.id, word.ts, word.move);
    });

    [Handler]
    private static void AskForControl(Call call, CSMatchChangeUserController request) => Play(call, viewer => viewer.Match.AskForControl(viewer));

    [Handler]
    private static void ReportProgress(Call call, CSMatchLoadingComplete request) =>
        Play(call, viewer => viewer.Match.ReportProgress(viewer, request.progress));

    /// <summary>
    /// Notes the server's own clock at arrival and nothing from the request, so a client can't
    /// shift the time by what it writes.
    /// </summary>
    [Handler]
    private static void AnswerPing(Call call, CSMatchPingAck request) => Play(call, viewer => viewer.NoteAnswer(call.Server.WallclockInMs));

    [Handler(TakesDatagrams = true)]
    private static void PutBubble(Call call, CSMatchPutBubble request) => Play(call, viewer =>
    {
        // Caps the work of one datagram at two bubbles per slot. Each entry goes to the match by
        // itself, without an Act call here.
        foreach (var put in request.bubbles.Take(2 * GameConfig.MATCH_SLOT_COUNT))
            viewer.Match.PutBubble(viewer, put);
    });

    /// <summary>
    /// ShouldSerializeuser_id tells whether the client has set the field. Without this test, a
    /// missing user_id would read as 0 and be taken for a player's UID.
    /// </summary>
    [Handler]
    private static void ThrowBubble(Call call, CSMatchThrowBubble request) =>
        Play(call, request.ShouldSerializeuser_id(), request.user_id, request.move, (viewer, player) => viewer.Match.ThrowBubble(viewer, player, request));

    [Handler]
    private static void KickBubble(Call call, CSMatchKickBubble request) => Play(call, request.ShouldSerializeuser_id(), request.user_id, request.move,
        (viewer, player) => viewer.Match.Judged.Judge.KickBubble(player.UID, request.bubble_id, request.kick_direction.ToClient()));

    [Handler]
    private static void PushBlock(Call call, CSMatchPushBlock request) =>
        Play(call, request.ShouldSerializeuser_id(), request.user_id, request.move, (viewer, player) => viewer.Match.PushBlock(viewer, player, request));

    [Handler]
    private static void TakeItem(Call call, CSMatchGetItem request) =>
        Play(call, request.ShouldSerializeuser_id(), request.user_id, request.move, (viewer, player) => viewer.Match.TakeItem(viewer, player, request));

    [Handler]
    private static void Touch(Call call, CSMatchTouch request) =>
        Play(call, request.ShouldSerializeuser_id(), request.user_id, request.move, (viewer, player) => viewer.Match.Touch(viewer, player, request));

    /// <summary>
    /// The player always counts as named here, and no move comes with the request, so Act gets the
    /// UID and a null move.
    /// </summary>
    [Handler]
    private static void TouchMonster(Call call, CSMatchTouchMonster request) => Play(call, true, (uint)request.user_id, null,
        (viewer, player) => viewer.Match.Judged.Judge.TouchMonster(player.UID, (uint)request.uid));

    [Handler]
    private static void Warp(Call call, CSMatchUseWarp request) =>
        Play(call, request.ShouldSerializeuser_id(), request.user_id, request.move, (viewer, player) => viewer.Match.Warp(viewer, player));

    [Handler]
    private static void TriggerTrap(Call call, CSMatchTriggerTrap request) =>
        Play(call, request.ShouldSerializeuser_id(), request.user_id, request.move, (viewer, player) => viewer.Match.TriggerTrap(viewer, player, request));

    /// <summary>Only makes the move that comes with the request: the judge counts the goal by itself.</summary>
    [Handler]
    private static void ScoreFlag(Call call, CSMatchScoreFlag request) =>
        Play(call, viewer => viewer.Match.Act(viewer, request.ShouldSerializeuser_id() ? request.user_id : null, request.move));

    [Handler]
    private static void PrepareSkill(Call call, CSMatchPrepareSkill request) =>
        Play(call, request.ShouldSerializeuser_id(), request.user_id, request.move, (viewer, player) => viewer.Match.PrepareSkill(viewer, player, request));

    [Handler]
    private static void UseSkill(Call call, CSMatchUseSkill request) =>
        Play(call, request.ShouldSerializeuser_id(), request.user_id, request.move, (viewer, player) =>
        {
            // Must be asked before the skill is used: IsDue depends on whether the skill would set
            // off a bubble, and the use itself can change that answer.
            var isDue = SkillFees.IsDue(call.Me, viewer, player, request.skill_id);
            // A use that isn't due passes true and is never charged. If it is due, with no tickets
            // left, a price of 50 and a balance of 30, TryUseSkill gets false. Pay runs only after
            // TryUseSkill has returned true, so a refused skill costs nothing.
            if (viewer.Match.TryUseSkill(viewer, player, request, !isDue || SkillFees.CanPay(call.Me.Inventory, request.skill_id)) && isDue)
                SkillFees.Pay(call.Me.Inventory, request.skill_id);
        });

    [Handler]
    private static void CancelSkill(Call call, CSMatchCancelSkill request) => Play(call, request.ShouldSerializeuser_id(), request.user_id, null,
        (viewer, player) => viewer.Match.Judged.Judge.CancelSkill(player.UID, request.skill_id));

    /// <summary>
    /// Despite the request's name, this makes the judge proceed with the skill. CancelSkill handles
    /// the cancelling.
    /// </summary>
    [Handler]
    private static void ProceedSkill(Call call, CSMatchCancelSkillEffect request) => Play(call, request.ShouldSerializeuser_id(), request.user_id, request.move,
        (viewer, player) => viewer.Match.Judged.Judge.ProceedSkill(player.UID, (int)request.skill_id));

    /// <summary>Always changes the skill of the sender's own player, since not all clients name the player.</summary>
    [Handler]
    private static void ChangeSkill(Call call, CSMatchChangeSkill request) =>
        Play(call, false, 0, null, (viewer, player) => viewer.Match.ChangeSkill(viewer, player, (int)request.super_skill_id));

    /// <summary>
    /// Act comes first, so that the deed is judged after the move sent with it. If namesPlayer is
    /// false, uid is ignored and Act gets null. If Act returns null, the deed is dropped without an
    /// error.
    /// </summary>
    private static void Play(Call call, bool namesPlayer, uint uid, CSMatchMove? move, Action<Viewer, Player> deed) => Play(call, viewer =>
    {
        if (viewer.Match.Act(viewer, namesPlayer ? uid : null, move) is { } player)
            deed(viewer, player);
    });

    private static void Play(Call call, Action<Viewer> deed)
    {
        // An account without a viewer gets a refusal, whereas a request that fails the checks
        // below is dropped silently.
        var viewer = Matches.Find(call.Server, call.Client.OpenId) ?? throw new Refusal(EC_GAME_MATCH_NOT_FOUND);
        // The client must be the one that the viewer holds now, so requests from another
        // connection of the same account have no effect. The viewer must also have its snapshot,
        // and the match must still hear it.
        if (viewer.HasSnapshot && viewer.Client == call.Client && viewer.Match.Hears(viewer))
            viewer.Match.Guard(() => deed(viewer));
    }
}
