namespace Kiv.Simulation.World;

/// <summary>Scores, teams, the last phase of the match, and how popped players come back.</summary>
public abstract partial class GameCore
{
    private const float DefaultBubbleExplodeTime = 2.5f;

    private readonly Dictionary<int, int> _reviveCounts = [];
    private ScoreInfoEventData? _scoreInfo;

    /// <summary>Whether the last phase has begun. Bubbles now burst sooner, and cooldowns have another length.</summary>
    public bool EnabledFeverMode { get; set; }

    /// <summary>The player who is the juggernaut; <see cref="NoPlayerUID"/> for none.</summary>
    public uint CurrentRezozeroPlayerUID { get; set; } = NoPlayerUID;

    /// <summary>How many players are still in the match, as the server has reported.</summary>
    public uint AliveUserCount { get; set; }

    /// <summary>Whether a team has reached the goal.</summary>
    public bool IsGameEnd => _scoreInfo is { GoalScore: >= 0 } info && info.TeamScoreMap.Values.Any(score => score >= info.GoalScore);

    private GameModesTable.GameModesData? FeverMode => EnabledFeverMode ? GameModesTable.GetTableRow((int)CurrentGameMode) : null;

    public bool TryGetScoreInfo(out ScoreInfoEventData? info)
    {
        info = _scoreInfo;
        return info != null;
    }

    public uint GetUserScore(uint uid) => _scoreInfo?.UserScoreMap.GetValueOrDefault(uid) ?? 0;

    /// <summary>Returns the player's place by score. Equal players share the lower place, so only a player ahead of all others is the first.</summary>
    public int GetScorePlace(Player player)
    {
        var (place, score) = (0, GetUserScore(player.UID));
        foreach (var other in Players)
            place += GetUserScore(other.UID) >= score ? 1 : 0;
        return place;
    }

    /// <summary>Returns the scores of the player's own team and of its first opponent.</summary>
    public bool TryGetLeftRightTeamScore(ScoreInfoEventData? info, out uint left, out uint right)
    {
        left = right = 0;
        if (info == null || GetMyPlayerOrFirstPlayer() is not { } player)
            return false;
        left = info.GetTeamScore((uint)player.Team);
        right = info.GetFirstOtherTeamScore((uint)player.Team);
        return true;
    }

    public ETeamState GetTeamState(int team) => MyPlayer == null ? ETeamState.kNone
        : team < 0 || team == MyPlayer.Team ? ETeamState.kAlly : ETeamState.kOpponent;

    public ETeamState GetTeamStateZombieMatch(Player player) => MyPlayer == null ? ETeamState.kNone
        : MyPlayer.HasZombiePolymorphBuff == player.HasZombiePolymorphBuff ? ETeamState.kAlly : ETeamState.kOpponent;

    /// <summary>Returns 1 for a hunter in the mode "tag" and for a juggernaut, and 0 for their opponents.</summary>
    public int GetTeamIdByGameMode(Player player) =>
        ScoringMatchType == ScoringMatchType.SMT_ZOMBIE ? player.HasZombiePolymorphBuff ? 1 : 0
        : CurrentRezozeroPlayerUID == NoPlayerUID ? INVALID_TEAM_ID
        : CurrentRezozeroPlayerUID == player.UID ? 1 : 0;

    public void OnFinishedRefreshPlayerAbnormality(Player player)
    {
        if (CurrentRezozeroPlayerUID == NoPlayerUID)
        {
            if (player.RezozeroState >= 0)
                CurrentRezozeroPlayerUID = player.UID;
        }
        else if (CurrentRezozeroPlayerUID == player.UID && player.RezozeroState < 0)
        {
            CurrentRezozeroPlayerUID = NoPlayerUID;
        }
    }

    public void SetFeverModeOn()
    {
        if (!EnabledFeverMode)
        {
            EnabledFeverMode = true;
            // In an online match the server sends the new times itself.
            if (CanProcessCooltime)
                ShortenCooltimes();
        }
        Events.SendEvent(new FeverModeOnEventData(CalcFeverModeReason()));
    }

    public EFeverModeReason CalcFeverModeReason()
    {
        var secondsLeft = (int)Math.Max(0, GameDuration - CurrentTime);
        return secondsLeft <= GameModesTable.GetTableRow((int)CurrentGameMode)?.FeverStartFromEnd * 0.001f
            ? EFeverModeReason.kTime
            : EFeverModeReason.kNone;
    }

    /// <summary>Returns the seconds from placing a bubble until it bursts.</summary>
    public float GetBubbleExplodeTime()
    {
        var milliseconds = FeverMode?.FeverBubbleExpire ?? InGame.BubbleExpireInMs;
        return milliseconds > 0 ? milliseconds * 0.001f : DefaultBubbleExplodeTime;
    }

    /// <summary>
    /// How long cooldowns take now, as a share of their usual length. A ratio of 0 in the table counts as 1,
    /// because the display divides by this.
    /// </summary>
    public float FeverCooltimeShare => FeverMode is { FeverCooltimeRatio: > 0 } mode ? mode.FeverCooltimeRatio * 0.001f : 1;

    /// <summary>
    /// Converts the length of a cooldown and its remaining seconds to what the display shows. In the last phase the shown
    /// seconds run faster than the clock.
    /// </summary>
    public bool TryCalculateFeverModeCooltime(ref float cooltime, ref float leftTime)
    {
        if (FeverMode == null)
            return false;
        cooltime *= FeverCooltimeShare;
        leftTime /= FeverCooltimeShare;
        return true;
    }

