using Kiv.Tables.Match;

namespace Kiv.Client.Match;

public sealed partial class GameReplayComponent
{
    /// <summary>A cut of a replay: windows that are played at speeds of their own, and nothing between them. Without any, all is played.</summary>
    /// <param name="Entries">In the order of their starts.</param>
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

        /// <summary>The window that holds the time, both its ends included.</summary>
        public bool TryGetEntry(float timeInSec, out StEntry entry)
        {
            var found = FindUnfinished(timeInSec) is { } next && next.StartTimeInMs <= ToMs(timeInSec) ? next : (StEntry?)null;
            entry = found ?? default;
            return found != null;
        }

        /// <summary>How far the replay's clock goes in this frame: outside the windows it leaps to the next, after the last it stands.</summary>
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

        /// <param name="FocusPlayerUID">Whom the camera closes in on; null for the whole board.</param>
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
