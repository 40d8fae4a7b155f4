using Kiv.Tables.Match;

namespace Kiv.Client.Match;

public sealed partial class GameReplayComponent
{
    /// <summary>
    /// Selects the parts of a replay that are played, and the speed of each part. Everything between the parts is skipped. Without any
    /// parts, the whole replay is played.
    /// </summary>
    /// <param name="Entries">The parts of the replay, ordered by their start times.</param>
    public readonly record struct StPlayConfigure(IReadOnlyList<StPlayConfigure.StEntry>? Entries)
    {
        public static StPlayConfigure PlayAll => default;

        public int? EndTimeInMs => Entries is [.., var last] ? last.EndTimeInMs : null;

        public void AssertIfInvalid()
        {
            foreach (var (before, entry) in Entries?.Zip(Entries.Skip(1)) ?? [])
            {
                if (entry.StartTimeInMs < before.StartTimeInMs)
                    throw new ArgumentException("StartTimeInMs must be ascent ordered");
                if (entry.StartTimeInMs < before.EndTimeInMs)
                    throw new ArgumentException($"Cannot be start({entry.StartTimeInMs}) before previous playing ends({before.EndTimeInMs})");
            }
        }

        /// <summary>Finds the part of the replay that contains this time.</summary>
        public bool TryGetEntry(float timeInSec, out StEntry entry)
        {
            var found = FindUnfinished(timeInSec) is { } next && next.StartTimeInMs <= ToMs(timeInSec) ? next : (StEntry?)null;
            entry = found ?? default;
            return found != null;
        }

        /// <summary>
        /// Returns how far the replay advances in this frame. Between two parts it jumps to the start of the next one; after the last part
        /// it stands still.
        /// </summary>
        public StTimeAmplification GetTimeDelta(float currentTimeInSec, float timeDeltaInSec)
        {
            if (Entries is null or [])
                return new(timeDeltaInSec, 1);
            if (FindUnfinished(currentTimeInSec) is not { } next)
                return StTimeAmplification.StoppedTime;
            var gap = next.StartTimeInMs - ToMs(currentTimeInSec);
            return gap > 0 ? new(gap.MsToSec(), 1) : new(timeDeltaInSec, next.PlaySpeed);
        }

        private static int ToMs(float seconds) => (int)Math.Max(0, seconds * 1000);

        private StEntry? FindUnfinished(float timeInSec) => Entries?.Cast<StEntry?>().FirstOrDefault(entry => entry!.Value.EndTimeInMs >= ToMs(timeInSec));

        /// <param name="FocusPlayerUID">The player on whom the camera closes in. Null to show the whole board.</param>
        public readonly record struct StEntry(int StartTimeInMs, int PlayTimeInMs, float PlaySpeed, uint? FocusPlayerUID = null)
        {
            public int EndTimeInMs => StartTimeInMs + PlayTimeInMs;
        }

        public readonly record struct StTimeAmplification(float TimeDelta, float TimeScale)
        {
            public static StTimeAmplification StoppedTime => default;
        }
    }
}
