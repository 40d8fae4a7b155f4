/*
 * Simulates the practice match on this computer with a single-player core that holds the user's
 * player and one bot. The constructor loads the map and summons both players, Start sets the core
 * going, and Update then advances it and handles the bot's rest and both respawns. Summon is
 * shared by the constructor and ChangeCharacter, so the chosen skills are kept in properties and
 * given to each new player. Me and Bot refer to different objects after a character change, so
 * callers should read them afresh.
 */
using System.Diagnostics.CodeAnalysis;
using System.Text.Json;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>Free practice against one computer player: no clock, no score, and popped players come back.</summary>
public sealed class TrainingMatch : IMatchSource, IDisposable
{
    private const string MapName = "forest_training";
    private const float DEFAULT_COOL_TIME = 2, RespawnSeconds = 3, BotRestSeconds = 1.5f;
    private const int BotCharacter = (int)ECharacterIds.kVop;

    private readonly SingleGameCore _core = new(new SimEnvironment((ulong)GlobalRandom.Source.NextInt64()));
    /// <summary>
    /// Holds an entry only from the first update in which a player is found dead until that player
    /// is revived. RespawnsIn relies on this to return null for a living player.
    /// </summary>
    private readonly Dictionary<Player, float> _respawnsIn = [];
    /// <summary>
    /// Only ever counts up, so replaced players never share a UID with their successors: the first
    /// pair gets 1 and 2, the next pair 3 and 4.
    /// </summary>
    private uint _lastSummonedUID;
    private float _botRestLeft;

    public TrainingMatch(ITextSource maps, int characterID)
    {
        _core.LoadMap(JsonDocument.Parse(maps.Read(GameMapManager.GetMapFilePath(MapName))).RootElement, InGameConfigTable.Get()!);
        _core.Initialize(GameCore.StInitializerConfigure.Default);
        _core.IsBurstWarningEnabled = false;
        // The core gets no delay, because this class itself counts down the seconds until the player returns.
        _core.JudgeDeath = static (_, _) => new(RespawnDelay: 0, IsPermanent: false, IsFinale: false, Drops: []);
        // The starting cells are read from the core, so this has to come after the map is loaded
        // and the core is initialized.
        Summon(characterID, _core.Startings[0], _core.Startings[1]);
    }

    public GameCore Core => _core;
    public MatchEnd? End => null;
    public Player Me => _core.MyPlayer!;
    public AIView Bot { get; private set; }
    public int SuperSkillId { get; private set; } = 1003011;
    public int BasicSkillId01 { get; private set; } = 2001011;
    public int BasicSkillId02 { get; private set; } = 2002011;

    /// <summary>The seconds until the user's popped player returns. Null while the player is alive.</summary>
    public float? RespawnsIn => _respawnsIn.TryGetValue(Me, out var left) ? left : null;

    public void Start() => _core.Start(0);

    public void Update(float delta)
    {
        if (!_core.HasStarted)
            return;
        _core.Update(delta);
        // The rest time runs only while the bot is inactive, because the second condition is not
        // evaluated otherwise. With a delta of 0.5, a rest of 1.5 seconds ends in the third
        // update.
        if (!Bot.IsActive && (_botRestLeft -= delta) <= 0)
            Bot.IsActive = true;
        Revive(Me, delta);
        Revive(Bot.Player, delta);
    }

    /// <summary>
    /// Replaces both players by new ones on the same cells. The rival is replaced too, because the team colours depend on the user's
    /// character.
    /// </summary>
    public void ChangeCharacter(int characterID)
    {
        // Both cells are read before the players are removed, so that the new ones can take their
        // places.
        var (mine, bots) = (Me.TargetCoord, Bot.Player.TargetCoord);
        _core.RemovePlayer(Me);
        _core.RemovePlayer(Bot.Player);
        // The entries belong to the removed players. A respawn that was still pending is dropped,
        // since the new players take over at once.
        _respawnsIn.Clear();
        Summon(characterID, mine, bots);
        Me.Start();
        Bot.Player.Start();
        _core.Events.SendEvent(new ResetAllPassiveSkillCheckerEventData(_core));
    }

    public void ChangeSkills(int super, int basic1, int basic2)
    {
        // Does nothing if the choice changes nothing or would put the same basic skill into both
        // slots.
        if ((super, basic1, basic2) == (SuperSkillId, BasicSkillId01, BasicSkillId02) || basic1 == basic2)
            return;
        // What the old super skill left behind is removed while that skill is still installed. A
        // change of basic skills alone leaves such objects and vehicles in place.
        if (super != SuperSkillId)
        {
            Me.RemoveAllInstalledTileObject(EInputType.kSuperSkillButton);
            Me.RideOffIfVehicleFromSkill(EInputType.kSuperSkillButton);
        }
        (SuperSkillId, BasicSkillId01, BasicSkillId02) = (super, basic1, basic2);
        _core.ResetPlayerSkills(Me, super, basic1, basic2, DEFAULT_COOL_TIME);
    }

    public void Dispose()
    {
        _core.Finish();
        _core.Dispose();
    }

    /// <summary>Creates both players. Each player's team number is also the index of the team's colour.</summary>
    [MemberNotNull(nameof(Bot))]
    private void Summon(int characterID, StCellCoord mine, StCellCoord bots)
    {
        // With fixed team colours the user gets 0 and the bot 1. Otherwise both indexes follow
        // from the user's character.
        var (myColor, botColor) = DevicePreferences.Instance.IsTeamColorFixed ? (0, 1) : TeamColorHelper.GetDefaultColorIndex(characterID);
        var me = _core.CreatePlayerAt<SinglePlayerRole>(new()
        {
            Team = myColor, StartingCoordinate = mine, CharacterType = characterID, UID = ++_lastSummonedUID, AsMe = true,
            CharacterGrade = DataManager.Characters.GetCharacterGrade(characterID),
        });
        ((SinglePlayerRole)me.Role!).IsFakeCharacter = DataManager.Characters.GetLocalCharacterData(characterID) == null;
        // Becomes 0 if the character has no table row or the row names no skill.
        var passive = CharacterTable.GetTableRow(characterID)?.CharacterSkillId ?? 0;
        _core.SetupPlayerSkills(me, GameCore.StSkillConfig.CreateForTraining(SuperSkillId, BasicSkillId01, BasicSkillId02, passive));

        var bot = _core.CreatePlayerAt<SinglePlayerRole>(new()
        {
            Team = botColor, StartingCoordinate = bots, CharacterType = BotCharacter, UID = ++_lastSummonedUID, AsAI = true,
        });
        Bot = new AIView(_core, bot, type: 1, time: 1, level: 1);
    }

    /// <summary>
    /// Runs for both players in every update and does nothing for a living one. The first call
    /// after a death sets 3 seconds and already subtracts the delta, so with a delta of 0.5 the
    /// player returns in the sixth call.
    /// </summary>
    private void Revive(Player player, float delta)
    {
        if (player.State is not Player.PlayerDeadState)
            return;
        // TryAdd succeeds only in the first call after a death, so the core is told about the
        // respawn once, and only for the user.
        if (_respawnsIn.TryAdd(player, RespawnSeconds) && player.IsMe)
            _core.SetRespawnInfo(player, player.TargetCoord, RespawnSeconds, _core.CurrentTimestamp);
        if ((_respawnsIn[player] -= delta) > 0)
            return;
        // Without this, the next death would find the used-up time and revive the player at once.
        _respawnsIn.Remove(player);
        _core.RespawnPlayer(player);
        if (player == Bot.Player)
            (Bot.IsActive, _botRestLeft) = (false, BotRestSeconds);
    }
}
