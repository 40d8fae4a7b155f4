/*
 * Builds the decision tree of one computer player and runs it from the root at each update. The
 * mode only adds nodes at two places: goals among the special actions, and targets ahead of the
 * general ones. Nodes pass their results on through the AIView, such as the target cell that
 * NormalMoveToNode walks to.
 */
using static Kiv.Tables.Match.EGameModeType;

namespace Kiv.Simulation.Bots;

/// <summary>The behaviour tree of one computer player. It depends on the type of the mode.</summary>
internal sealed class BT_AIView(EGameModeType gameMode)
{
    /// <summary>
    /// Nodes such as TouchOtherPlayerNode keep timers, so players must not share a tree.
    /// </summary>
    public BTNode Root { get; set; } = CreateOtherRootNode(gameMode);

    public void UpdateBT(StBtParam param) => Root.Process(param);

    /// <summary>
    /// The order is the priority, as a selector stops at the first true. FindWanderTargetNode
    /// always returns true, so it must stay last among the targets.
    /// </summary>
    private static Selector CreateOtherRootNode(EGameModeType gameMode) => new(
        new ForceControlNode(),
        new TouchOtherPlayerNode(),
        new SpecialActionNodeSelector(
        [
            new ThrowBubbleNode(),
            new UseBasicSkillNode(),
            new UseSuperSkillNode(),
            new PutBubbleContinuouslyNode(),
            new TryKickBubbleNode(),
            new TryPushObjectNode(),
            new AvoidSkillNode(),
            .. CreateGoalNodes(gameMode),
        ]),
        new ForceMoveNodeSelector(
            new ForceFindTargetNode(),
            new CheckForceMoveTo(),
            new NormalMoveToNode()),
        new Sequence(
            new FindTargetNodeSelector(
            [
                .. CreateFirstTargetNodes(gameMode),
                new FindAimingTargetNode(),
                new FarmingTargetNode(),
                new AttackTargetNode(),
                new AvoidTargetNode(),
                new FindStopTargetNode(),
                new FindDiveTargetNode(),
                new SaveAllyTargetNode(),
                new FindWanderTargetNode(),
            ]),
            new NormalMoveToNode(),
            new CheckArriveToTargetAndCanPutBubbleNode(),
            new PutBubbleNode()));

    /// <summary>
    /// AttackHighScoreNode returns false after aiming at a rival, so the nodes behind it still get
    /// their turn.
    /// </summary>
    private static BTNode[] CreateGoalNodes(EGameModeType gameMode) => gameMode switch
    {
        kScoring => [new GetCloverNode(), new AttackHighScoreNode(), new GetFlagNode(), new ProtectAllyNode(), new StealFlagNode()],
        kClover => [new GetCloverNode(), new AttackHighScoreNode()],
        kCaptureTheFlag => [new GetFlagNode(), new ProtectAllyNode(), new StealFlagNode()],
        kZombie => [new ZombieTouchHumanPlayerNode()],
        kJuggernaut => [new HuntKingNode()],
        _ => [],
    };

    /// <summary>
    /// In kScoring, a player with a flag heads for a base first; without one,
    /// ReturnToBaseTargetNode returns false and the zones follow.
    /// </summary>
    private static BTNode[] CreateFirstTargetNodes(EGameModeType gameMode) => gameMode switch
    {
        kCaptureTheFlag => [new ReturnToBaseTargetNode()],
        kScoring => [new ReturnToBaseTargetNode(), new TakeZoneTargetNode()],
        kWorm or kZoreVuroCoop => [new CatchWormTargetNode()],
        kZombie => [new GoToExitNode(), new HumanAvoidZombiePlayerNode()],
        _ => [],
    };
}
