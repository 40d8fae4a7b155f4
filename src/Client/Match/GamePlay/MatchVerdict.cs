using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using static Kiv.Protocol.MatchResult;

namespace Kiv.Client.Match;

/// <summary>Reads from the server's result how the match ended for this user, and finds the player on whom the camera closes in.</summary>
internal sealed class MatchVerdict
{
    private readonly GameCore _core;
    private uint? _lastPopped;
    private uint? _lastCaught;

    public MatchVerdict(GameCore core)
    {
        _core = core;
        core.Events.RegisterEventCallback<PlayerDeathEventData>(death => _lastPopped = death.DeadPlayer.UID);
        core.Events.RegisterEventCallback<PlayerTurnedIntoPolymorphEventData>(turned =>
            _lastCaught = turned.BecomesHunter ? turned.TargetPlayer.UID : _lastCaught);
    }

    /// <param name="watchedUID">The player whom a spectator came to watch.</param>
    public MatchEnd Read(SCMatchResult result, int? watchedUID, bool hasQuit)
    {
        var isObserver = _core.MyPlayer == null;
        var shared = result.results.ElementAtOrDefault((int?)_core.MyPlayer?.UID ?? watchedUID ?? -1);
        var entry = shared ?? (isObserver ? result.results.Where(static one => one.nickname?.Length > 0).MinBy(static one => one.result_category) : null);
        var request = ResultUIRequestEventData.CreatFromResultToken(result, isObserver, shared?.result ?? MatchResultType.MRT_DRAW);
        return new MatchEnd(request with { IsWatching = isObserver && shared != null, HaveRivalsLeft = HaveRivalsLeft(result, shared) })
        {
            HasLeft = hasQuit,
            SlowMotionOn = entry != null && !hasQuit && IsSlow(result, entry) ? FindDecider() : null,
            Outcomes = _core.Players.Where(player => !hasQuit && player.UID < result.results.Count)
                .ToDictionary(static player => player.UID, player => result.results[(int)player.UID].result.ToClient()),
        };
    }

    /// <summary>
    /// Whether the user won because all rivals left. In a game of tag in which everyone was caught there are no rivals at the end, so it
    /// returns false.
    /// </summary>
    private static bool HaveRivalsLeft(SCMatchResult result, MatchResult? own)
    {
        var rivals = result.results.FindAll(one => one.result != MatchResultType.MRT_NONE && one.team != own?.team);
        return own is { result: MatchResultType.MRT_WIN } && rivals.Count > 0 && rivals.TrueForAll(static one => one.result == MatchResultType.MRT_QUIT);
    }

    private bool IsSlow(SCMatchResult result, MatchResult entry) => GameModesTable.GetTableRow((int)_core.CurrentGameMode) is { SlowMotion: true }
        && (_core.Type == EGameModeType.kZombie ? result.ShouldSerializewinning_team() && result.winning_team == (int)EWinningTeam.kZombie
            : entry.result_category <= MatchResultCategory.MRC_LOSE);

    private uint? FindDecider() => _core.Type switch
    {
        EGameModeType.kZombie => _lastCaught,
        EGameModeType.kSurvival => _core.Players.Find(static player => player.State is not Player.PlayerDeadState)?.UID ?? _lastPopped,
        // A player who has come back since then didn't decide the match. The last points were for something else, such as pearls.
        _ => _core.Players.Find(player => player.UID == _lastPopped)?.State is Player.PlayerDeadState ? _lastPopped : null,
    };
}
