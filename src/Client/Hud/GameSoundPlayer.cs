/*
 * Turns events of a match into sound clips. The constructor subscribes a handler for each kind of
 * event through Listen, and Dispose ends the subscriptions. Most handlers give a board position,
 * which IsHeard checks against the camera's view at that moment; sounds without a position always
 * play. Blasts and collected items also pass through a Climb, which raises the pitch while they
 * follow each other quickly.
 */
using System.Numerics;
using Kiv.Client.Util.Sound;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;

namespace Kiv.Client.Hud;

/// <summary>The sounds of what happens on the board, as far as it happens in view or just outside of it.</summary>
public sealed class GameSoundPlayer : IDisposable
{
    /// <summary>The part of the view beyond its edges that is still heard.</summary>
    private const float Margin = 0.125f;

    /// <summary>So many bubbles of one blast are heard one by one; more would drown everything else.</summary>
    private const int LongestChain = 4;
    /// <summary>
    /// Delays each further bubble of a blast: four start after 0, 0.07, 0.14 and 0.21 seconds.
    /// </summary>
    private const float SecondsBetweenBursts = 0.07f;

    /// <summary>
    /// The first two steps share a pitch, but they differ in their clip, see OnBurst.
    /// </summary>
    private readonly Climb _chain = new(0.4f, [0, 0, 1, 2, 3, 5, 7, 8, 10, 12]);
    private readonly Climb _items = new(2, [0, 2, 4, 7, 9, 12, 14, 16]);
    private readonly GameCore _core;
    private readonly Camera _camera;
    private readonly List<IDisposable> _callbacks = [];

    public GameSoundPlayer(GameCore core, Camera camera)
    {
        (_core, _camera) = (core, camera);
        Listen<PlayGameSoundEventData>(sound =>
        {
            // A single position decides alone. Otherwise one audible position in the list is
            // enough, and an event with neither plays everywhere.
            if (sound.SourcePosition is { } position ? IsHeard(position) : sound.SourcePositions?.Any(IsHeard) ?? true)
                Play(sound.SoundClipName);
        });
        Listen<PlacedBubbleEventData>(placed =>
        {
            // The view sounds the bubbles that skills make, each by its own row.
            if (SkillObjectTable.GetTableRow(SkillTable.GetTableRow(placed.BubbleItemId)?.ObjectID ?? 0) == null)
                Play("bubble-place", placed.Coord.Center);
        });
        Listen<InvokeBurstEventData>(OnBurst);
        Listen<InBubbledEventData>(trapped => Play("trapped", trapped.TargetPlayer.Position));
        Listen<PlayerEscapedEventData>(freed => Play("freed", freed.EscapedPlayer.Position));
        Listen<PlayerDeathEventData>(death => Play("popped", death.DeadPlayer.Position));
        Listen<RespawnEventData>(respawn => Play("returned", respawn.RespawnCoord.Center));
        // A warp sounds once: for its start if that is heard, else for its end, which Play then
        // checks itself.
        Listen<WarpStartEventData>(warp => Play("warp", IsHeard(warp.FromPos) ? warp.FromPos : warp.ToPos));
        Listen<ResKickBubbleEventData>(kicked =>
        {
            // Heard at the kicker, not at the bubble; if the kicker isn't found, the position is
            // null and nothing plays.
            foreach (var bubble in kicked.KickedBubbleList)
                Play("kick", core.GetPlayerByUID(bubble.KickerUID)?.Position);
        });
        Listen<ResPlayerTakeItemEventData>(taken =>
        {
            // Only items that the user's own player really got make a sound.
            if (taken is not { IsSuccess: true, TargetPlayer.IsMe: true })
                return;
            // An item may name its own clip, which keeps its pitch. Only the common clip climbs,
            // and only it moves _items on.
            var clip = IngameItemTable.GetTableRow(taken.ItemID)?.ItemTakenSound is { Length: > 0 } sound ? sound : "item";
            Play(clip, semitones: clip == "item" ? _items.Next(core.CurrentTime) : 0);
        });
        Listen<TileObjectChangeEventData>(change =>
        {
            if (change is { ChangeType: ETileObjectChange.kMoved, TileObj: TileObject block })
                Play("block-pushed", block.Coordinate.Center);
        });
        Listen<AirPlaneStartEventData>(_ => Play("airplane"));
    }

    public void Dispose()
    {
        foreach (var callback in _callbacks)
            callback.Dispose();
        _callbacks.Clear();
    }

    private void OnBurst(InvokeBurstEventData burst)
    {
        // One bubble covers many cells, so this counts the different Explosive values among the
        // cells in earshot, at most four.
        var count = burst.BurstList.Where(cell => IsHeard(cell.Coordinate.Center)).Select(cell => cell.Explosive).Distinct().Take(LongestChain).Count();
        for (var i = 0; i < count; i++)
        {
            // All turns of this loop have the same match time, so the bubbles of one blast climb
            // too. Three after a rest take the steps 0, 1 and 2: one "bubble-burst", then two
            // "bubble-chain" at 0 and 1 semitones.
            var height = _chain.Next(_core.CurrentTime);
            Play(_chain.IsFirst ? "bubble-burst" : "bubble-chain", i * SecondsBetweenBursts, height);
            // Only at the start of a chain, so a long one doesn't stack this clip.
            if (_chain.IsFirst)
                Play("water-rush");
        }
        // Once for a blast, however many boxes it breaks.
        if (burst.BurstList.Any(cell => cell.BurstType == EBurst.kHasBroken && IsHeard(cell.Coordinate.Center)))
            Play("box-broken");
    }

    private void Listen<T>(EventCallback<T> callback) where T : class, IKivEventData =>
        _callbacks.Add(_core.Events.RegisterEventCallback(callback));

    /// <summary>
    /// Without a position this stays silent, unlike the overload below, which doesn't ask where a
    /// sound comes from.
    /// </summary>
    private void Play(string clip, Vector2? position)
    {
        if (position is { } place && IsHeard(place))
            Play(clip);
    }

    private static void Play(string clip, float delay = 0, int semitones = 0) =>
        SoundClipController.Instance.PlayFXClip(clip, delay, semitones: semitones);

    private bool IsHeard(Vector2 position)
    {
        var view = _camera.ToView(position);
        // The view runs from 0 to 1 on both axes, so positions from -0.125 to 1.125 are heard.
        return view.X is >= -Margin and <= 1 + Margin && view.Y is >= -Margin and <= 1 + Margin;
    }

    /// <summary>A sound that rises while one follows the other.</summary>
    /// <param name="seconds">After a longer rest it begins anew.</param>
    private sealed class Climb(float seconds, int[] semitones)
    {
        /// <summary>
        /// So low that the first call is always further away than the allowed rest and begins at
        /// step 0.
        /// </summary>
        private float _last = float.MinValue;
        private int _step;

        /// <summary>
        /// Tells about the latest call of Next, so ask after it.
        /// </summary>
        public bool IsFirst => _step == 0;

        /// <summary>
        /// Returns the semitones for this sound and moves on; past the end the last height repeats.
        /// With a rest of 2 and the heights of _items, calls at 10, 11.5 and 14 give 0, 2 and 0.
        /// </summary>
        public int Next(float time)
        {
            // A replay may go back.
            _step = time >= _last && time - _last <= seconds ? Math.Min(_step + 1, semitones.Length - 1) : 0;
            _last = time;
            return semitones[_step];
        }
    }
}
