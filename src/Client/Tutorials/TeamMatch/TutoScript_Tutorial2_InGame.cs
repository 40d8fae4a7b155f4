/*
 * Plays a whole match on a fixed board and judges it here. InitializeRoutine summons the eight
 * players behind the loading screen, then MainRoutine counts down, runs Play, shows the result and
 * reports the clear. During Play, two event callbacks give points, bring popped players back and
 * drop items, while the routine from StartTips takes tips out of _tips and halts the match for
 * them. A slot's UID is also its index in _room, Players, StartCells and _scores, so these must
 * keep the same order.
 */
using System.Collections;
using Kiv.Client.Widgets;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.ETutorialType;
using static Kiv.Client.Tutorials.TutoScript_Tutorial2_MatchingData;
using static Kiv.Protocol.MatchResult.MatchResultType;

namespace Kiv.Client.Tutorials;

/// <summary>
/// A match of four against four in which pops bring rewards. The script itself acts as the referee. The training of the same name plays
/// this match again.
/// </summary>
[TutorialOrder(kTutorial2, 3, StageEnum.kTutorial), TutorialOrder(kTraining2, 1, StageEnum.kTutorial)]
internal sealed partial class TutoScript_Tutorial2_InGame : MatchScript
{
    /// <summary>
    /// In seconds. Fever starts once 60 have been played and has the remaining 30.
    /// SKILL_COOL_TIME_INITIAL is for the needle's first use, while the shield begins with the full
    /// SKILL_COOL_TIME.
    /// </summary>
    private const float GAME_TIME = 90, FeverTime = 60, RespawnSeconds = 5, SKILL_COOL_TIME = 5, SKILL_COOL_TIME_INITIAL = 3;
    /// <summary>
    /// WorthOf adds BOUNTY_INITIAL to the kill count and stops at BOUNTY_MAX: 0 kills give 2, 1
    /// gives 3, and 3 or more give 5.
    /// </summary>
    private const int BOUNTY_INITIAL = 2, BOUNTY_MAX = 5, LoadingSeconds = 5;

    /// <summary>What a popped player has picked up lands at most this many cells away.</summary>
    private const int SpillRange = 2;

    /// <summary>
    /// Indexed by UID at the start, so the first four cells belong to the user's team and the last
    /// four to the rivals. There must be a cell for each player, also because the length sets the
    /// size of _scores.
    /// </summary>
    private static readonly StCellCoord[] StartCells = [(2, 1), (10, 1), (12, 1), (20, 1), (2, 11), (10, 11), (12, 11), (20, 11)];
    /// <summary>
    /// 0 means that no item appears, so an even draw leaves one destroyed object in four empty.
    /// </summary>
    private static readonly int[] Drops = [0, 3009, 3010, 3011];

    private readonly List<PlayerSlotData> _room = CreateMatchingData();
    private readonly int[] _scores = new int[StartCells.Length];

    protected override LetterBoard Board => LetterBoard.Load("forest_tutorial02");

    protected override LessonSetup Setup => new()
    {
        StartLater = true, UIDToName = _room.ToDictionary(static slot => (uint)slot.UID, static slot => slot.Nickname),
    };

    protected override string Music => "bgm_forest";

    /// <summary>
    /// Respawns, tips and both phases of the fight depend on this. It is true only after more than
    /// GAME_TIME has been played, or earlier if the game itself reports that time is over.
    /// </summary>
    private bool IsGameDone => Core.PlayTime > GAME_TIME || GameCon.IsGameTimeOver;

    protected override IEnumerator InitializeRoutine()
    {
        GameCon.ShowLoadingUI(LoadingSeconds, isForBeginner: !Manager.IsTutorialCleared(kTutorial2Reward));
        yield return base.InitializeRoutine();
        GameCon.SkillCoolTime = SKILL_COOL_TIME;
        // Summons in the order of UID, because later code finds a player with Players[slot.UID].
        // The user has UID 0 and so becomes Players[0] on the next line.
        _room.ForEach(Summon);
        GameCon.SetPlayerAsPC(Players[0]);
        GameCon.StartRebirthUI(RespawnSeconds);
        // Only the time ends this match, so the scoreboard must not show bars that lead to a goal.
        Core.Events.SendEvent(new ScoreInfoEventData());
        GameCon.SetGameTypeForUI(EGameModeType.kScoring);
        GameCon.SetHonorInfoUI();
        GameCon.TimeUIActivate(GAME_TIME);
    }

