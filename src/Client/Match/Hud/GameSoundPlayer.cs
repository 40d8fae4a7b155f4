using System.Numerics;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>The sounds of what happens on the board, as far as it happens in view or just outside of it.</summary>
public sealed class GameSoundPlayer : IDisposable
{
    /// <summary>So many bubbles of one blast are heard one by one; more would drown everything else.</summary>
    private const int LongestChain = 4;
    private const float SecondsBetweenBursts = 0.07f;

    /// <summary>Water that runs over fewer cells rushes more softly.</summary>
    private const int LongRun = 3;
    private const float ShortRunDecibels = -3;

    /// <summary>By then the burst that traps somebody no longer covers the cry.</summary>
    private const float TrapDelay = 0.08f;

    private readonly Climb _chain = new(0.4f, [0, 0, 1, 2, 3, 5, 7, 8, 10, 12]);
    private readonly Climb _items = new(2, [0, 2, 4, 7, 9, 12, 14, 16]);
    private readonly MatchView _view;
    private readonly Earshot _ear;
    private readonly Footsteps _steps;
    private readonly Crowd _crowd = new();
    private readonly List<IDisposable> _callbacks = [];

    public GameSoundPlayer(MatchView view)
    {
        _view = view;
        _ear = new Earshot(view);
        _steps = new Footsteps(view, _ear, PlayStep);
        Listen<PlayGameSoundEventData>(sound =>
        {
            if (sound.SourcePosition is { } position)
                PlayIfHeard(ESoundRank.Skills, sound.SoundClipName, position);
            else if (sound.SourcePositions is { } positions)
                PlayIfHeard(ESoundRank.Skills, sound.SoundClipName, positions);
            else
                Play(ESoundRank.Skills, sound.SoundClipName);
        });
        Listen<PlacedBubbleEventData>(placed =>
        {
            // The view sounds the bubbles that skills make, each by its own row.
            if (SkillObjectTable.GetTableRow(SkillTable.GetTableRow(placed.BubbleItemId)?.ObjectID ?? 0) == null)
                PlayIfHeard(ESoundRank.Things, "bubble-place", placed.Coord.Center);
        });
        Listen<InvokeBurstEventData>(OnBurst);
        Listen<InBubbledEventData>(trapped =>
        {
            if (_ear.Hears(trapped.TargetPlayer.Position))
                Play(ESoundRank.People, "trapped", trapped.TargetPlayer.Position, TrapDelay);
        });
        Listen<PlayerEscapedEventData>(freed => PlayIfHeard(ESoundRank.People, "freed", freed.EscapedPlayer.Position));
        // The match puts the popped at once where they will come back.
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
            if (!taken.IsSuccess || taken.TargetPlayer != view.Watcher)
                return;
            var clip = IngameItemTable.GetTableRow(taken.ItemID)?.ItemTakenSound is { Length: > 0 } sound ? sound : "item";
            Play(ESoundRank.Things, clip, semitones: clip == "item" ? _items.Next(Core.CurrentTime) : 0);
        });
        Listen<TileObjectChangeEventData>(change =>
        {
            if (change is { ChangeType: ETileObjectChange.kMoved, TileObj: TileObject block })
                PlayIfHeard(ESoundRank.Things, "block-pushed", block.Coordinate.Center);
        });
        Listen<AirPlaneStartEventData>(_ => Play(ESoundRank.Things, "airplane"));
    }

    private GameCore Core => _view.Core;
    private double Now => _view.Host.Clock.UnscaledTime;

    /// <summary>Once a frame.</summary>
    public void Update() => _steps.Update();

    public void Dispose()
    {
        foreach (var callback in _callbacks)
            callback.Dispose();
        _callbacks.Clear();
    }

    private void OnBurst(InvokeBurstEventData burst)
    {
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

    private void Listen<T>(EventCallback<T> callback) where T : class, IKivEventData =>
        _callbacks.Add(Core.Events.RegisterEventCallback(callback));

    /// <summary>Once, at the first place that is in earshot.</summary>
    private void PlayIfHeard(ESoundRank rank, string clip, params IEnumerable<Vector2> positions)
    {
        foreach (var position in positions)
            if (_ear.Hears(position))
            {
                Play(rank, clip, position);
                return;
            }
    }

    /// <param name="at">Null for what sounds the same everywhere, like the user's own sounds.</param>
    private void Play(ESoundRank rank, string clip, Vector2? at = null, float delay = 0, int semitones = 0, float decibels = 0)
    {
        var place = at is { } position ? _ear.Place(position) : SoundPlace.Near;
        var share = _crowd.Admit(clip, rank, Now + delay, isOwn: place.Loudness == 1) * Earshot.FromDecibels(decibels);
        if (share > 0)
            SoundClipController.Instance.PlayFXClip(clip, delay, semitones: semitones, place: place with { Loudness = place.Loudness * share });
    }

    /// <summary>Steps have sources of their own: they must not cut off anything that matters more.</summary>
    private void PlayStep(string clip, SoundPlace place)
    {
        var share = _crowd.Admit(clip, ESoundRank.Steps, Now, isOwn: place.Loudness == 1);
        if (share > 0)
            SoundClipController.Instance.PlayClipExceptionally(clip, volume: place.Loudness * share, pan: place.Pan);
    }

    /// <summary>A sound that rises while one follows the other.</summary>
    /// <param name="seconds">After a longer rest it begins anew.</param>
    private sealed class Climb(float seconds, int[] semitones)
    {
        private float _last = float.MinValue;
        private int _step;

        public bool IsFirst => _step == 0;

        public int Next(float time)
        {
            // A replay may go back.
            _step = time >= _last && time - _last <= seconds ? Math.Min(_step + 1, semitones.Length - 1) : 0;
            _last = time;
            return semitones[_step];
        }
    }
}
