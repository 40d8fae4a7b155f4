namespace Kiv.Simulation.World;

/// <summary>Scores, teams, the last phase of the match, and coming back after being popped.</summary>
public abstract partial class GameCore
{
    private const float DefaultBubbleExplodeTime = 2.5f;

    private readonly Dictionary<int, int> _reviveCounts = [];
    private ScoreInfoEventData? _scoreInfo;

    /// <summary>In the last phase of a match bubbles burst sooner and skills cool down at another rate.</summary>
    public bool EnabledFeverMode { get; set; }

    /// <summary>The player who stands against all others; <see cref="NoPlayerUID"/> for none.</summary>
    public uint CurrentRezozeroPlayerUID { get; set; } = NoPlayerUID;

    /// <summary>The number of players still in the match, as reported by a server.</summary>
    public uint AliveUserCount { get; set; }

    /// <summary>Some team has reached the goal.</summary>
    public bool IsGameEnd => _scoreInfo is { GoalScore: >= 0 } info && info.TeamScoreMap.Values.Any(score => score >= info.GoalScore);

    private GameModesTable.GameModesData? FeverMode => EnabledFeverMode ? GameModesTable.GetTableRow((int)CurrentGameMode) : null;

    public bool TryGetScoreInfo(out ScoreInfoEventData? info)
    {
        info = _scoreInfo;
        return info != null;
    }

    public uint GetUserScore(uint uid) => _scoreInfo?.UserScoreMap.GetValueOrDefault(uid) ?? 0;

    /// <summary>The scores of the own team and of its first opponent.</summary>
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

    /// <summary>The hunters of tag, or the one who stands against all others, are team 1 and the others team 0.</summary>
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
            // A server sends the new times itself.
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

    /// <summary>Seconds from placing a bubble until it bursts.</summary>
    public float GetBubbleExplodeTime()
    {
        var milliseconds = FeverMode?.FeverBubbleExpire ?? InGame.BubbleExpireInMs;
        return milliseconds > 0 ? milliseconds * 0.001f : DefaultBubbleExplodeTime;
    }

    /// <summary>The share of its usual length that a cooldown has now. A ratio of 0 counts as none, since the display divides by it.</summary>
    public float FeverCooltimeShare => FeverMode is { FeverCooltimeRatio: > 0 } mode ? mode.FeverCooltimeRatio * 0.001f : 1;

    /// <summary>
    /// For displays: the real length of a cooldown, and the seconds left as they are shown. In the last phase those run faster than the clock.
    /// </summary>
    public bool TryCalculateFeverModeCooltime(ref float cooltime, ref float leftTime)
    {
        if (FeverMode == null)
            return false;
        cooltime *= FeverCooltimeShare;
        leftTime /= FeverCooltimeShare;
        return true;
    }

    /// <summary>How many pearls always lie on the board in modes with pearls; more in the last phase.</summary>
    public int PearlSupply => GameModeConfig.ScoringCloverTotal + (EnabledFeverMode ? GameModeConfig.ScoringFeverCloverAdd : 0);

    /// <summary>How long a player outside the closing field takes for each of the steps to a pop. Maps may override it.</summary>
    public float FieldStepPeriod =>
        Math.Max(1, Type == EGameModeType.kScoring ? GameModeConfig.ScoringKillingFieldStepPeriod : GameModeConfig.SurvivalKillingFieldStepPeriod).MsToSec();

    /// <summary>What a second inside the field makes good of the seconds outside.</summary>
    public float FieldRecovery => FieldStepPeriod / Math.Max(FieldStepPeriod, (Type == EGameModeType.kScoring
        ? GameModeConfig.ScoringKillingFieldOutStepPeriod : GameModeConfig.SurvivalKillingFieldOutStepPeriod).MsToSec());

    /// <summary>Seconds a player stays trapped: by the tenth of the match, and longer after each escape. Some modes have times of their own.</summary>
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

    /// <summary>Match time until which a respawned player is invulnerable; longer the more respawns its team has had.</summary>
    public uint GetRespawnSuperMainExpireTimestamp(Player player) =>
        CurrentTimestamp + (uint)Pick(InGame.ReviveSupermanExpireInMs, Math.Max(1, _reviveCounts.GetValueOrDefault(player.Team)));

    public void SetPlayerRespawnPosition(Player player, StCellCoord coord, uint timestamp)
    {
        PerformSetPlayerPosition(player, coord.Center, StFacingAngle.Down, stopped: true, ignorePass: true);
        player.LastRespawnTimestaemp = timestamp;
        RemoveAllTileObjects(coord);
    }

    /// <summary>Announces where and when the player comes back.</summary>
    public void SetRespawnInfo(Player player, StCellCoord coord, float delay, uint timestamp) =>
        Events.SendEvent(new RespawnReadyEventData(player, coord, delay, timestamp));

    /// <summary>Up to <paramref name="count"/> random tiles on which something can be placed.</summary>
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

    /// <summary>The last phase shortens what is left of the cooldowns that run already.</summary>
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

    /// <summary>These lists are looked up in the middle of a match; without an entry the match can't be played.</summary>
    private void CheckConstants()
    {
        if (InGame is { BubbleDurationInMs.Length: > 0, BubbleDurationPenaltyInMs.Length: > 0, ReviveSupermanExpireInMs.Length: > 0 })
            return;
        throw new InvalidOperationException(
            $"{Constants.GetLocalDataPath()}: bubble_duration_in_ms, bubble_duration_penalty_in_ms and revive_superman_expire_in_ms need an entry each");
    }

    private static int Pick(int[] values, int index) => values[Math.Clamp(index, 0, values.Length - 1)];
}
