/*
 * Runs a defence match in which computer-controlled throwers attack a box from four sides.
 * SetPlayers prepares the box, the user and one hidden thrower per side. Play then starts an
 * Attack routine for each thrower and the clock, and raises the level until the box has no hit
 * points or the time is over. ApplyCurrentLevel stores the bubble limit and the reaction time in
 * fields that the Attack routines read again in each round, so a new level takes effect without
 * restarting them.
 */
using System.Collections;
using Kiv.Client.Tutorials;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;
using Kiv.Tables.Skills;
using static Kiv.Client.Minigames.MinigameHelper;

namespace Kiv.Client.Minigames;

/// <summary>The player must protect a box for two minutes, while up to four rivals throw bubbles at it.</summary>
public sealed class MinigameSaveBox : PlayedMinigame
{
    private const int Duration = 120, Needle = 2002011, FirstNpcTeam = 2;
    private const float Breath = 0.3f;

    private static readonly int[] DefaultLevelTimes = [0, 18, 36, 54, 72, 90, 108, 126, 144, 162];
    private static readonly int[] DefaultMaxBubbles = [4, 5, 6, 7, 8, 9, 10, 10, 10, 10];
    private static readonly int[] DefaultSpeeds = [7, 7, 7, 7, 8, 8, 9, 9, 9, 10];

    private static readonly Side[] Sides =
    [
        new((13, 7), (12, 6), (14, 8), EDirectionType.kLeft),
        new((1, 5), (0, 4), (2, 6), EDirectionType.kRight),
        new((8, 1), (7, 0), (9, 1), EDirectionType.kUp),
        new((6, 11), (5, 11), (7, 12), EDirectionType.kDown),
    ];

    /// <summary>
    /// The index links a thrower to its side: _throwers[i] attacks from Sides[i]. Both must keep
    /// the same order.
    /// </summary>
    private readonly List<Player> _throwers = [];
    private TileObject _box = null!;
    private int _maxBubble;
    private float _reactionRate;

    public static StCellCoord BoxCell => (7, 6);

    public override EMinigameType MinigameType => EMinigameType.kSaveBox;
    public int CurrentLevel { get; private set; }

    protected override LetterBoard Board => Boards.Box;
    protected override string Music => "match-deepsea";
    /// <summary>
    /// Only the clock decides. If the box breaks with time left, the game is failed; if both end in
    /// the same frame, it counts as cleared.
    /// </summary>
    protected override bool IsCleared => TopClockUI.IsOver;

    protected override LessonSetup Setup => new()
    {
        Rules = rules =>
        {
            rules.BubbleExpireInMs = IntFromTable("BubbleExpireTime", 7000);
            // The list keeps its length, but each entry gets the same duration.
            rules.BubbleDurationInMs = [.. rules.BubbleDurationInMs.Select(_ => IntFromTable("BubbleDuration", 1000))];
        },
    };

    /// <summary>
    /// Whole seconds, taken from the clock. It stays 0 until the clock has counted its first
    /// second.
    /// </summary>
    private int Elapsed => Duration - TopClockUI.SecondsLeft;

    protected override void SetPlayers()
    {
        _box = Game.GetTileObject(BoxCell) ?? throw new InvalidOperationException($"The board has no box at {BoxCell}.");
        _box.HP = IntFromTable("BoxHP", 5);

        var me = SummonMe((7, 5));
        me.CanThrow = me.CanThrowWithoutCheckToward = true;
        SetupCustomizedPlayerSkills(me, (Needle, SecondsFromTable("Gameitem1Cooltime", 2000)), (Shield, SecondsFromTable("Gameitem2Cooltime", 5000)));
        SetStats(me, bubbles: 0, power: 1, IntFromTable("UserSpeedLevel", 7));
        // Each thrower gets a team of its own, from 2 to 5, while the user is in team 0.
        for (var i = 0; i < Sides.Length; i++)
        {
            _throwers.Add(SummonHidden(ECharacterIds.kVaziv, FirstNpcTeam + i));
            _throwers[i].CanThrow = true;
            SetStats(_throwers[i], bubbles: 10, power: 2);
        }
        if (!Game.SpriteView.Camera.SeesWholeBoard)
            Game.SpriteView.Camera.Zoom(0.75f, 0.5f, EJOVEasingType.kBackInOut);
        TopClockUI.SetTime(Duration);
    }

