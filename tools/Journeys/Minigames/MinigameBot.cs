/*
 * Plays one minigame by choosing at most one key per frame from the state of the game. Play asks
 * the method for the current kind of game for a key, passes it to Hold and lets the driver run
 * before it asks again, so nothing is planned beyond the next frame. Two things last between
 * frames: the key that is down, which decides whether it can be tapped again, and the mark of the
 * last bomb, which only Dodge uses. A battle gets no keys here.
 */
using Kiv.Client.Minigames;
using Kiv.Client.Tutorials;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Journeys.Tutorials;
using Kiv.Simulation.Players;

namespace Kiv.Journeys.Minigames;

/// <summary>Plays a minigame with real keys, and decides again in each frame. In battles, the best computer player takes over.</summary>
internal sealed class MinigameBot(Driver driver, PlayedMinigame game)
{
    private const float BombSeconds = 2.5f;

    private readonly BotHands _hands = new(game.Game);
    /// <summary>
    /// The cell counts as marked for BombSeconds after this time.
    /// </summary>
    private (StCellCoord Cell, double Time) _bomb;
    private Key? _held;

    private Player Me => game.MyPlayer;

    /// <summary>Plays until the game is decided, or for this time at most.</summary>
    public void Play(float seconds = 200)
    {
        if (game is MinigameAIBattle && !game.Game.TryActivateAIView(Me, true))
            game.Game.CreateAIView(Me, type: 2, time: 10, level: 10);
        for (var frame = 0; frame < seconds / Driver.Frame && game.IsPlaying; frame++)
        {
            // The sample's goal changes every 60 frames: frames 0 to 59 lead to (0, 3), frames 60
            // to 119 to (4, 3), and so on.
            Hold(game switch
            {
                MinigameAvoidWaterCannon cannons => Dodge(cannons),
                MinigameCatchVop swimmers => Catch(swimmers),
                MinigameCharacterMatching cards => Uncover(cards),
                MinigameSaveBox => Defend(),
                MinigameSample => GoTo(frame / 60 % 2 == 0 ? (0, 3) : (4, 3)),
                _ => null,
            });
            driver.Run();
        }
        Hold(null);
    }

    private static int Steps(StCellCoord from, StCellCoord to) => Math.Abs(from.X - to.X) + Math.Abs(from.Y - to.Y);

    private void Hold(Key? key)
    {
        if (_held == key)
            return;
        if (_held is { } old)
            driver.Release(old);
        if ((_held = key) is { } next)
            driver.Press(next);
    }

    /// <summary>
    /// Answers null while the key is down, so that Hold releases it and the next frame can press it
    /// again: Space, null, Space.
    /// </summary>
    private Key? Tap(Key key) => _held == key ? null : key;

    /// <summary>
    /// Takes only the first key of a new plan, so the way is worked out again in each frame.
    /// </summary>
    private Key? GoTo(StCellCoord cell) => _hands.Play([new Deed.Go(cell)]).First();

    /// <summary>
    /// Moves out of the cannons' lines and away from the bomb's mark. The shield is used only if it is too late for that.
    /// </summary>
    private Key? Dodge(MinigameAvoidWaterCannon cannons)
    {
        var (now, here) = (driver.Host.Clock.Time, Me.TargetCoord);
        var casting = cannons.Spawned.Where(static npc => npc.Player.ActivedSkillList.Count > 0).ToList();
        // The mark is the bot's own cell when the cast is noticed. No cast can move it for the
        // next 3.5 seconds.
        if (now > _bomb.Time + BombSeconds + 1 && casting.Exists(static npc => npc.Type == MinigameAvoidWaterCannon.ENpcType.kZezev))
            _bomb = (here, now);
        var isHit = casting.Exists(npc => Aims(npc, here)) || (IsMarked(here) && now > _bomb.Time + 1);
        // The frame check leaves frames without X in between, in which Hold releases it for
        // another press.
        if (driver.Host.Clock.Frame % 4 == 0 && isHit && !Me.HasShield)
            return Key.X;
        if (driver.Host.Clock.Frame % 10 == 0 && (Me.HasReverseController || Me.SpeedLevel < Me.SpeedStatLevel))
            return Key.Z;
        // Range takes a count, so x runs from 3 to 7 and y from 1 to 5. The nearest cell comes
        // first, and that is the bot's own cell if it is dry.
        var dry = from x in Enumerable.Range(3, 5)
                  from y in Enumerable.Range(1, 5)
                  let cell = new StCellCoord(x, y)
                  where !IsMarked(cell) && !cannons.Spawned.Any(npc => Aims(npc, cell))
                  orderby Steps(here, cell)
                  select cell;
        return GoTo(dry.FirstOrDefault(here));

        static bool Aims(MinigameAvoidWaterCannon.NpcInfo npc, StCellCoord cell) =>
            npc.IsCannon && (npc.Player.TargetCoord.X == cell.X || npc.Player.TargetCoord.Y == cell.Y);

        bool IsMarked(StCellCoord cell) => now < _bomb.Time + BombSeconds && Math.Abs(cell.X - _bomb.Cell.X) <= 1 && Math.Abs(cell.Y - _bomb.Cell.Y) <= 1;
    }

    private Key? Catch(MinigameCatchVop swimmers) =>
        swimmers.Score < swimmers.ClearScore && game.Core.Players.Where(static one => one.IsInBalloonState).MinBy(static one => one.Position.X) is { } first
            ? _hands.Play([new Deed.Touch(first)]).First()
            : null;

    /// <summary>Places a bubble on both cards of a pair. The bot knows where the pairs are.</summary>
    private Key? Uncover(MinigameCharacterMatching cards)
    {
        // A pair stays chosen while one of its cards is covered. Once the covered ones have
        // bubbles, next is null and the bot waits.
        var twins = cards.Dealt.GroupBy(static card => card.CharacterType).FirstOrDefault(static pair => pair.Any(static card => card.HasCamouflageBuff));
        var next = twins?.FirstOrDefault(card => card.HasCamouflageBuff && game.Game.GetBubble(card.TargetCoord) == null);
        return next == null ? null : next.TargetCoord == Me.TargetCoord ? Tap(Key.Space) : GoTo(next.TargetCoord);
    }

    private Key? Defend()
    {
        if (Me.IsInBalloonState)
            return Tap(Key.Z);
        var box = MinigameSaveBox.BoxCell;
        var threat = game.Core.GetAllBubbles().Where(bubble => bubble.Coordinate is var at && (at.X == box.X || at.Y == box.Y) && Steps(at, box) <= 2)
            .MinBy(bubble => Steps(bubble.Coordinate, Me.TargetCoord));
        return threat == null ? null : threat.Coordinate == Me.TargetCoord ? Tap(Key.Space) : GoTo(threat.Coordinate);
    }
}
