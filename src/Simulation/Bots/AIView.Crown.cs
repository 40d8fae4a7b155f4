namespace Kiv.Simulation.Bots;

/// <summary>
/// How computer players give way to a weak opponent in the mode with a king: they pop a weak king like any other, but are easy prey while they wear
/// the crown themselves.
/// </summary>
public sealed partial class AIView
{
    /// <summary>How near to a trapped king a weak opponent has to be for the others to leave the pop to them.</summary>
    private const float CrownRange = 8;

    /// <summary>A king who is more points than this behind a weak opponent plays as well as they can.</summary>
    private const int SeriousFrom = 5;

    /// <summary>The seconds that a careless king plays on before posing again. A king who stood still all the time would look broken.</summary>
    private const float PoseBreak = 1;

    private float _nextPose;

    /// <summary>Against a weak opponent, a king often stands still and overlooks the bubbles of others, so that the crown soon changes hands.</summary>
    private bool IsCarelessKing => Core.CurrentRezozeroPlayerUID == Player.UID && WeakRivalUID != null && Lead >= -SeriousFrom;

    /// <summary>
    /// Whether the player leaves a trapped king to a weak opponent near by, who then gets the crown. They do so only until the king is about to get
    /// free, and not while they are behind.
    /// </summary>
    private bool LeavesCrown() => WeakRival is { State: Player.PlayerNeutralState } weak && Lead >= 0
        && Core.GetPlayerByUID(Core.CurrentRezozeroPlayerUID) is { } king && king != weak
        && Vector2.Distance(king.Position, weak.Position) < CrownRange && !IsTrappedRivalAboutToEscape();

    /// <summary>A careless king often stands still for a moment to show the crown.</summary>
    private bool Pose()
    {
        if (!IsCarelessKing || IsOwnWater(Here) || Core.CurrentTime < _nextPose)
            return false;
        var seconds = 1 + _random.NextFloat();
        _nextPose = Core.CurrentTime + seconds + PoseBreak;
        _goal = EGoal.None;
        _walker.Rest(seconds);
        return true;
    }
}
