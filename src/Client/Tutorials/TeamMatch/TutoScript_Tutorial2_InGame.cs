using System.Collections;
using Kiv.Client.Figures;
using Kiv.Client.Results;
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
    public const int GAME_TIME = 90;

    private const float FeverTime = 60, AloneSeconds = 30, RespawnSeconds = 5, SKILL_COOL_TIME = 5, SKILL_COOL_TIME_INITIAL = 3;
    private const int BOUNTY_INITIAL = 2, BOUNTY_MAX = 5, LoadingSeconds = 5;

    /// <summary>The player's mates leave a trapped rival near the player to them for so long.</summary>
    private const uint PatienceMs = 3000;

    /// <summary>For so many milliseconds after their first pin, water can't trap the player again. Otherwise the pin might seem to have failed.</summary>
    private const uint FreeMs = 5000;

    /// <summary>The easy rival strolls round the player at most this many steps away, and rests at each stop.</summary>
    private const int StrollRange = 3;

    /// <summary>What a popped player has picked up lands at most this many cells away.</summary>
    private const int SpillRange = 2;
    private const float RestSeconds = 0.8f;

    /// <summary>If the player stays on their cell for so many stops of the easy rival, this rival's bubbles no longer lie aside.</summary>
    private const int PatientStops = 5;

    private const int LaughEmoji = 2;

    private static readonly StCellCoord[] StartCells = [(2, 1), (10, 1), (12, 1), (20, 1), (2, 11), (10, 11), (12, 11), (20, 11)];
    private static readonly int[] Drops = [0, 3009, 3010, 3011];

    private readonly List<PlayerSlotData> _room = CreateMatchingData();
    private readonly int[] _scores = new int[StartCells.Length];

    protected override LetterBoard Board => new("forest", """
        xx..x.x.x...x..x.x...
        x...#.x.........#.x..
        ..x...x.#.x.x.#.x..x.
        .#x#.#x...x.x...x#.#x
        .xx.....x.....x....x.
        x#.#....#.x.x.#....#.
        x..xx...x..#..x...xx.
        x#.#....#.x.x.#....#.
        .xx.....x.....x....x.
        .#x#.#x...x.x...x#.#x
        ..x...x.#.x.x.#.x..x.
        x...#.x.........#.x..
        xx..x.x.x...x..x.x...
        """);

    protected override LessonSetup Setup => new()
    {
        StartLater = true, UIDToName = _room.ToDictionary(static slot => (uint)slot.UID, static slot => slot.Nickname),
    };

    protected override string Music => "bgm_forest";

    private Player EasyRival => Players.Find(static player => player.Team == ENEMY_TEAM)!;

    private bool IsGameDone => Core.PlayTime > GAME_TIME || GameCon.IsGameTimeOver;

    protected override IEnumerator InitializeRoutine()
    {
        GameCon.ShowLoadingUI(LoadingSeconds, isForBeginner: !Manager.IsTutorialCleared(kTutorial2Reward));
        yield return base.InitializeRoutine();
        GameCon.SkillCoolTime = SKILL_COOL_TIME;
        _room.ForEach(Summon);
        GameCon.SetPlayerAsPC(Players[0]);
        GameCon.StartRebirthUI(RespawnSeconds);
        GameCon.SetGameTypeForUI(EGameModeType.kScoring);
        GameCon.SetHonorInfoUI();
    }

    protected override IEnumerator MainRoutine()
    {
        yield return GameCon.WaitUntilLoadingUIDone();
        yield return Countdown();
        if (TutorialType == kTutorial2)
        {
            Track("A02. ST2ndTuto_LV");
            UICon.ShowSkipButton(TutoScript_Tutorial2_Entry.GiveUp);
        }
        yield return Play();
        UICon.HideSkipButton();
        yield return ShowResult();
        // The training menu reports the training and shows its reward, as for all other trainings.
        if (TutorialType == kTraining2)
        {
            Manager.ClearedTrainings.Enqueue(new(kTraining2, "TRAINING:MSG_REMOTEBOMB_SCRIPT_7"));
            yield break;
        }
        var mine = Core.GetPlayerMatchResult(Players[0].UID);
        yield return Manager.ReportCleared(kTutorial2,
            reply => ((MatchResultData)Manager.StepOverStorage[TutoScript_Tutorial2_Result.ResultKey]).MyPlayerInfo.Wins = reply.wins,
            new() { has_won = GameCon.MyScore > GameCon.OppScore, kills = mine.Kills, captures = mine.Captures, saves = mine.Saves });
        Track("A03. FN2ndTuto_LV");
    }

    private void Summon(PlayerSlotData slot) => GameCon.SummonPlayer(new(slot.Team, (ECharacterIds)slot.Character.Id)
    {
        BasicSkillId01 = slot.UID == 0 ? Needle : 0, BasicSkillId02 = slot.UID == 0 ? Shield : 0,
        BalloonOutDurationMultiplier = slot.Team == ENEMY_TEAM ? 3 : 1, Parts = slot.Character.Parts, IsHidden = IsLate(slot.UID),
        Bounty = slot.Team == ENEMY_TEAM ? BOUNTY_INITIAL : null,
    }, StartCells[slot.UID]);

    /// <summary>Half of each team comes later, so that a beginner can find their way first.</summary>
    private static bool IsLate(long uid) => uid % 4 > 1;

    /// <summary>How many points a team gets for popping the player.</summary>
    private static int WorthOf(Player player) => Math.Min(player.KillCount + BOUNTY_INITIAL, BOUNTY_MAX);

    private IEnumerator Play()
    {
        using var pad = Open(kJoyStick, kLaunchBubble, kSkill1, kSkill2);
        using var tips = StartTips();
        using var deaths = Core.Events.RegisterEventCallback<PlayerDeathEventData>(OnPlayerDeathEventData);
        using var escapes = Core.Events.RegisterEventCallback<PlayerEscapedEventData>(OnPlayerEscapedEventData);
        using var boxes = Core.Events.RegisterEventCallback<TileObjectChangeEventData>(OnTileObjectChangeEventData);
        foreach (var other in Players[1..])
        {
            var (type, level) = other.Team == MY_TEAM ? (5, 900) : (22, 902);
            GameCon.CreateAIView(other, type, time: level, level, beginner: Me, leavesAlone: IsLeftAlone);
        }
        // Somebody may stand so near that they would pop a player before they can think about it.
        Core.IgnoresTouch = (toucher, touched) => toucher != Me && toucher.Team != touched.Team && IsLeftAlone(touched);
        GameCon.StartStatView();
        GameCon.StartGameLogic();
        GameCon.TimeUIActivate(GAME_TIME);
        // The clock of the match has also counted the loading time and the countdown.
        Core.PlayStart = Core.CurrentTime;
        using var late = Meanwhile(BringLatecomers([.. Players.Where(static player => IsLate(player.UID))]));
        using var easy = Meanwhile(BringEasyRival(EasyRival));
        using var arrows = Disposable.Combine([.. Players.Where(static player => player.Team == ENEMY_TEAM)
            .Select(rival => GameCon.ShowArrowToCharacter(rival, () => IsTrapped(rival) && !_isTipShown))]);
        Me.ApplySkillCooltimeExpires(Needle, Core.PlayStart + SKILL_COOL_TIME_INITIAL);
        Me.ApplySkillCooltimeExpires(Shield, Core.PlayStart + SKILL_COOL_TIME);
        yield return FightUntil(() => Core.PlayTime > FeverTime || IsGameDone);
        GameCon.StartFeverMode(EFeverModeReason.kTime);
        yield return FightUntil(() => IsGameDone && !_isTipShown);
    }

    private IEnumerator FightUntil(Func<bool> isOver) => Ask(null, Pop([.. Players.Where(static player => player.Team == ENEMY_TEAM)]).Unmarked() with
    {
        Watch = _ => isOver,
    });

    private void OnPlayerDeathEventData(PlayerDeathEventData death)
    {
        var dead = death.DeadPlayer;
        Core.Scatter(dead.LoseGains(), dead.Position, SpillRange);
        if (death.PlayerWhoKilled is { } killer)
        {
            var (bounty, isOurs) = (WorthOf(dead), dead.Team == MY_TEAM);
            _scores[killer.UID] += bounty;
            GameCon.SetScore(GameCon.MyScore + (isOurs ? 0 : bounty), GameCon.OppScore + (isOurs ? bounty : 0));
            // Eight numbers would be too many to begin with, so the mates have none.
            if (killer == Me || killer.Team == ENEMY_TEAM)
                killer.Bounty = WorthOf(killer);
        }
        StartRoutine(RespawnAfter(dead, RespawnSeconds, StartCells[Core.Environment.Random.Next(StartCells.Length)]));
    }

    private void OnPlayerEscapedEventData(PlayerEscapedEventData escape)
    {
        if (escape.EscapedPlayer == Me && escape.Saviour == null && Me.PlayerSkillStatusInfos[Needle].UseCount == 1)
            Me.ApplySpawnBarrier(Core.CurrentTimestamp + FreeMs);
    }

    /// <summary>
    /// Whether the computer players leave this rival of theirs alone. At first, only the easy rival goes to the player, and the player's mates trap
    /// nobody, so that the player can get the first points. Later, the mates pop nobody while they have more points than the player, so that the team
    /// needs the player. The other team never goes ahead, because a lesson shouldn't end with a defeat. After half the time, it doesn't draw level
    /// either, unless the player has popped nobody.
    /// </summary>
    private bool IsLeftAlone(Player rival)
    {
        var own = _scores[Me.UID];
        var isEarly = own == 0 && Core.PlayTime < AloneSeconds;
        if (rival.Team == MY_TEAM)
        {
            var leadAfterPop = GameCon.MyScore - GameCon.OppScore - WorthOf(rival);
            var leastLead = own == 0 || Core.PlayTime < GAME_TIME / 2 ? 0 : 1;
            return IsTrapped(rival) ? leadAfterPop < leastLead || rival == Me && _isTipShown : rival == Me && isEarly;
        }
        if (!IsTrapped(rival))
            return isEarly;
        var matesPoints = GameCon.MyScore - own;
        return matesPoints > own || CanReach(rival) && Core.CurrentTimestamp < rival.CapturedTimeInfo.StartTimeInGameTS + PatienceMs;
    }

    /// <summary>
    /// Lets a rival stroll round the player, laugh, and stay where water will come, so that a beginner soon traps somebody. The rival's own bubbles lie
    /// aside, unless the player stands still for long. The rival stays trapped until they are popped, and then plays like the others.
    /// </summary>
    private IEnumerator BringEasyRival(Player rival)
    {
        GameCon.TryActivateAIView(rival, false);
        KeepTrapped(rival);
        var (place, stays) = (Me.TargetCoord, 0);
        for (var stop = 0; !IsPopped(rival); stop++)
        {
            stays = IsFree(Me) && Me.TargetCoord == place ? stays + 1 : 0;
            place = Me.TargetCoord;
            var way = IsLure(rival.TargetCoord) ? [] : MoveAgent.FindPath(rival, IsLure) is [_, ..] lure ? lure : MoveAgent.FindPath(rival, IsNextStop);
            foreach (var cell in way.TakeWhile(cell => cell != Me.TargetCoord && IsFree(rival) && !IsLure(rival.TargetCoord)))
                yield return GameCon.Move(rival, cell);
            if (IsFree(rival) && stop % 3 == 1)
                Laugh(rival);
            else if (IsFree(rival) && (StepsFromMe(rival.TargetCoord) == StrollRange || stays > PatientStops))
                PlayerHelper.TryPutBubble(rival);
            yield return Seconds(RestSeconds);
        }
        TutorialController_Game.RoleOf(rival).IsAutoEscapeEnabled = true;
        GameCon.TryActivateAIView(rival, true);

        int StepsFromMe(StCellCoord cell) => Math.Abs(cell.X - Me.TargetCoord.X) + Math.Abs(cell.Y - Me.TargetCoord.Y);
        bool CanStop(StCellCoord cell) => StepsFromMe(cell) is > 0 and <= StrollRange && MoveAgent.CanMove(rival, cell);
        bool IsLure(StCellCoord cell) => CanStop(cell)
            && GameCon.SpriteView.Fuses.All.Any(fuse => fuse.Bubble.OwnerUID == Me.UID && fuse.Water.Any(water => water.Coordinate == cell));
        bool IsNextStop(StCellCoord cell) =>
            cell != rival.TargetCoord && CanStop(cell) && (StepsFromMe(cell) > 1 || stays > PatientStops) && IsDry(cell)
            && Core.Environment.Random.Next(3) == 0;
    }

    private void Laugh(Player player)
    {
        Core.Events.SendEvent(new SendInGameEmojiEventData(player.UID, LaughEmoji, player.CharacterType, withSound: true));
        GameCon.SpriteView.AnimateCharacterByEmotion(player.UID, JOVMeshCharacter.EState.kHappy);
    }

    private IEnumerator BringLatecomers(List<Player> late)
    {
        late.ForEach(Core.ChangePlayerStateForcibly<Player.PlayerDeadState>);
        yield return Until(() => Core.PlayTime > AloneSeconds);
        foreach (var player in late)
        {
            GameCon.SetPlayerVisible(player, true);
            StartRoutine(Revive(player, StartCells[player.UID]));
        }
    }

    private IEnumerator RespawnAfter(Player player, float seconds, StCellCoord cell)
    {
        yield return Seconds(seconds);
        if (!IsGameDone)
            yield return Revive(player, cell);
    }

    private void OnTileObjectChangeEventData(TileObjectChangeEventData change)
    {
        if (change is not { TileObj: TileObject { Coordinate: var cell }, ChangeType: ETileObjectChange.kDestroyed })
            return;
        // A player just below the cell would cover the item to which the tip points, so no item appears.
        if (!IsUnboxTipDone && Players.Exists(player => player.TargetCoord == cell - (0, 1)))
            return;
        if (Drops[Core.Environment.Random.Next(Drops.Length)] is not (> 0 and var item))
            return;
        GameCon.SummonItem(item, cell);
        if (cell - Me.TargetCoord is { X: >= -3 and <= 3, Y: >= -2 and <= 2 })
            _tips.Enqueue(new(GameTipEvent.EType.kTuItemUnboxed, Coord: cell, ItemID: item));
    }

    private IEnumerator ShowResult()
    {
        GameCon.GameCoreUpdate = false;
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
