using System.Collections;
using Kiv.Simulation.Buffs;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>
/// A script that plays a match, with methods for all common steps of a lesson. Use <see cref="GameCon"/> for everything else.
/// </summary>
public abstract partial class MatchScript : TutorialScript
{
    private static readonly int[] Hats = [120014, 120001, 120017, 120005, 120016, 120004, 900303, 900403];

    public TutorialController_Game GameCon => field ??= Own(new TutorialController_Game(this, UICon, (ulong)GlobalRandom.Source.NextInt64()));

    protected abstract LetterBoard Board { get; }
    protected virtual LessonSetup Setup => new();
    protected virtual string Music => "bgm_tutorial";

    /// <summary>The character whose face is shown beside the tasks: Pemmo or Vop.</summary>
    protected virtual string Narrator => "Pemmo";

    /// <summary>The user's player.</summary>
    protected Player Me => Core.MyPlayer!;

    protected SingleGameCore Core => GameCon.GameLogic;
    protected List<Player> Players => GameCon.Players;

    protected static IEnumerator Seconds(float seconds)
    {
        yield return Wait.Seconds(seconds);
    }

    /// <summary>
    /// Waits until the condition is true. If it is true already, this doesn't wait a frame, unlike the engine's own method.
    /// </summary>
    protected static IEnumerator Until(Func<bool> condition)
    {
        while (!condition())
            yield return null;
    }

    protected static IEnumerator Do(Action action)
    {
        action();
        yield break;
    }

    protected static IEnumerator InTurn(params IEnumerator[] steps) => steps.GetEnumerator();

    protected static IEnumerator Forever(Func<IEnumerator> round)
    {
        while (true)
        {
            yield return round();
            yield return null;
        }
    }

    protected static bool IsTrapped(Player player) => player.IsInBalloonState;

    protected static bool IsPopped(Player player) => player.State is Player.PlayerDeadState;

    protected static bool IsFree(Player player) => !IsTrapped(player) && !IsPopped(player);

    /// <summary>Keeps these players trapped. Their bubbles don't open by themselves any more.</summary>
    protected static void KeepTrapped(params IEnumerable<Player> who)
    {
        foreach (var player in who)
            TutorialController_Game.RoleOf(player).IsAutoEscapeEnabled = false;
    }

    /// <inheritdoc cref="TutorialController_Game.SetLevels"/>
    protected static void Levels(Player who, int? speed = null, int? power = null, int? bubbles = null) =>
        TutorialController_Game.SetLevels(who, speed, power, bubbles);

    protected static void Turn(Player who, EDirectionType facing) => TutorialController_Game.Turn(who, facing);

    /// <summary>
    /// Changes how long the effects of a player's skills last, either for all skills or for one. By default they never end. Disposing the
    /// returned object restores the usual time.
    /// </summary>
    protected static IDisposable Lasting(Player who, int? skill = null, int milliseconds = -1)
    {
        var before = who.CustomizeBuffParameters;
        who.CustomizeBuffParameters = (caster, cast, buffs) =>
            cast == (skill ?? cast) ? Changed(caster, cast, buffs) with { DurationInMs = milliseconds } : Changed(caster, cast, buffs);
        return Disposable.Create(() => who.CustomizeBuffParameters = before);

        StBuffParameters Changed(Player caster, int cast, StBuffParameters buffs) => before?.Invoke(caster, cast, buffs) ?? buffs;
    }

    /// <summary>
    /// Lets a player press the bubble button. This places a bubble, or throws the bubble on which the player stands if the player can
    /// throw.
    /// </summary>
    protected static IEnumerator PutBubble(Player who)
    {
        PlayerHelper.OnPlaceBubble(who);
        yield return null;
    }

    /// <summary>
    /// Lets a player use a skill, and aims it automatically. It waits until the cooldown is over, but doesn't check any other condition.
    /// </summary>
    protected static IEnumerator Use(Player who, int skill)
    {
        yield return Until(() => !who.TryGetSkillAvailability(skill, out _, out var ratio) || ratio >= 1);
        who.TryCastSkill(skill);
        yield return null;
    }

