using System.Numerics;

namespace Kiv.Client.Match;

/// <summary>
/// The steps of the runners in sight: the user's own, and softly those of the nearest others. Players who hide, ride or float make none.
/// </summary>
public sealed class Footsteps(MatchView view, Earshot ear, Action<string, SoundPlace> play)
{
    /// <summary>Cells after which a runner sets down the same foot again. Only that foot has a sound.</summary>
    private const float Stride = 0.9f;

    /// <summary>Nobody runs so far in one frame: a gate or a skill has moved the player.</summary>
    private const float Jump = 1;
    private const int MostOthers = 3;
    private const float FarthestOther = 14;
    private const float OthersDecibels = -8;

    /// <summary>Where each player was drawn last, and how many cells ago its last step was.</summary>
    private readonly Dictionary<PlayerView, (Vector2 At, float Gone)> _runs = [];

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        foreach (var player in view.Players.All)
            if (Advance(player) && IsHeard(player))
                play(Ground(player.Motion.Position), player.Player == view.Watcher ? SoundPlace.Near : ear.Place(player.Motion.Position, OthersDecibels));
    }

    /// <summary>True when the foot comes down.</summary>
    private bool Advance(PlayerView player)
    {
        var at = player.Motion.Position;
        var (last, gone) = _runs.GetValueOrDefault(player, (at, 0));
        var way = Vector2.Distance(last, at);
        gone = !Runs(player) ? Stride / 2 : way < Jump ? gone + way : gone;
        var isDown = gone >= Stride;
        _runs[player] = (at, isDown ? gone - Stride : gone);
        return isDown;
    }

    private bool IsHeard(PlayerView player)
    {
        if (player.Player == view.Watcher)
            return true;
        var distance = Vector2.Distance(player.Motion.Position, ear.Ear);
        if (distance > FarthestOther || !ear.Hears(player.Motion.Position))
            return false;
        var nearer = 0;
        foreach (var other in view.Players.All)
            if (other != player && other.Player != view.Watcher && Runs(other) && Vector2.Distance(other.Motion.Position, ear.Ear) < distance)
                nearer++;
        return nearer < MostOthers;
    }

    private bool Runs(PlayerView player) =>
        player is { IsRunning: true, Disguise: null, Figure: { Vehicle: null, IsOnCloud: false, IsBubble: false } } && view.Fog.Shows(player.Motion.Position);

    private string Ground(Vector2 at) =>
        view.Art.Theme == "sea" || view.Core.TileAt(new StCellCoord(at))?.Visual.StartsWith("flow", StringComparison.Ordinal) == true ? "step-deepsea"
        : view.Art.Theme == "beach" ? "step-beach" : "step-forest";
}
