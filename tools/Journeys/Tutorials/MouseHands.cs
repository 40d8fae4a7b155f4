/*
 * Turns what a bot wants to do into pointer moves, clicks and presses on the on-screen buttons.
 * The overrides return or yield null instead of a key, because the pointer has already done the
 * work by then. Places in the match pass through SpriteView.ToCanvas before they reach the driver.
 * StepTo remembers its last goal and a countdown, so that a walk isn't clicked anew on every call.
 */
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Client.Tutorials;
using Kiv.Common;
using Kiv.Engine.Input;

namespace Kiv.Journeys.Tutorials;

/// <summary>Carries out the actions of a solution by mouse only. No key is ever held.</summary>
internal sealed class MouseHands(TutorialController_Game game, Driver driver, float reaction = 0) : BotHands(game, reaction)
{
    /// <summary>A player who leans for a shorter time only wants to turn.</summary>
    private const float ShortestPush = 0.15f;

    /// <summary>How far from the middle of the own cell the bot clicks to turn.</summary>
    private const float Edge = 0.35f;

    /// <summary>
    /// Counts calls of StepTo with an unchanged goal, not clicks of other methods.
    /// </summary>
    private const int FramesBetweenClicks = 15;

    private readonly TutorialController_Game _game = game;
    private StCellCoord? _goal;
    private int _wait;

    /// <summary>
    /// Holds the pointer on the neighbouring place for a long push, or presses and releases at once
    /// for a turn.
    /// </summary>
    protected override IEnumerable<Key?> Lean(Vector2 way, float seconds)
    {
        // With reversed controls the direction is turned round first, so that both reversals
        // cancel out.
        way = Me.HasReverseController ? -way : way;
        PointAt(seconds >= ShortestPush ? Me.TargetCoord.Center + way : FindArrow(Me.TargetCoord.Center + way) ?? Me.TargetCoord.Center + way * Edge);
        driver.PressPointer();
        // Each pass takes off two frames, and the loop ends as soon as less than ShortestPush is
        // left, not at zero. A turn skips it altogether. The pointer is aimed again in each pass,
        // because TargetCoord changes as the player moves.
        for (; seconds >= ShortestPush; seconds -= 2 * Driver.Frame)
        {
            PointAt(Me.TargetCoord.Center + way);
            yield return null;
        }
        driver.Release();
    }

    /// <summary>
    /// Presses the skill button first, and only then aims at the cell. The driver runs the charging
    /// time in one go, without giving control back to the bot, and the click at the end releases
    /// the skill.
    /// </summary>
    protected override IEnumerable<Key?> Charge(StCellCoord cell, float seconds)
    {
        foreach (var _ in Press(GamepadComponentType.kSuperSkill, 0))
            yield return null;
        PointAt(cell.Center);
        driver.Run(seconds);
        driver.PressPointer();
        driver.Release();
    }

    protected override IEnumerable<Key?> Use(GamepadComponentType part, float seconds)
    {
        if (part == GamepadComponentType.kLaunchBubble)
        {
            driver.RightClick();
            yield break;
        }
        // The button names are one ahead of the parts: kSuperSkill is skill1 and kSkill1 is
        // skill2. Any other part ends up at skill3.
        driver.Press($"GamePadView/{part switch { GamepadComponentType.kSuperSkill => "skill1", GamepadComponentType.kSkill1 => "skill2", _ => "skill3" }}");
        driver.Run(seconds);
        driver.Release();
    }

    protected override bool IsCentred() => base.IsCentred() || Me.Toward == EDirectionType.kNone;

    protected override Key? StepTo(Func<StCellCoord, bool> isGoal)
    {
        // No click is made without a path. A new goal is clicked at once. For the same goal the
        // countdown from 15 returns null 14 times, and the fifteenth call clicks again.
        if (MoveAgent.FindPath(Me, isGoal) is not [.., var goal] || goal == _goal && --_wait > 0)
            return null;
        (_goal, _wait) = (goal, FramesBetweenClicks);
        // Mirrors the goal at the player's cell: from (5,5), a goal at (7,5) becomes (3,5). _goal
        // has been stored before this, so the next call compares unmirrored cells.
        if (Me.HasReverseController)
            goal = Me.TargetCoord - (goal - Me.TargetCoord);
        Click(goal.Center);
        return null;
    }

    protected override Key? Nudge(Vector2 way)
    {
        Click(Me.Position + way);
        return null;
    }

    private void PointAt(Vector2 place) => driver.MovePointer(_game.SpriteView.ToCanvas(place));

    private void Click(Vector2 place) => driver.Tell(driver.ClickAt(_game.SpriteView.ToCanvas(FindArrow(place) ?? place)));

    /// <summary>Returns the middle of the arrow that points to a cell, because players click the arrow itself.</summary>
    private Vector2? FindArrow(Vector2 place)
    {
        // Places are compared by cell, so any point within the cell finds its arrow. Arrows
        // without a place are passed over.
        foreach (var arrow in _game.SpriteView.Guides.Arrows)
            if (arrow.Place is { } goal && new StCellCoord(goal) == new StCellCoord(place))
                return arrow.Tip + new Vector2(0, 0.4f);
        return null;
    }
}
