using System.Numerics;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>Plays the sounds of events that happen on the visible part of the board or just outside it.</summary>
public sealed class GameSoundPlayer : IDisposable
{
    /// <summary>When many bubbles burst in a chain, only this many are heard. More would cover all other sounds.</summary>
    private const int LongestChain = 4;
    private const float SecondsBetweenBursts = 0.07f;

    /// <summary>Water that spreads over fewer cells than this sounds softer.</summary>
    private const int LongRun = 3;
    private const float ShortRunDecibels = -3;

    /// <summary>The cry of a trapped player starts this many seconds late. Otherwise the sound of the burst would cover it.</summary>
    private const float TrapDelay = 0.08f;

    /// <summary>How long a sound fades out if it ends early.</summary>
    private const float EndSeconds = 0.1f;

    private readonly Climb _chain = new(0.4f, [0, 0, 1, 2, 3, 5, 7, 8, 10, 12]);
    private readonly Climb _items = new(2, [0, 2, 4, 7, 9, 12, 14, 16]);
    private readonly MatchView _view;
    private readonly Earshot _ear;
    private readonly Footsteps _steps;
    private readonly Crowd _crowd = new();
    private readonly List<IDisposable> _callbacks = [];

    /// <summary>The sounds that can end early, by their causes.</summary>
    private readonly Dictionary<object, AudioPlayInfo> _endable = [];

    public GameSoundPlayer(MatchView view)
    {
        _view = view;
        _ear = new Earshot(view);
        _steps = new Footsteps(view, _ear, PlayStep);
        Listen<PlayGameSoundEventData>(sound =>
        {
            var playing = sound.SourcePosition is { } position ? PlayIfHeard(ESoundRank.Skills, sound.SoundClipName, position)
                : sound.SourcePositions is { } positions ? PlayIfHeard(ESoundRank.Skills, sound.SoundClipName, positions)
                : Play(ESoundRank.Skills, sound.SoundClipName);
            if (sound.Cause != null)
                _endable[sound.Cause] = playing;
        });
        Listen<StopGameSoundEventData>(stop =>
        {
            if (_endable.Remove(stop.Cause, out var playing))
                playing.Stop(EndSeconds);
        });
        Listen<PlacedBubbleEventData>(placed =>
        {
            // Bubbles that skills create have sounds of their own, which the match view plays.
            if (SkillObjectTable.GetTableRow(SkillTable.GetTableRow(placed.BubbleItemId)?.ObjectID ?? 0) == null)
                PlayIfHeard(ESoundRank.Things, "bubble-place", placed.Coord.Center);
        });
        Listen<InvokeBurstEventData>(OnBurst);
        Listen<InBubbledEventData>(trapped =>
        {
            // The user has an alarm instead.
            if (!trapped.TargetPlayer.IsMe && _ear.Hears(trapped.TargetPlayer.Position))
                Play(ESoundRank.People, "trapped", trapped.TargetPlayer.Position, TrapDelay);
        });
        Listen<PlayerEscapedEventData>(freed => PlayIfHeard(ESoundRank.People, "freed", freed.EscapedPlayer.Position));
        // The match moves a popped player to the spawn point immediately, so the sound uses the position at which the player is still
        // drawn.
        Listen<PlayerDeathEventData>(death =>
            PlayIfHeard(ESoundRank.People, "popped", view.Players.Find(death.DeadPlayer.UID)?.Motion.Position ?? death.DeadPlayer.Position));
        Listen<RespawnEventData>(respawn => PlayIfHeard(ESoundRank.People, "returned", respawn.RespawnCoord.Center));
        Listen<WarpStartEventData>(warp => PlayIfHeard(ESoundRank.Things, "warp", warp.FromPos, warp.ToPos));
        Listen<ResKickBubbleEventData>(kicked =>
        {
            foreach (var bubble in kicked.KickedBubbleList)
                if (Core.GetPlayerByUID(bubble.KickerUID) is { } kicker)
                    PlayIfHeard(ESoundRank.Things, "kick", kicker.Position);
        });
        Listen<ResPlayerTakeItemEventData>(taken =>
        {
            if (!taken.IsSuccess || !taken.TargetPlayer.IsMe)
                return;
            var clip = IngameItemTable.GetTableRow(taken.ItemID)?.ItemTakenSound is { Length: > 0 } sound ? sound : "item";
            Play(ESoundRank.Things, clip, semitones: clip == "item" ? _items.Next(Core.CurrentTime) : 0);
        });
        Listen<TileObjectChangeEventData>(change =>
        {
            if (change is { ChangeType: ETileObjectChange.kMoved, TileObj: TileObject block })
                PlayIfHeard(ESoundRank.Things, "block-pushed", block.Coordinate.Center);
        });
        Listen<AirPlaneStartEventData>(_ => Play(ESoundRank.Things, "airplane", isMustAlive: true));
    }

