using System.Collections;
using Kiv.Simulation.Buffs;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>A script that plays a match, with the helper methods that lessons are written in. For anything else, use <see cref="GameCon"/>.</summary>
public abstract partial class MatchScript : TutorialScript
{
    public TutorialController_Game GameCon => field ??= Own(new TutorialController_Game(this, UICon));

    protected abstract LetterBoard Board { get; }
    protected virtual LessonSetup Setup => new();
    protected virtual string Music => "bgm_tutorial";

    /// <summary>Whose face gives the tasks: Pemmo or Vop.</summary>
    protected virtual string Narrator => "Pemmo";

    /// <summary>The trainee.</summary>
    protected Player Me => Core.MyPlayer!;

    protected SingleGameCore Core => GameCon.GameLogic;
    protected List<Player> Players => GameCon.Players;

    protected static IEnumerator Seconds(float seconds)
    {
        yield return Wait.Seconds(seconds);
    }

    /// <summary>Unlike the engine's waits, this checks the condition immediately.</summary>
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

    /// <summary>Keeps their bubbles from timing out.</summary>
    protected static void KeepTrapped(params IEnumerable<Player> who)
    {
        foreach (var player in who)
            TutorialController_Game.RoleOf(player).IsAutoEscapeEnabled = false;
    }

    /// <inheritdoc cref="TutorialController_Game.SetLevels"/>
    protected static void Levels(Player who, int? speed = null, int? power = null, int? bubbles = null) =>
        TutorialController_Game.SetLevels(who, speed, power, bubbles);

    protected static void Turn(Player who, EDirectionType facing) => TutorialController_Game.Turn(who, facing);

    /// <summary>Overrides the duration of that player's skills, or of one of them; unlimited by default. Disposing the result undoes it.</summary>
    protected static IDisposable Lasting(Player who, int? skill = null, int milliseconds = -1)
    {
        var before = who.CustomizeBuffParameters;
        who.CustomizeBuffParameters = (caster, cast, buffs) =>
            cast == (skill ?? cast) ? Changed(caster, cast, buffs) with { DurationInMs = milliseconds } : Changed(caster, cast, buffs);
        return Disposable.Create(() => who.CustomizeBuffParameters = before);

        StBuffParameters Changed(Player caster, int cast, StBuffParameters buffs) => before?.Invoke(caster, cast, buffs) ?? buffs;
    }

    /// <summary>The bubble button, where it stands. A player who can throw and stands on a bubble throws that.</summary>
    protected static IEnumerator PutBubble(Player who)
    {
        PlayerHelper.OnPlaceBubble(who);
        yield return null;
    }

    /// <summary>Casts as the match aims it. It waits for the skill's cool time, but not for anything else.</summary>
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
        UICon.DimsBehindSpeech = false;
        GameCon.LoadGame(Board.ToJson(), Setup);
        SoundClipController.Instance.PlayBGM(Music);
    }

    /// <summary>Summons the user's player in its own outfit, with all buttons locked.</summary>
    protected Player Trainee(
        ECharacterIds character, StCellCoord at, int super = 0, int basic1 = 0, int basic2 = 0, EDirectionType facing = EDirectionType.kNone)
    {
        var me = GameCon.SummonPlayer(new(0, character)
        {
            SuperSkillId = super, BasicSkillId01 = basic1, BasicSkillId02 = basic2, Facing = facing,
            Parts = DataManager.Characters.GetLocalCharacterData((int)character)?.PartIDs ?? [],
        }, at);
        GameCon.SetPlayerAsPC(me);
        return me;
    }

    protected Player Summon(
        ECharacterIds character, int team, StCellCoord at, int super = 0, int basic1 = 0, int basic2 = 0, EDirectionType facing = EDirectionType.kNone,
        bool hidden = false) => GameCon.SummonPlayer(
        new(team, character) { SuperSkillId = super, BasicSkillId01 = basic1, BasicSkillId02 = basic2, Facing = facing, IsHidden = hidden }, at);

    protected IEnumerator Countdown() => GameCon.GameStartCountdown();

    /// <summary>Straight from cell to cell; given up when trapped.</summary>
    protected IEnumerator Walk(Player who, params StCellCoord[] cells) => cells.Select(cell => GameCon.Move(who, cell)).GetEnumerator();

    protected IEnumerator Walk(Player who, StCellCoord cell, EDirectionType facing) => GameCon.Move(who, cell, facing);

    protected IEnumerator Patrol(Player who, params StCellCoord[] cells) => Forever(() => Walk(who, cells));

    /// <summary>Walks there and puts a bubble down.</summary>
    protected IEnumerator Bomb(Player who, StCellCoord cell) => InTurn(Walk(who, cell), PutBubble(who));

    /// <summary>No bubble bursts until the result is disposed; then the overdue ones do.</summary>
    protected IDisposable HoldBursts() => GameCon.LockGameRule(EGameRuleType.kBubbleBurst);

    /// <summary>Teleports the player to the cell.</summary>
    protected void Place(Player who, StCellCoord cell, EDirectionType facing = EDirectionType.kNone)
    {
        GameCon.SetPosition(who, cell);
        Turn(who, facing);
    }

    /// <summary>Respawns the player on the cell, briefly invulnerable.</summary>
    protected IEnumerator Revive(Player who, StCellCoord cell) => GameCon.RespawnPlayer(who, cell);

    /// <summary>Opens its bubble, if it is trapped.</summary>
    protected void Rescue(Player who) => Core.Events.SendEvent(new PlayerEscapeEventData(who));

    /// <summary>Those who are trapped get out, and those who are popped come back where they are.</summary>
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

    /// <summary>For <see cref="TutorialScript.Meanwhile"/>: whenever it is trapped it is freed a moment later.</summary>
    protected IEnumerator KeepRescuing(Player who, float after = 1.5f) =>
        Forever(() => InTurn(Until(() => IsTrapped(who)), Seconds(after), Do(() => Rescue(who))));
}