    /// <summary>How many pearls should lie on the board, in modes with pearls. In the last phase there are more.</summary>
    public int PearlSupply => GameModeConfig.ScoringCloverTotal + (EnabledFeverMode ? GameModeConfig.ScoringFeverCloverAdd : 0);

    /// <summary>
    /// A player outside the closing field is popped after three steps. This is the length of a step in seconds. Maps can change it.
    /// </summary>
    public float FieldStepPeriod =>
        Math.Max(1, Type == EGameModeType.kScoring ? GameModeConfig.ScoringKillingFieldStepPeriod : GameModeConfig.SurvivalKillingFieldStepPeriod).MsToSec();

    /// <summary>How many seconds outside the field are forgiven for each second inside.</summary>
    public float FieldRecovery => FieldStepPeriod / Math.Max(FieldStepPeriod, (Type == EGameModeType.kScoring
        ? GameModeConfig.ScoringKillingFieldOutStepPeriod : GameModeConfig.SurvivalKillingFieldOutStepPeriod).MsToSec());

    /// <summary>
    /// Returns how many seconds the player stays trapped. This depends on how much of the match is over, and each escape makes the next
    /// time longer. Some modes have their own times.
    /// </summary>
    public float GetBalloonOutDuration(Player player, int trapCount)
    {
        var tenth = (int)(PlayTime / PlayDuration * 10);
        var (durations, penalties) = Type switch
        {
            EGameModeType.kClassic => (GameModeConfig.ClassicBubbleDurationInMs, GameModeConfig.ClassicBubbleDurationPenaltyInMs),
            EGameModeType.kZoreVuroCoop => (GameModeConfig.SpoutBubbleDurationInMs, GameModeConfig.SpoutBubbleDurationPenaltyInMs),
            _ => ([], []),
        };
        if (durations.Length == 0 || penalties.Length == 0)
            (durations, penalties) = (InGame.BubbleDurationInMs, InGame.BubbleDurationPenaltyInMs);
        var milliseconds = Pick(durations, tenth) + Pick(penalties, trapCount);
        return player.CalcCoreAbilityValue(ECoreAbilityType.kInBalloonDuratinRatio, milliseconds * 0.001f);
    }

    public void IncreaseRespawnCount(int team) => _reviveCounts[team] = _reviveCounts.GetValueOrDefault(team) + 1;

    /// <summary>
    /// Returns until when a player who has come back can't be hurt, as match time. The more often players of the team have
    /// come back, the longer it takes.
    /// </summary>
    public uint GetRespawnSuperMainExpireTimestamp(Player player) =>
        CurrentTimestamp + (uint)Pick(InGame.ReviveSupermanExpireInMs, Math.Max(1, _reviveCounts.GetValueOrDefault(player.Team)));

    public void SetPlayerRespawnPosition(Player player, StCellCoord coord, uint timestamp)
    {
        PerformSetPlayerPosition(player, coord.Center, StFacingAngle.Down, stopped: true, ignorePass: true);
        player.LastRespawnTimestaemp = timestamp;
        RemoveAllTileObjects(coord);
    }

    /// <summary>Reports where and when a player will come back.</summary>
    public void SetRespawnInfo(Player player, StCellCoord coord, float delay, uint timestamp) =>
        Events.SendEvent(new RespawnReadyEventData(player, coord, delay, timestamp));

    /// <summary>Returns up to <paramref name="count"/> random tiles on which something can be placed.</summary>
    public List<Tile> FindRandomEmptyTile(int count)
    {
        var tiles = new List<Tile>();
        foreach (var tile in Tiles)
        {
            if (tile.CanPass && tile.CanStack)
                tiles.Add(tile);
        }
        Environment.Random.Shuffle(tiles);
        if (tiles.Count > count)
            tiles.RemoveRange(count, tiles.Count - count);
        return tiles;
    }

    /// <summary>Shortens the cooldowns that are running when the last phase begins.</summary>
    private void ShortenCooltimes()
    {
        foreach (var player in Players)
        {
            foreach (var skill in player.PlayerSkillStatusInfos.Values)
            {
                if (skill.CanUseAfter > CurrentTime)
                    skill.SetCooltimeExpiresIn(CurrentTime + (skill.CanUseAfter - CurrentTime) * FeverCooltimeShare);
            }
        }
    }

    private void RegisterPlayerEvents()
    {
        Events.RegisterEventCallback<ScoreInfoEventData>(info => _scoreInfo = info);
        Events.RegisterEventCallback<ChangePlayerSkillEventData>(OnChangePlayerSkillEventData);
        Events.RegisterEventCallback<FeverModeOnEventData>(_ =>
        {
            foreach (var player in Players)
                player.CalcAllStats();
        });
        CheckConstants();
    }

    /// <summary>Without an entry in these lists a match would fail later on, so it doesn't start.</summary>
    private void CheckConstants()
    {
        if (InGame is { BubbleDurationInMs.Length: > 0, BubbleDurationPenaltyInMs.Length: > 0, ReviveSupermanExpireInMs.Length: > 0 })
            return;
        throw new InvalidOperationException(
            $"{Constants.GetLocalDataPath()}: bubble_duration_in_ms, bubble_duration_penalty_in_ms and revive_superman_expire_in_ms need an entry each");
    }

    private static int Pick(int[] values, int index) => values[Math.Clamp(index, 0, values.Length - 1)];
}