    protected override IEnumerator MainRoutine()
    {
        yield return GameCon.WaitUntilLoadingUIDone();
        yield return Countdown();
        // GiveUp reports kTutorial2 as skipped, so the button is not offered when the same match
        // runs as a training.
        if (TutorialType == kTutorial2)
        {
            Track("A02. ST2ndTuto_LV");
            UICon.ShowSkipButton(TutoScript_Tutorial2_Entry.GiveUp);
        }
        yield return Play();
        UICon.HideSkipButton();
        yield return ShowResult();
        // Also when the player has repeated the training. It counts for quests again, and friends see that the player is free.
        yield return Manager.ReportCleared(TutorialType, reply =>
        {
            // The tutorial shows its reward later, with the result.
            if (TutorialType == kTraining2 && reply.reward?.item is { } item)
                Tell.Received(item, "COMMON:MSG_RECEIVED_LATE");
        });
        if (TutorialType == kTutorial2)
            Track("A03. FN2ndTuto_LV");
    }

    /// <summary>
    /// Gives the two skills to the user alone; the other seven get 0 in both places. Rivals have
    /// twice the BalloonOutDurationMultiplier of the user's team.
    /// </summary>
    private void Summon(PlayerSlotData slot) => GameCon.SummonPlayer(new(slot.Team, (ECharacterIds)slot.Character.Id)
    {
        BasicSkillId01 = slot.UID == 0 ? Needle : 0, BasicSkillId02 = slot.UID == 0 ? Shield : 0,
        BalloonOutDurationMultiplier = slot.Team == ENEMY_TEAM ? 2 : 1, Parts = slot.Character.Parts, Bounty = BOUNTY_INITIAL,
    }, StartCells[slot.UID]);

    /// <summary>How many points a team gets for popping this player.</summary>
    private static int WorthOf(Player player) => Math.Min(player.KillCount + BOUNTY_INITIAL, BOUNTY_MAX);

    private IEnumerator Play()
    {
        // These four last until Play ends and are then released in reverse order. The callbacks
        // are registered before StartGameLogic, so that no early pop or destroyed object is
        // missed.
        using var pad = Open(kJoyStick, kLaunchBubble, kSkill1, kSkill2);
        using var tips = StartTips();
        using var deaths = Core.Events.RegisterEventCallback<PlayerDeathEventData>(OnPlayerDeathEventData);
        using var boxes = Core.Events.RegisterEventCallback<TileObjectChangeEventData>(OnTileObjectChangeEventData);
        foreach (var other in Players[1..])
        {
            // The same number is passed as time and as level: 900 for teammates and 902 for
            // rivals.
            var (type, level) = other.Team == MY_TEAM ? (5, 900) : (22, 902);
            GameCon.CreateAIView(other, type, time: level, level);
        }
        GameCon.StartStatView();
        GameCon.StartGameLogic();
        // The clock of the match has also counted the loading time and the countdown.
        Core.PlayStart = Core.CurrentTime;
        // The expiry is a point in time, not a duration, so PlayStart must be set first. The
        // needle is ready 3 seconds into play and the shield after 5.
        Me.ApplySkillCooltimeExpires(Needle, Core.PlayStart + SKILL_COOL_TIME_INITIAL);
        Me.ApplySkillCooltimeExpires(Shield, Core.PlayStart + SKILL_COOL_TIME);
        yield return FightUntil(() => Core.PlayTime > FeverTime || IsGameDone);
        GameCon.StartFeverMode(EFeverModeReason.kTime);
        // Waits for an open tip as well. Its end sets GameCoreUpdate to true again, which would
        // restart the match behind the result if ShowResult had already stopped it.
        yield return FightUntil(() => IsGameDone && !_isTipShown);
    }

