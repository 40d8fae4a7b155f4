using System.Numerics;

namespace Kiv.Client.Match;

/// <summary>
/// Plays footsteps for the user's player and, more softly, for the nearest other players on the screen. Players who hide, ride or float
/// have none. A player who goes into a bush makes it rustle, even if nobody sees them in it.
/// </summary>
public sealed class Footsteps(MatchView view, Earshot ear, Action<string, SoundPlace> play)
{
    /// <summary>The distance in cells after which the same foot touches the ground again. Only one foot makes a sound.</summary>
    private const float Stride = 0.9f;

    /// <summary>A player who moves farther than this in one frame has not walked: a warp or a skill moved them.</summary>
    private const float Jump = 1;
    private const int MostOthers = 3;
    private const float FarthestOther = 14;
    private const float OthersDecibels = -8;

    /// <summary>For each player the last drawn position, and the distance in cells since the last footstep.</summary>
    private readonly Dictionary<PlayerView, (Vector2 At, float Gone)> _runs = [];

    /// <summary>Call this once a frame.</summary>
    public void Update()
    {
        foreach (var player in view.Players.All)
        {
            var at = player.Motion.Position;
            var last = _runs.GetValueOrDefault(player, (at, 0)).At;
            if (Advance(player) && IsHeard(player, Runs))
                Play(Ground(at), player);
            // Neighbouring bushes are one thicket, which rustles only once.
            if (!player.IsDead && IsBush(at) && !IsBush(last) && IsHeard(player, static other => !other.IsDead))
                Play("bush_in", player);
        }
    }

    private void Play(string clip, PlayerView player) =>
        play(clip, player.IsWatched ? SoundPlace.Near : ear.Place(player.Motion.Position, OthersDecibels));

    private bool IsBush(Vector2 at) => view.Sight.IsBush(new StCellCoord(at));

    /// <summary>Adds the distance that the player has walked. Returns true when a foot touches the ground.</summary>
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

    /// <param name="counts">Which other players can be nearer than this one.</param>
    private bool IsHeard(PlayerView player, Predicate<PlayerView> counts)
    {
        if (player.IsWatched)
            return true;
        var distance = Vector2.Distance(player.Motion.Position, ear.Ear);
        if (distance > FarthestOther || !ear.Hears(player.Motion.Position))
            return false;
        var nearer = 0;
        foreach (var other in view.Players.All)
            if (other != player && !other.IsWatched && counts(other) && Vector2.Distance(other.Motion.Position, ear.Ear) < distance)
                nearer++;
        return nearer < MostOthers;
    }

    private bool Runs(PlayerView player) =>
        player is { IsRunning: true, Disguise: null, Figure: { Vehicle: null, IsOnCloud: false, IsBubble: false } } && view.Fog.Shows(player.Motion.Position);

    private string Ground(Vector2 at) =>
        view.Art.Theme == "sea" || view.Core.TileAt(new StCellCoord(at))?.Visual.StartsWith("flow", StringComparison.Ordinal) == true ? "step-deepsea"
        : view.Art.Theme == "beach" ? "step-beach" : "step-forest";
}
