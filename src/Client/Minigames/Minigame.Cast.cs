using System.Collections;
using Kiv.Client.Match;
using Kiv.Client.Tutorials;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;
using Kiv.Tables.Skills;

namespace Kiv.Client.Minigames;

// The match of a minigame and its players. It uses the scripted match of the tutorials.
public abstract partial class Minigame
{
    protected const int Purify = 2013011, Shield = 2003011;

    private const float ForGood = 999999, SmallestRatio = 0.0001f;
    private const int TopSpeed = 15;

    public TutorialController_Game Game { get; private set; } = null!;
    public SingleGameCore Core => Game.GameLogic;
    public Player MyPlayer => Core.MyPlayer!;

    protected abstract LetterBoard Board { get; }
    protected virtual LessonSetup Setup => new();

    public static bool IsOut(Player player) => player.State is Player.PlayerDeadState;

    protected static int OwnSkillOf(Player player) => CharacterTable.GetTableRow(player.CharacterType)?.CharacterSkillId ?? 0;

    protected static void KeepTrapped(Player player) => TutorialController_Game.RoleOf(player).IsAutoEscapeEnabled = false;

    /// <summary>Sets the stats of a player. Only the speed can change later.</summary>
    protected static void SetStats(Player player, int bubbles, int power, int speed = 1)
    {
        player.InitializeStats(new(player.CharacterType, bubbles, bubbles, power, power, 1, TopSpeed));
        player.SpeedLevel = speed;
    }

    /// <summary>Uses a skill, even if the player doesn't have it.</summary>
    protected static void CastSkill(Player player, int skill)
    {
        if (!player.PlayerSkillStatusInfos.ContainsKey(skill))
            player.SetSkill(new(player, skill, EInputType.kNone, ESkillClassType.kNone, isCanUse: true, canUseAfter: 0, static _ => 0, useCount: 0));
        player.TryCastSkill(skill);
    }

    /// <summary>Returns the user's current character with its clothes. If the user has none, it returns the first character.</summary>
    protected static StPlayerSpec UserCharacter() => DataManager.Characters.GetCurrentCharacter() is { Characterid: > 0 } own
        ? new(0, (ECharacterIds)own.Characterid) { Parts = own.PartIDs }
        : new(0, ECharacterIds.kPemmo);

    /// <summary>Creates the match. It doesn't run until <see cref="StartMatch"/> is called.</summary>
    protected void SetupGame()
    {
        Game = Own(new TutorialController_Game(_flow, Own(new TutorialController_UI()), (ulong)Seed) { GameCoreUpdate = false });
        Game.LoadGame(Board.ToJson(), Setup with { StartLater = true });
    }

    protected void StartMatch()
    {
        Game.StartGameLogic();
        Game.GameCoreUpdate = true;
        foreach (var part in TutorialController_Game.AllParts)
            Game.UnlockGamepadComponent(part);
    }

    protected void RemovePad()
    {
        Game.PadView.Lock();
        Game.Presentation.IsActivated = false;
        MyPlayer.StopMoving();
    }

    /// <summary>Adds a player without skills. The player is visible at once unless <c>spec</c> hides them.</summary>
    protected Player Summon(StPlayerSpec spec, StCellCoord cell)
    {
        var player = Game.SummonPlayer(spec, cell);
        player.ClearSkills();
        return player;
    }

    /// <summary>Adds a player who stays hidden in the corner of the board until <see cref="Appear"/> is called.</summary>
    protected Player SummonHidden(ECharacterIds character, int team) => Summon(new(team, character) { IsHidden = true }, (0, 0));

    protected Player SummonMe(StCellCoord cell, StPlayerSpec? spec = null)
    {
        var me = Summon(spec ?? UserCharacter(), cell);
        Game.SetPlayerAsPC(me);
        return me;
    }

    protected IEnumerator Appear(Player player, StCellCoord cell)
    {
        Game.SetPosition(player, cell);
        yield return null;
        Game.SetPlayerVisible(player, true);
    }

    /// <summary>Gives a player their skills. The seconds are the cooldown of each skill, which also runs before the first use.</summary>
    protected void SetupCustomizedPlayerSkills(
        Player player, (int ID, float Seconds) basic1 = default, (int ID, float Seconds) basic2 = default, (int ID, float Seconds) super = default,
        bool hasOwnSkill = true)
    {
        var own = hasOwnSkill ? OwnSkillOf(player) : 0;
        Core.SetupPlayerSkills(player, new(super.ID, basic1.ID, basic2.ID, own)
        {
            CooltimeSpecified = true, SuperSkillLeadtimeInSec = super.Seconds, BasicSkill1LeadtimeInSec = basic1.Seconds,
            BasicSkill2LeadtimeInSec = basic2.Seconds,
        });
        foreach (var (id, seconds) in new[] { super, basic1, basic2, (own, 0) })
        {
            var pace = id == super.ID ? Core.SuperSkillChargeTimeIncreasedSpeedRatio : Core.BasicSkillChargeTimeIncreasedSpeedRatio;
            if (player.PlayerSkillStatusInfos.TryGetValue(id, out var skill))
                skill.SetCooltimeDuration(seconds / Math.Max(SmallestRatio, pace));
        }
    }

    /// <summary>Gives a player these buffs and removes the earlier ones. They last until the player is trapped.</summary>
    protected void AppendBuffs(Player player, params ReadOnlySpan<EBuffType> buffs) =>
        Core.AppendBuffs(player, 0, EBuffGoodness.kNeutral, ForGood, Core.CurrentTimestamp, buffs);

    protected void ForceOutOfBalloon(Player player)
    {
        if (player.IsInBalloonState)
            Core.ChangePlayerStateForcibly<Player.PlayerOutBalloonState>(player);
    }

    protected void PlayPlayerAnimation(Player player, JOVMeshCharacter.EState state) => Game.GetPlayerView(player).Figure.Play(state);

    protected IEnumerator Dance(Player player)
    {
        Game.StopNpcMoving(player);
        Game.GetPlayerView(player).Pose = null;
        TutorialController_Game.Turn(player, EDirectionType.kDown);
        yield return null;
        PlayPlayerAnimation(player, JOVMeshCharacter.EState.kLevelUp);
    }
}
