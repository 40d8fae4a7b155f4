using System.Collections;
using Kiv.Client.Match;
using Kiv.Client.Tutorials;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using R3;
using static Kiv.Client.Minigames.MinigameHelper;

namespace Kiv.Client.Minigames;

/// <summary>
/// A match in which the user plays against computer players with their own character, skills and cores. The tables define the opponents,
/// the lives, the time and the goal.
/// </summary>
public abstract class MinigameAIBattle : PlayedMinigame
{
    private const int DefaultLevel = -1;

    private readonly Dictionary<uint, string> _names = [];
    private readonly Dictionary<Player, StCellCoord> _opponents = [];
    private readonly ReactiveProperty<int> _score = new(), _lifeLeft = new();

    /// <summary>One board for each difficulty. A difficulty without a board uses the first one.</summary>
    protected abstract LetterBoard[] BoardsByDifficulty { get; }

    protected sealed override LetterBoard Board => BoardsByDifficulty.ElementAtOrDefault(Difficulty) ?? BoardsByDifficulty[0];
    protected sealed override LessonSetup Setup => new() { GameDuration = GameDuration, UIDToName = _names };

    protected sealed override bool IsCleared =>
        (BoolFromTable("need_to_eliminate", true) && _opponents.Keys.All(IsOut)) || (GoalScore != 0 && _score.Value >= GoalScore);

    private int GameDuration => IntFromTable("game_duration", 180);
    private int GoalScore => IntFromTable("goal_score", 0);
    private int PlayerStartLife => IntFromTable("player_life_count", 3);
    private float PlayerRespawnInterval => SecondsFromTable("player_respawn_interval", 3000);
    private StCellCoord PlayerSpawnPosition => IntListFromTable("player_spawn_position") is [var x, var y, ..] ? (x, y) : (4, 4);

    protected sealed override void SetPlayers()
    {
        SummonUser();
        foreach (var row in IntListFromTable("enemy_id_list", [0, 1]).Select(MinigameAIBattleNPCTable.GetTableRow))
            if (row != null)
                SummonOpponent(row);
    }

    protected sealed override IEnumerator Play()
    {
        SoundClipController.Instance.PlayFXClip("btn_positive");
        _lifeLeft.Value = PlayerStartLife;
        if (PlayerStartLife != 0)
            Screens.ShowLife(_lifeLeft);
        if (GoalScore != 0)
            Screens.ShowScore(_score);
        TopClockUI.SetTime(GameDuration);
        InPlay(TopClockUI.StartTimer());
        Core.Players.ForEach(Core.RespawnPlayer);
        Core.JudgeDeath = (dead, _) => new(dead.IsMe && _lifeLeft.Value > 1 ? PlayerRespawnInterval : 0, IsPermanent: false, IsFinale: false, Drops: []);
        InPlay(Core.Events.RegisterEventCallback<PlayerDeathEventData>(OnPlayerDeath));
        yield return Until(() => IsCleared || TopClockUI.IsOver || (PlayerStartLife != 0 && _lifeLeft.Value == 0));
    }

    protected sealed override IEnumerator End()
    {
        Core.Update(0);
        Game.GameCoreUpdate = false;
        RemovePad();
        Own(Disposable.Create(Host.Clock, static clock => clock.Scale = 1));
        yield return GameViewServant.PlayResultZoomIn(Game.SpriteView, MyPlayer.UID);
        Core.OnEndGame();
    }

    protected sealed override IEnumerator ShowResult(bool isCleared)
    {
        ResultUI.SetClearOrFailed(isCleared);
        return ResultUI.WaitForAnyClick();
    }

