using Kiv.Simulation.Events;
using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>
/// Draws the players and everything above their heads. Where these would cover each other, this class alone decides who makes room: figures
/// move to the side, and names move up. The player whom the user steers or watches stays in place.
/// </summary>
public sealed class PlayerPart : MatchPart
{
    private const float ThrownHeight = 0.75f;

    // In cells. Players who are nearer to each other than the first value are drawn apart, but each by no more than the second value.
    // Otherwise they would seem to stand on another cell.
    private const float Crowded = 0.6f;
    private const float FarthestAside = 0.22f;

    /// <summary>The highest place of a name above its usual one, in cells. From farther away, nobody would see whose it is.</summary>
    private const float HighestName = 1.8f;

    /// <summary>Names that cover each other by less than this height only touch. In cells.</summary>
    private const float Touching = 0.01f;

    public PlayerPart(MatchView view) : base(view)
    {
        SyncToCore();
        Listen<PlayerAirborneEventData>(thrown => Find(thrown.TargetPlayer.UID)?.Motion.GlideToPlayer(thrown.Duration, ThrownHeight));
        // The match moves a popped player to the spawn point immediately, but the player must still be drawn at the old position.
        Listen<PlayerDeathEventData>(death => Find(death.DeadPlayer.UID)?.Motion.Hold());
        // After a lost connection, the messages about the pop and the return may arrive together. The state of the player then seems
        // unchanged, so the position is reset here.
        Listen<PlayerReviveEventData>(back => Find(back.RevivePlayer.UID)?.Motion.Snap());
        Listen<ZombieWarpPlayerEscapedEventData>(escape => Find(escape.Player.UID)?.HasGotAway = true);
        Listen<AcquiredItemEventdata>(gain => Find(gain.UID)?.Sign.ShowGain(gain));
        Listen<ResPlayerTakeItemEventData>(taken => Find(taken.TargetPlayer.UID)?.Sign.Worth.NoteItem(taken));
        Listen<SendInGameEmojiEventData>(emoji =>
        {
            if (Find(emoji.SenderPlayerUID) is { } sender)
                sender.Sign.Emoji.Show(emoji, sender.Motion.Position);
        });
        Listen<ScoreInfoEventData>(scores =>
        {
            foreach (var player in All)
                player.Sign.NoteScore(scores);
        });
    }

    public event Action<PlayerView>? Added;
    public event Action<PlayerView>? Removed;

    /// <summary>
    /// All players. Other classes only read this list. PERF: it is a list because loops over it run many times in each frame.
    /// </summary>
    public List<PlayerView> All { get; } = [];

    public PlayerSprites Sprites { get; } = new();

    /// <summary>Whether names and all other signs above the players' heads are shown.</summary>
    public bool ShowsSigns { get; set; } = true;

    public PlayerView? Find(uint uid)
    {
        foreach (var player in All)
            if (player.Player.UID == uid)
                return player;
        return null;
    }

    /// <summary>Creates a view for each player who has joined since the last call.</summary>
    public void SyncToCore()
    {
        foreach (var player in Core.Players)
            Add(player);
    }

    public void Add(Player player)
    {
        if (Find(player.UID) != null)
            return;
        All.Add(new PlayerView(View, player, Sprites));
        Added?.Invoke(All[^1]);
    }

    public void Remove(uint uid)
    {
        if (Find(uid) is not { } player)
            return;
        All.Remove(player);
        player.Dispose();
        Removed?.Invoke(player);
    }

    public override void Update(float delta)
    {
        while (All.Find(static player => player.Player.IsDisposed) is { } leaver)
            Remove(leaver.Player.UID);
        var ease = MathF.Min(1, delta * 12);
        for (var i = 0; i < All.Count; i++)
        {
            All[i].Aside += (RoomFor(i) - All[i].Aside) * ease;
            View.Host.Guard((player: All[i], delta), static call => call.player.Update(call.delta));
        }
        for (var i = 0; i < All.Count; i++)
            All[i].Sign.Rise(FindLift(i), ease);
    }

    public override void Draw(in Painter painter)
    {
        foreach (var player in All)
            player.Draw(painter);
    }

    /// <summary>Returns how far a player is drawn to the side because others are at the same place.</summary>
    private float RoomFor(int index)
    {
        var (player, aside) = (All[index], 0f);
        if (player.IsWatched || player.IsDead || player.Disguise != null)
            return 0;
        for (var i = 0; i < All.Count; i++)
        {
            var away = player.Motion.Position - All[i].Motion.Position;
            if (i != index && All[i] is { IsVisible: true, IsDead: false } && away.Length() < Crowded)
                aside += (Crowded - away.Length()) * (MathF.Abs(away.X) > 0.02f ? MathF.Sign(away.X) : index.CompareTo(i));
        }
        return Math.Clamp(aside, -FarthestAside, FarthestAside);
    }

    /// <summary>
    /// Returns how much higher a player's name must be, so that the names of players who stand together are above each other. Each name makes
    /// room for those of the players before it in the list, so their order stays the same.
    /// </summary>
    private float FindLift(int index)
    {
        var (area, lift) = (All[index].Sign.Area, 0f);
        if (All[index].IsWatched)
            return 0;
        // A name that makes room for one player can come to the name of another one.
        for (var round = 0; round < 3; round++)
            for (var i = 0; i < All.Count; i++)
            {
                var taken = Raise(All[i].Sign.Area, All[i].Sign.Lift);
                var covered = taken.Intersect(Raise(area, lift));
                if ((i < index || All[i].IsWatched) && covered is { Width: > 0, Height: > Touching })
                    lift = taken.Top - area.Bottom;
            }
        return lift <= HighestName ? lift : 0;
    }

    private static Rect Raise(Rect area, float lift) => area with { Y = area.Y + lift };
}