    protected override IEnumerator Play()
    {
        // The buff lasts only until a player is trapped, so it is given to everyone now and again
        // to each player who gets out of a bubble.
        Core.Players.ForEach(LetThroughBubbles);
        InPlay(Core.Events.RegisterEventCallback<OutBubbledEventData>(freed => LetThroughBubbles(freed.TargetPlayer)));
        // The loop below applies only levels above the current one, which is already 0. Without
        // this call, the throwers would start with a bubble limit and a reaction time of zero.
        ApplyCurrentLevel(0);
        for (var i = 0; i < Sides.Length; i++)
            Meanwhile(Attack(_throwers[i], Sides[i], i == 0 ? 0 : SecondsFromTable($"AI{i + 1}SpawnTime", 10 * i)));
        InPlay(TopClockUI.StartTimer());
        var levelTimes = IntListFromTable("LevelByTime", DefaultLevelTimes);
        while (_box.HP > 0 && !TopClockUI.IsOver)
        {
            yield return null;
            // The level is the number of times reached, minus one. Counting stops at the first
            // time that is not reached, so the list must be in ascending order.
            if (levelTimes.TakeWhile(time => time <= Elapsed * 1000).Count() - 1 is var level && level > CurrentLevel)
                ApplyCurrentLevel(level);
        }
    }

    protected override IEnumerator End()
    {
        _throwers.ForEach(Game.StopNpcMoving);
        _throwers.ForEach(ForceOutOfBalloon);
        yield return Wait.Seconds(1);
    }

    private void LetThroughBubbles(Player player) => AppendBuffs(player, EBuffType.kThroughBubble);

    private void ApplyCurrentLevel(int level)
    {
        CurrentLevel = level;
        _maxBubble = OfLevel("MaxBubbleCount", DefaultMaxBubbles);
        _reactionRate = (AtLevel("ReactionRateByLevel", level) ?? 300) / 1000f;
        _throwers.ForEach(thrower => thrower.SpeedLevel = OfLevel("AISpeed", DefaultSpeeds));

        // A table list that is too short doesn't repeat its last value; the default list takes
        // over. That one does repeat its last value: level 12 would use entry 9.
        int OfLevel(string key, int[] usual) => AtLevel(key, level) ?? usual[Math.Min(level, usual.Length - 1)];
    }

    private IEnumerator Attack(Player thrower, Side side, float spawnTime)
    {
        // The comparison is strict and the clock counts whole seconds, so a spawn time of 0 is
        // passed when one second has elapsed.
        yield return Until(() => spawnTime < Elapsed);
        yield return Appear(thrower, side.Spawn);
        yield return Wait.Seconds(1);
        while (true)
        {
            yield return Wait.Seconds(_reactionRate);
            // A bubble that already lies in the thrower's area goes first, whoever placed it. If
            // there are several, the one with the lowest x is taken, then the lowest y.
            yield return side.Cells.Select(Game.GetBubble).FirstOrDefault(static bubble => bubble != null) is { } lying
                ? ThrowBack(thrower, side, lying.Coordinate)
                : ThrowNew(thrower, side);
        }
    }

    private IEnumerator ThrowBack(Player thrower, Side side, StCellCoord cell)
    {
        // The thrower must stand on the bubble and face the box. The bubble is already placed, so
        // a single press throws it.
        yield return Game.Move(thrower, cell, side.Facing);
        PlayerHelper.OnPlaceBubble(thrower);
        yield return Wait.Seconds(0.5f);
    }

    private IEnumerator ThrowNew(Player thrower, Side side)
    {
        yield return Game.Move(thrower, side.Cells[Random.Next(side.Cells.Length)]);
        yield return Wait.Seconds(Breath);
        // The limit counts the bubbles of all players on the whole board. If it is reached, the
        // thrower gives up this turn, and Attack begins the next round after the reaction time.
        if (Core.GetAllBubbles().Count >= _maxBubble)
            yield break;
        TutorialController_Game.Turn(thrower, side.Facing);
        yield return null;
        // The first press places the bubble, the second press throws it.
        for (var press = 0; press < 2; press++)
        {
            PlayerHelper.OnPlaceBubble(thrower);
            yield return Wait.Seconds(Breath);
        }
    }

    /// <summary>One side of the board: where the thrower appears, the area in which they walk, and the direction to the box.</summary>
    private sealed record Side(StCellCoord Spawn, StCellCoord LeftDown, StCellCoord RightUp, EDirectionType Facing)
    {
        /// <summary>
        /// Both corners belong to the area, hence the + 1. From (12, 6) to (14, 8) there are nine
        /// cells, from (5, 11) to (7, 12) six.
        /// </summary>
        public StCellCoord[] Cells { get; } =
        [
            .. from x in Enumerable.Range(LeftDown.X, RightUp.X - LeftDown.X + 1)
               from y in Enumerable.Range(LeftDown.Y, RightUp.Y - LeftDown.Y + 1)
               select new StCellCoord(x, y),
        ];
    }
}
