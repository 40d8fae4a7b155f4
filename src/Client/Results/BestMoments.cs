using Kiv.Client.Match;
using Kiv.Engine.Ui;
using static Kiv.Client.Match.GameReplayComponent;

namespace Kiv.Client.Results;

/// <summary>
/// A film of the user's pops, taken from the match's recording. If the user has popped nobody, it shows the best player's pops. It runs at full
/// speed until just before each pop, and then in slow motion.
/// </summary>
public static class BestMoments
{
    private const int MostPops = 5, RunUpMs = 2200, SlowBeforeMs = 300, SlowAfterMs = 700;
    private const float SlowSpeed = 0.4f;

    /// <summary>The player whose pops are shown; null if there were no pops or there is no recording.</summary>
    public static PlayerSlotData? FindStar(FinishedMatch match)
    {
        if (match.IsRehearsal || !match.IsRecorded)
            return null;
        return new[] { match.Me, match.FindMvp(), match.Cast.Slots.MaxBy(PopsOf) }.FirstOrDefault(slot => slot != null && PopsOf(slot) > 0);

        int PopsOf(PlayerSlotData slot) => (int)match.ResultOf(slot).kills;
    }

    public static void Show(FinishedMatch match)
    {
        if (FindStar(match) is not { } star || match.Recording is not { } recording)
            return;
        var data = DataManager.GamePlay.CustomData;
        data.FlashbackPlayData = recording;
        data.FlashbackPlayConfigure = Cut(GameReplayContext.ParseProtobuf(recording), (uint)star.UID);
        // Afterwards, the next step is to leave and not to watch them again.
        EventSystem.Current?.ForgetFocus();
        UISceneManager.MoveNext(StageEnum.kGameFlashback);
    }

    public static StPlayConfigure Cut(GameReplayContext replay, uint player)
    {
        var pops = replay.Messages.Where(record => record.MessageType == MessageType.sc_match_dead
            && record.GetMessage() is SCMatchDead death && death.ShouldSerializetoucher_id() && death.toucher_id == player && death.object_id != player);
        // A moment ends before the star is trapped in turn.
        var traps = replay.Messages.Where(record => record.MessageType == MessageType.sc_match_in_bubble
            && record.GetMessage() is SCMatchInBubble trap && trap.object_id == player).Select(static record => (int)record.Timestamp).ToList();
        List<StPlayConfigure.StEntry> windows = [];
        foreach (var at in pops.Select(static record => (int)record.Timestamp).TakeLast(MostPops))
        {
            Add(at - RunUpMs, at - SlowBeforeMs, speed: 1);
            Add(at - SlowBeforeMs, traps.Where(trap => trap > at).Append(at + SlowAfterMs).Min(), SlowSpeed);
        }
        return new(windows);

        void Add(int from, int to, float speed)
        {
            from = Math.Max(from, windows.Count > 0 ? windows[^1].EndTimeInMs : 0);
            if (to > from)
                windows.Add(new(from, to - from, speed, player));
        }
    }
}
