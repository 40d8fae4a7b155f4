using System.Numerics;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>Draws the players and everything above their heads.</summary>
public sealed class PlayerPart : MatchPart
{
    private const float ThrownHeight = 0.75f;

    // In cells. Players who are nearer to each other than the first value are drawn apart, but each by no more than the second value.
    // Otherwise they would seem to stand on another cell.
    private const float Crowded = 0.9f;
    private const float FarthestAside = 0.42f;
    private const float FarthestBack = 0.4f;
    private const float SamePlace = 0.2f;

    /// <summary>How much a distance upwards counts. Figures are higher than a cell, so they also cover those in the row above.</summary>
    private const float Upwards = 0.6f;

    /// <summary>
    /// How much the side to which a player has already moved counts beside the real position. Otherwise players in one column would tremble.
    /// </summary>
    private const float Loyalty = 0.4f;

    /// <summary>Half the width of a number or another small sign, in cells.</summary>
    internal const float SmallSign = 0.2f;

    /// <summary>The opacity of others' signs over the player whom the user steers or watches.</summary>
    private const float OverUser = 0.2f;

    /// <summary>In cells. A sign that covers so much of the user's player has faded completely.</summary>
    private const float FadeOverUser = 0.25f;

    /// <summary>The middle of a figure, relative to the player's position, and half its size.</summary>
    private static readonly Vector2 FigureMiddle = new(0, 0.35f), FigureHalf = new(0.4f, 0.7f);

    private readonly List<PlayerView> _players = [];

    public PlayerPart(MatchView view) : base(view)
    {
        SyncToCore();
        Listen<PlayerAirborneEventData>(thrown => Find(thrown.TargetPlayer.UID)?.Motion.GlideToPlayer(thrown.Duration, ThrownHeight));
        // The match moves a popped player to the spawn point immediately, but the player must still be drawn at the old position.
        Listen<PlayerDeathEventData>(death => Find(death.DeadPlayer.UID)?.Motion.Hold());
        // After a lost connection, the messages about the pop and the return may arrive together. The state of the player then seems
        // unchanged, so the position is reset here.
        Listen<PlayerReviveEventData>(back => Find(back.RevivePlayer.UID)?.Motion.Snap());
        Listen<PlayerEscapedEventData>(escape => Find(escape.EscapedPlayer.UID)?.NoticeEscape(escape.Saviour));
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
            foreach (var player in _players)
                player.Sign.NoteScore(scores);
        });
    }

    public event Action<PlayerView>? Added;
    public event Action<PlayerView>? Removed;

    /// <summary>
    /// All players. Other classes only read this list. PERF: it is a list because loops over it run many times in each frame.
    /// </summary>
    public List<PlayerView> All => _players;

    public PlayerSprites Sprites { get; } = new();

    /// <summary>Whether names and all other signs above the players' heads are shown.</summary>
    public bool ShowsSigns { get; set; } = true;

    public PlayerView? Find(uint uid)
    {
        foreach (var player in _players)
            if (player.Player.UID == uid)
                return player;
        return null;
    }

    /// <summary>
    /// Returns the opacity of a sign. Users must always see their own figure, so the signs of others are see-through over it.
    /// </summary>
    /// <param name="radius">Half the width of the sign, in cells.</param>
    public float OpacityAt(Vector2 middle, float radius)
    {
        if (View.Watcher is not { } user)
            return 1;
        var gap = Vector2.Abs(middle - user.Position - FigureMiddle) - FigureHalf - new Vector2(radius);
        return Math.Clamp(1 + MathF.Max(gap.X, gap.Y) / FadeOverUser, OverUser, 1);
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
        _players.Add(new PlayerView(View, player, Sprites));
        Added?.Invoke(_players[^1]);
    }

    public void Remove(uint uid)
    {
        if (Find(uid) is not { } player)
            return;
        _players.Remove(player);
        player.Dispose();
        Removed?.Invoke(player);
    }

    public override void Update(float delta)
    {
        while (_players.Find(static player => player.Player.IsDisposed) is { } leaver)
            Remove(leaver.Player.UID);
        var ease = MathF.Min(1, delta * 12);
        for (var i = 0; i < _players.Count; i++)
        {
            _players[i].Aside += (RoomFor(i) - _players[i].Aside) * ease;
            View.Host.Guard((player: _players[i], delta), static call => call.player.Update(call.delta));
        }
        HideSigns(delta);
    }

    public override void Draw(in Painter painter)
    {
        foreach (var player in _players)
            player.Draw(painter);
    }

    /// <summary>
    /// Returns how far a player is drawn to the side because others are at the same place. A player between others is drawn behind them
    /// instead, a little higher. The player whom the user steers or watches is never moved.
    /// </summary>
    private Vector2 RoomFor(int index)
    {
        var (player, aside, crowding) = (_players[index], 0f, 0f);
        PlayerView? user = null;
        if (player.Player == View.Watcher || player.IsDead || player.Disguise != null)
            return Vector2.Zero;
        for (var i = 0; i < _players.Count; i++)
        {
            var side = player.Motion.Position.X - _players[i].Motion.Position.X + Loyalty * (player.Aside.X - _players[i].Aside.X);
            if (_players[i].Player == View.Watcher)
                user = _players[i];
            else if (i != index && Crowding(player, _players[i]) is > 0 and var one)
                (aside, crowding) = (aside + one * (MathF.Abs(side) > 0.02f ? MathF.Sign(side) : index.CompareTo(i)), crowding + one);
        }
        if (user != null)
        {
            // Nobody stays behind the user. Players at the user's place go to the side on which the others leave room.
            var side = player.Motion.Position.X - user.Motion.Position.X + Loyalty * player.Aside.X;
            aside += 2 * Crowding(player, user) * ((MathF.Abs(side) < SamePlace ? aside + player.Aside.X : side) < 0 ? -1 : 1);
        }
        var back = player.IsTrapped ? 0 : Math.Clamp((crowding - MathF.Abs(aside)) / 2, 0, FarthestBack);
        // Players who stand still seem to be on their own cell.
        var fromMiddle = player.Player.Toward == EDirectionType.kNone ? player.Motion.Position.X - MathF.Floor(player.Motion.Position.X) - 0.5f : 0;
        return new Vector2(Math.Clamp(aside, MathF.Min(0, -FarthestAside - fromMiddle), MathF.Max(0, FarthestAside - fromMiddle)), back);
    }

    /// <summary>
    /// Trapped players only make room for each other on one cell. Otherwise they stay where they are, because others want to touch them there.
    /// </summary>
    private static float Crowding(PlayerView player, PlayerView other) =>
        other is { IsVisible: true, IsDead: false } && (!player.IsTrapped || other.IsTrapped)
            ? MathF.Max(0, Crowded - ((player.Motion.Position - other.Motion.Position) * new Vector2(1, player.IsTrapped ? 1 : Upwards)).Length()) : 0;

    /// <summary>
    /// Only players who stand alone, and not below the clock, have a name and numbers. Those of the player whom the user steers or watches
    /// always stay, and those of the king, with the hearts.
    /// </summary>
    private void HideSigns(float delta)
    {
        for (var i = 0; i < _players.Count; i++)
        {
            var sign = _players[i].Sign;
            var isInTheWay = View.Camera.IsUnderClock(_players[i].Head);
            for (var j = 0; j < _players.Count && !isInTheWay; j++)
                isInTheWay = i != j && sign.IsInTheWayOf(_players[j]);
            sign.MakeRoom(isInTheWay && !sign.IsMarked && _players[i].Player.RezozeroState < 0, delta);
        }
    }
}
