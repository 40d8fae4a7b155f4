using Kiv.Client.Minigames;
using Kiv.Client.Tutorials;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Journeys.Tutorials;
using Kiv.Simulation.Players;

namespace Kiv.Journeys.Minigames;

/// <summary>Plays a minigame by real keys, deciding anew in each frame. In battles the best computer player takes over.</summary>
internal sealed class MinigameBot(Driver driver, PlayedMinigame game)
{
    private readonly BotHands _hands = new(game.Game);
    private Key? _held;

    private Player Me => game.MyPlayer;

    /// <summary>Until the game is decided, or no longer than that.</summary>
    public void Play(float seconds = 200)
    {
        if (game is MinigameAIBattle && !game.Game.TryActivateAIView(Me, true))
            game.Game.CreateAIView(Me, type: 2, time: 10, level: 10);
        for (var frame = 0; frame < seconds / Driver.Frame && game.IsPlaying; frame++)
        {
            Hold(game switch
            {
                MinigameAvoidWaterCannon cannons => Dodge(cannons),
                MinigameCatchVop swimmers => Catch(swimmers),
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

    private Key? Tap(Key key) => _held == key ? null : key;

    private Key? GoTo(StCellCoord cell) => _hands.Play([new Deed.Go(cell)]).First();

    private Key? Dodge(MinigameAvoidWaterCannon cannons)
    {
        if (cannons.Spawned.Any(static npc => npc is { Type: MinigameAvoidWaterCannon.ENpcType.kZezev, Player.ActivedSkillList.Count: > 0 }) && !Me.HasShield)
            return Tap(Key.X);
        if ((Me.HasReverseController || Me.SpeedLevel < Me.SpeedStatLevel) && driver.Host.Clock.Frame % 10 == 0)
            return Key.Z;
        var aimed = cannons.Spawned.Where(static npc => npc.IsCannon).Select(static npc => npc.Player.TargetCoord).ToList();
        var dry = from x in Enumerable.Range(3, 5)
                  from y in Enumerable.Range(1, 5)
                  let cell = new StCellCoord(x, y)
                  where !aimed.Exists(cannon => cannon.X == x || cannon.Y == y)
                  orderby Steps(Me.TargetCoord, cell)
                  select cell;
        return GoTo(dry.FirstOrDefault(Me.TargetCoord));
    }

    private Key? Catch(MinigameCatchVop swimmers) =>
        swimmers.Score < swimmers.ClearScore && game.Core.Players.Where(static one => one.IsInBalloonState).MinBy(static one => one.Position.X) is { } first
            ? _hands.Play([new Deed.Touch(first)]).First()
            : null;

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