    protected override IEnumerator InitializeRoutine()
    {
        GameCon.ShowLoadingUI();
        yield return null;
        (UICon.DimsBehindSpeech, UICon.ShowsTextAtEdge) = (false, true);
        GameCon.LoadGame(Board.ToJson(), Setup);
        SoundClipController.Instance.PlayBGM(Music);
    }

    /// <summary>Adds the user's player with the clothes that the user has chosen for this character. All buttons are locked.</summary>
    protected Player Trainee(
        ECharacterIds character, StCellCoord at, int super = 0, int basic1 = 0, int basic2 = 0, EDirectionType facing = EDirectionType.kNone, int team = 0)
    {
        var me = GameCon.SummonPlayer(new(team, character)
        {
            SuperSkillId = super, BasicSkillId01 = basic1, BasicSkillId02 = basic2, Facing = facing,
            Parts = DataManager.Characters.GetLocalCharacterData((int)character)?.PartIDs ?? [],
        }, at);
        GameCon.SetPlayerAsPC(me);
        return me;
    }

    /// <summary>Adds a player with a hat of their own, because several of them, or the user, may have the same character.</summary>
    protected Player Summon(
        ECharacterIds character, int team, StCellCoord at, int super = 0, int basic1 = 0, int basic2 = 0, EDirectionType facing = EDirectionType.kNone,
        bool hidden = false)
    {
        var hats = Hats.Except(DataManager.Characters.GetLocalCharacterData((int)character)?.PartIDs ?? []).ToList();
        return GameCon.SummonPlayer(new(team, character)
        {
            SuperSkillId = super, BasicSkillId01 = basic1, BasicSkillId02 = basic2, Facing = facing, IsHidden = hidden,
            Parts = [hats[Players.Count % hats.Count]],
        }, at);
    }

    protected IEnumerator Countdown() => GameCon.GameStartCountdown();

    /// <summary>Walks a player in straight lines from cell to cell. It stops if the player is trapped.</summary>
    protected IEnumerator Walk(Player who, params StCellCoord[] cells) => cells.Select(cell => GameCon.Move(who, cell)).GetEnumerator();

    protected IEnumerator Walk(Player who, StCellCoord cell, EDirectionType facing) => GameCon.Move(who, cell, facing);

    protected IEnumerator Patrol(Player who, params StCellCoord[] cells) => Forever(() => Walk(who, cells));

    /// <summary>Lets a player walk to a cell and place a bubble there.</summary>
    protected IEnumerator Bomb(Player who, StCellCoord cell) => InTurn(Walk(who, cell), PutBubble(who));

    /// <summary>
    /// Stops all bubbles from bursting until the returned object is disposed. Those whose time is over then burst at once.
    /// </summary>
    protected IDisposable HoldBursts() => GameCon.LockGameRule(EGameRuleType.kBubbleBurst);

    /// <summary>Moves the player to the cell at once.</summary>
    protected void Place(Player who, StCellCoord cell, EDirectionType facing = EDirectionType.kNone)
    {
        GameCon.SetPosition(who, cell);
        Turn(who, facing);
    }

    /// <summary>Brings a popped player back on this cell. For a short time nothing can hurt the player.</summary>
    protected virtual IEnumerator Revive(Player who, StCellCoord cell) => GameCon.RespawnPlayer(who, cell);

    /// <summary>Frees the player if they are trapped.</summary>
    protected void Rescue(Player who) => Core.Events.SendEvent(new PlayerEscapeEventData(who));

    /// <summary>Frees trapped players, and brings popped players back on the spot.</summary>
    protected void Restore(params IEnumerable<Player> who)
    {
        foreach (var player in who)
        {
            if (IsTrapped(player))
                Core.ChangePlayerStateForcibly<Player.PlayerOutBalloonState>(player);
            else if (IsPopped(player))
                Core.ChangePlayerStateForcibly<Player.PlayerRespawnState>(player);
        }
    }

    protected void ForceIntoBubble(Player who)
    {
        Restore(who);
        Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(who);
        who.HoldCaptureTimeLeft();
    }

    /// <summary>
    /// Frees a player a moment after each time they are trapped. Pass this routine to <see cref="TutorialScript.Meanwhile"/>.
    /// </summary>
    protected IEnumerator KeepRescuing(Player who, float after = 1.5f) =>
        Forever(() => InTurn(Until(() => IsTrapped(who)), Seconds(after), Do(() => Rescue(who))));
}