    private GameCore Core => _view.Core;
    private double Now => _view.Host.Clock.UnscaledTime;

    /// <summary>Call this once a frame.</summary>
    public void Update() => _steps.Update();

    public void Dispose()
    {
        foreach (var callback in _callbacks)
            callback.Dispose();
        _callbacks.Clear();
    }

    private void OnBurst(InvokeBurstEventData burst)
    {
        if (!burst.BurstList.Any(cell => _view.IsRecent(cell.InvokeTimestamp)))
            return;
        var bubbles = burst.BurstList.Where(cell => _ear.Hears(cell.Coordinate.Center)).Select(static cell => cell.Explosive).Distinct().Take(LongestChain);
        foreach (var (i, bubble) in bubbles.Index())
        {
            var height = _chain.Next(Core.CurrentTime);
            Play(ESoundRank.Bursts, _chain.IsFirst ? "bubble-burst" : "bubble-chain", bubble.Coordinate.Center, i * SecondsBetweenBursts, height);
            if (!_chain.IsFirst)
                continue;
            var run = burst.BurstList.Where(cell => cell.Explosive == bubble).Max(cell => StCellCoord.CalcBetweenCellCount(cell.Coordinate, bubble.Coordinate));
            Play(ESoundRank.Bursts, "water-rush", bubble.Coordinate.Center, decibels: run < LongRun ? ShortRunDecibels : 0);
        }
        var broken = burst.BurstList.Where(static cell => cell.BurstType == EBurst.kHasBroken);
        PlayIfHeard(ESoundRank.Things, "box-broken", broken.Select(static cell => cell.Coordinate.Center));
        var shielded = Core.Players.Where(player => player.HasShield && burst.BurstList.Any(cell => cell.Coordinate == player.TargetCoord));
        PlayIfHeard(ESoundRank.Skills, "shield-hit", shielded.Select(static player => player.Position));
    }

    /// <summary>Leaves out old events. After a lost connection, they all arrive at once.</summary>
    private void Listen<T>(EventCallback<T> callback) where T : class, IKivEventData => _callbacks.Add(Core.Events.RegisterEventCallback<T>(eventData =>
    {
        if (eventData is not ITimeBaseEvent timed || _view.IsRecent(timed))
            callback(eventData);
    }));

    private AudioPlayInfo PlayIfHeard(ESoundRank rank, string clip, Vector2 position) =>
        _ear.Hears(position) ? Play(rank, clip, position) : AudioPlayInfo.Empty;

    /// <summary>Plays the clip once, at the first of the positions that the user can hear.</summary>
    private AudioPlayInfo PlayIfHeard(ESoundRank rank, string clip, params IEnumerable<Vector2> positions)
    {
        foreach (var position in positions)
            if (_ear.Hears(position))
                return Play(rank, clip, position);
        return AudioPlayInfo.Empty;
    }

    /// <param name="at">Null for a sound that has no place on the board, such as the user's own sounds.</param>
    /// <param name="isMustAlive">Whether newer effects must not interrupt this one. Only long sounds need this.</param>
    private AudioPlayInfo Play(
        ESoundRank rank, string clip, Vector2? at = null, float delay = 0, int semitones = 0, float decibels = 0, bool isMustAlive = false)
    {
        if (_view.IsSkipping)
            return AudioPlayInfo.Empty;
        var place = at is { } position ? _ear.Place(position) : SoundPlace.Near;
        var share = _crowd.Admit(clip, rank, Now + delay, isOwn: place.Loudness == 1) * Earshot.FromDecibels(decibels);
        return share > 0
            ? SoundClipController.Instance.PlayFXClip(clip, delay, isMustAlive, semitones: semitones, place: place with { Loudness = place.Loudness * share })
            : AudioPlayInfo.Empty;
    }

    /// <summary>Footsteps and rustling bushes use separate audio sources, so that they never cut off a more important sound.</summary>
    private void PlayStep(string clip, SoundPlace place)
    {
        var share = _crowd.Admit(clip, ESoundRank.Steps, Now, isOwn: place.Loudness == 1);
        if (share > 0)
            SoundClipController.Instance.PlayClipExceptionally(clip, volume: place.Loudness * share, pan: place.Pan);
    }

    /// <summary>Raises the pitch of a sound each time it repeats quickly.</summary>
    /// <param name="seconds">After a pause longer than this, the pitch starts again at the lowest step.</param>
    private sealed class Climb(float seconds, int[] semitones)
    {
        private float _last = float.MinValue;
        private int _step;

        public bool IsFirst => _step == 0;

        public int Next(float time)
        {
            // The time can also go backwards, because a user can rewind a replay.
            _step = time >= _last && time - _last <= seconds ? Math.Min(_step + 1, semitones.Length - 1) : 0;
            _last = time;
            return semitones[_step];
        }
    }
}