    private void SummonUser()
    {
        var skills = DataManager.Inventory.CustomData.AccountEquippedSkill.Value;
        var me = SummonMe(PlayerSpawnPosition, UserCharacter() with { Grade = DataManager.Characters.GetCurrentCharacter()?.CharacterGrade ?? 0 });
        foreach (var core in GetAccountCoreSetting())
            me.AddCoreData(core);
        me.AddSkillLevel(skills.SuperSkill, DataManager.Inventory.GetSkillLevel(skills.SuperSkill));
        Core.SetupPlayerSkills(me, new(skills.SuperSkill, skills.BasicSkill1, skills.BasicSkill2, OwnSkillOf(me)));
        me.BubbleLevel = me.MaxBubbleLevel;
        me.Power = me.MaxPowerLevel;
        me.SpeedLevel = me.MaxSpeedLevel;
        _names[me.UID] = DataManager.User.ServerData.Nickname.Value is { Length: > 0 } name ? name : "Nickname";
    }

    private void SummonOpponent(MinigameAIBattleNPCTable.MinigameAIBattleNPCData row)
    {
        StCellCoord start = (row.PositionX, row.PositionY);
        var opponent = Summon(new(1, (ECharacterIds)row.CharacterType) { Parts = row.Parts }, start);
        Core.SetupPlayerSkills(opponent, new(row.SuperSkill, row.Skill1, row.Skill2, OwnSkillOf(opponent)));
        opponent.InitializeStats(new(row.CharacterType, row.BubbleCount, row.BubbleCount, row.PowerLevel, row.PowerLevel, row.SpeedLevel, row.SpeedLevel));
        Game.CreateAIView(opponent, row.AIType, row.AITime, DefaultLevel);
        _names[opponent.UID] = I18N.Get(row.NameKey) is { Length: > 0 } name ? name : $"AI {opponent.UID}";
        _opponents.Add(opponent, start);
    }

    private void OnPlayerDeath(PlayerDeathEventData death)
    {
        if (death.DeadPlayer.IsMe)
        {
            Game.SpriteView.Camera.MoveTo(PlayerSpawnPosition.Center, 0.1f);
            if (--_lifeLeft.Value > 0)
                Meanwhile(Respawn(MyPlayer, PlayerSpawnPosition, PlayerRespawnInterval));
            return;
        }
        if (death.PlayerWhoKilled?.IsMe == true)
            _score.Value++;
        if (BoolFromTable("can_ai_respawn", false))
            Meanwhile(Respawn(death.DeadPlayer, _opponents[death.DeadPlayer], SecondsFromTable("ai_respawn_interval", 3000)));
    }

    private IEnumerator Respawn(Player player, StCellCoord cell, float seconds)
    {
        Core.SetRespawnInfo(player, cell, seconds, Core.CurrentTimestamp);
        yield return Wait.Seconds(seconds);
        Game.SetPosition(player, cell);
        Core.RespawnPlayer(player);
        if (player.IsMe)
            Game.SpriteView.Camera.Follow(player.UID);
    }
}

public sealed class MinigameVSSample : MinigameAIBattle
{
    public override EMinigameType MinigameType => EMinigameType.kAIBattleSample;
    protected override LetterBoard[] BoardsByDifficulty => [Boards.Training];
    protected override string Music => "match-forest";
}

public sealed class MinigameVSNinja : MinigameAIBattle
{
    public override EMinigameType MinigameType => EMinigameType.kAIBattleNinja;
    protected override LetterBoard[] BoardsByDifficulty => [Boards.Thicket];
    protected override string Music => "match-forest";
}

public sealed class MinigameVSIce : MinigameAIBattle
{
    public override EMinigameType MinigameType => EMinigameType.kAIBattleIce;
    protected override LetterBoard[] BoardsByDifficulty => Boards.Rinks;
    protected override string Music => "match-beach";
}

public sealed class MinigameVSSuperLumi : MinigameAIBattle
{
    public override EMinigameType MinigameType => EMinigameType.kAIBattleSuperLumi;
    protected override LetterBoard[] BoardsByDifficulty => [Boards.Arena];
    protected override string Music => "match-deepsea";
}
