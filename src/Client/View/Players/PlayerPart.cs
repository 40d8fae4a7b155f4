/*
 * Owns the PlayerView of each player in the match, and updates and draws them. Simulation events
 * are passed on to the view that Find returns for their UID; for an unknown UID it returns null
 * and the event is dropped. Other parts, such as PetPart, keep in step through Added and Removed.
 */
using System.Numerics;
using Kiv.Client.View.Map;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;

namespace Kiv.Client.View.Players;

/// <summary>The players and what floats over their heads.</summary>
public sealed class PlayerPart : MatchPart
{
    private const float ThrownHeight = 0.75f;

    private readonly List<PlayerView> _players = [];
    private readonly PlayerSprites _sprites = new();

    public PlayerPart(MatchView view) : base(view)
    {
        foreach (var player in Core.Players)
            Add(player);
        Listen<PlayerAirborneEventData>(thrown => Find(thrown.TargetPlayer.UID)?.Motion.GlideToPlayer(thrown.Duration, ThrownHeight));
        Listen<AcquiredItemEventdata>(gain =>
        {
            if (Core.IsMyPlayer(gain.UID) && gain.Count > 0)
                Find(gain.UID)?.ShowGain(gain.Count);
        });
        // The match puts the popped at once where they will come back.
        Listen<PlayerDeathEventData>(death => Find(death.DeadPlayer.UID)?.Motion.Hold());
        Listen<PlayerEscapedEventData>(escape => Find(escape.EscapedPlayer.UID)?.NoticeEscape(escape.Saviour));
    }

    public event Action<PlayerView>? Added;
    public event Action<PlayerView>? Removed;

    public IReadOnlyList<PlayerView> All => _players;

    public PlayerView? Find(uint uid)
    {
        foreach (var player in _players)
            if (player.Player.UID == uid)
                return player;
        return null;
    }

    /// <summary>For who joins a running match.</summary>
    public void Add(Player player)
    {
        // A UID has one view at most, so adding a player again does nothing and raises no event.
        if (Find(player.UID) != null)
            return;
        _players.Add(new PlayerView(View, player, _sprites));
        Added?.Invoke(_players[^1]);
    }

    public void Remove(uint uid)
    {
        if (Find(uid) is not { } player)
            return;
        _players.Remove(player);
        player.Dispose();
        // Listeners get a view that is already disposed and off the list; it serves them to
        // recognise what belongs to it.
        Removed?.Invoke(player);
    }

    public override void Update(float delta)
    {
        // The lambda is static and gets its values as an argument, so no closure is created per
        // player.
        foreach (var player in _players)
            View.Host.Guard((player, delta), static call => call.player.Update(call.delta));
        // Comes after the loop because it compares heads that the updates have just moved.
        SpreadSigns(delta);
    }

    /// <summary>The names of those who stand together are written above each other, always in the same order.</summary>
    private void SpreadSigns(float delta)
    {
        for (var i = 0; i < _players.Count; i++)
        {
            // A sign gives way only to earlier ones in the list, which keeps the order stable.
            // With an earlier head at 5, unlifted, and this one at 4.9, lift is 5 + 0 + 0.27 - 4.9
            // = 0.37.
            var (player, lift) = (_players[i], 0f);
            if (player.IsVisible)
                for (var j = 0; j < i; j++)
                    if (_players[j].IsVisible && _players[j].CoversSignAt(player.Head + new Vector2(0, lift)))
                        lift = _players[j].Head.Y + _players[j].SignLift + PlayerSign.LineHeight - player.Head.Y;
            // Eases towards the goal: at 60 frames a second by a fifth of the rest each time. The
            // limit of 1 prevents overshooting after a long frame.
            player.SignLift += (lift - player.SignLift) * MathF.Min(1, delta * 12);
        }
    }

    public override void Draw(in Painter painter)
    {
        foreach (var player in _players)
            player.Draw(painter);
    }
}