    private IEnumerator FightUntil(Func<bool> isOver) => Ask(null, Pop([.. Players.Where(static player => player.Team == ENEMY_TEAM)]).Unmarked() with
    {
        Watch = _ => isOver,
    });

    private void OnPlayerDeathEventData(PlayerDeathEventData death)
    {
        var dead = death.DeadPlayer;
        Core.Scatter(dead.LoseGains(), dead.Position, SpillRange, ItemObject.FlightSeconds);
        // Without a killer nobody scores, but the items still scatter and the player still
        // returns.
        if (death.PlayerWhoKilled is { } killer)
        {
            // The side of the popped player decides which team scores. If a rival with one kill is
            // popped, MyScore rises by 3 and OppScore stays; the killer's own entry in _scores
            // also rises by 3.
            var (bounty, isOurs) = (WorthOf(dead), dead.Team == MY_TEAM);
            _scores[killer.UID] += bounty;
            GameCon.SetScore(GameCon.MyScore + (isOurs ? 0 : bounty), GameCon.OppScore + (isOurs ? bounty : 0));
            killer.Bounty = WorthOf(killer);
        }
        // The cell is drawn from all eight, whatever the team, and already at the time of the pop.
        // The wait runs as its own routine, so the callback returns at once.
        StartRoutine(RespawnAfter(dead, RespawnSeconds, StartCells[Core.Environment.Random.Next(StartCells.Length)]));
    }

    private IEnumerator RespawnAfter(Player player, float seconds, StCellCoord cell)
    {
        yield return Seconds(seconds);
        // Checked after the wait: a player popped at 86 seconds would return at about 91, when the
        // match is over, and stays out.
        if (!IsGameDone)
            yield return Revive(player, cell);
    }

    private void OnTileObjectChangeEventData(TileObjectChangeEventData change)
    {
        if (change is not { TileObj: TileObject { Coordinate: var cell }, ChangeType: ETileObjectChange.kDestroyed })
            return;
        // A player just below the cell would cover the item to which the tip points, so no item appears.
        if (!_playedTips.Contains(GameTipEvent.EType.kTuItemUnboxed) && Players.Exists(player => player.TargetCoord == cell - (0, 1)))
            return;
        if (Drops[Core.Environment.Random.Next(Drops.Length)] is not (> 0 and var item))
            return;
        GameCon.SummonItem(item, cell);
        // Only an item within three columns and two rows of the user brings the tip. Repeated
        // entries do no harm, because PlayNextTip drops types that have been played and ChooseTip
        // checks that the item is still there.
        if (cell - Me.TargetCoord is { X: >= -3 and <= 3, Y: >= -2 and <= 2 })
            _tips.Enqueue(new(GameTipEvent.EType.kTuItemUnboxed, Coord: cell, ItemID: item));
    }

    private IEnumerator ShowResult()
    {
        GameCon.GameCoreUpdate = false;
        // The sign of the lead picks all three values together, so the teams get mirrored results:
        // 7 to 5 gives 1, a win for the user's team and a loss for the rivals.
        var (mine, theirs, banner) = Math.Sign(GameCon.MyScore - GameCon.OppScore) switch
        {
            > 0 => (MRT_WIN, MRT_LOSE, EGameResultType.kWin),
            < 0 => (MRT_LOSE, MRT_WIN, EGameResultType.kLose),
            _ => (MRT_DRAW, MRT_DRAW, EGameResultType.kDraw),
        };
        yield return GameCon.ShowResult(banner, slowMotionOn: Me);
        var slots = _room.ConvertAll(slot =>
            new StResultSlotData(slot.Nickname, Players[slot.UID], slot.Team == MY_TEAM ? mine : theirs, slot.UID, slot.UserLevel, _scores[slot.UID]));
        GameCon.SaveMatchResult(slots, TutoScript_Tutorial2_Result.ResultKey);
    }
}
