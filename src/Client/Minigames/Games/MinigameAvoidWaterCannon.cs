using System.Collections;
using Kiv.Client.Figures;
using Kiv.Client.Tutorials;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;
using Kiv.Tables.Skills;
using static Kiv.Client.Minigames.MinigameHelper;
using static Kiv.Client.Minigames.MinigameAvoidWaterCannon.ENpcType;

namespace Kiv.Client.Minigames;

/// <summary>The player must not be hit by water for two minutes. More and more cannons fire from the edges in each round.</summary>
public sealed class MinigameAvoidWaterCannon : PlayedMinigame
{
    private const int Duration = 120, NpcTeam = 5, DefaultAngryDuration = 2000;
    private const int WaterWave = 1006011, SummonDevilAll = 8001011, GuidedBomb = 8002011;

    private static readonly ENpcType[] CannonOrder = [kUp, kLeft, kRight, kUp, kLeft, kUp, kRight, kUp];

    private readonly List<NpcInfo> _npcs = [];

    public enum ENpcType { kZeviz, kZezev, kLeft, kUp, kRight }

    public override EMinigameType MinigameType => EMinigameType.kAvoidWaterCannon;
    public int CurrentRound { get; private set; }
    public int CurrentLevel { get; private set; }
    public IEnumerable<NpcInfo> Spawned => _npcs.Where(static npc => npc.IsSpawned);

    protected override LetterBoard Board => Boards.Cannons;
    protected override string Music => "match-forest";
    protected override bool IsCleared => TopClockUI.IsOver;

    protected override void SetPlayers()
    {
        var me = SummonMe((5, 3));
        SetupCustomizedPlayerSkills(me, (Purify, SecondsFromTable("Gameitem1Cooltime", 500)), (Shield, SecondsFromTable("Gameitem2Cooltime", 1000)));
        SetStats(me, bubbles: 0, power: 1, IntFromTable("UserSpeed", 7));
        KeepTrapped(me);
        foreach (var (index, edge) in CannonOrder.Index())
            SetStats(Add(ECharacterIds.kRodov, edge, index * IntFromTable("RodovSpawnInterval", 3)), bubbles: 1, power: 1);
        Add(ECharacterIds.kZeviz, kZeviz, IntFromTable("ZevizSpawnRound", 24));
        Add(ECharacterIds.kDurozi, kZezev, IntFromTable("ZezevSpawnRound", 18));
        TopClockUI.SetTime(Duration);
    }

    protected override IEnumerator Play()
    {
        Meanwhile(Rounds());
        InPlay(TopClockUI.StartTimer());
        yield return Until(() => MyPlayer.IsInBalloonState || TopClockUI.IsOver);
    }

    protected override IEnumerator End()
    {
        RemovePad();
        foreach (var npc in Spawned)
            Run(Dance(npc.Player));
        yield return Wait.Seconds(1);
    }

    private Player Add(ECharacterIds character, ENpcType type, int spawnRound)
    {
        _npcs.Add(new(SummonHidden(character, NpcTeam), type, spawnRound));
        return _npcs[^1].Player;
    }

    private IEnumerator Rounds()
    {
        for (; ; CurrentRound++)
        {
            SetLevel();
            yield return null;
            foreach (var npc in _npcs.Where(npc => npc.SpawnRound == CurrentRound))
                yield return Spawn(npc);
            yield return Wait.Seconds(1);
            var cannons = Spawned.Where(static npc => npc.IsCannon).ToList();
            var used = new HashSet<StCellCoord>();
            yield return Together(cannons.Select(cannon => Game.Move(cannon.Player, ChooseCell(cannon.Type, used), cannon.Aim)));
            yield return null;
            yield return Together(cannons.Select(cannon => Fire(cannon.Player)));
            yield return null;
        }
    }

    private void SetLevel()
    {
        CurrentLevel = CurrentRound >= IntFromTable("Level3Rround", 30) ? 3
            : CurrentRound >= IntFromTable("Level2Round", 20) ? 2
            : CurrentRound >= IntFromTable("Level1Round", 10) ? 1 : 0;
        var speeds = IntListFromTable("RodovSpeed", [7, 8, 9, 10]);
        foreach (var cannon in _npcs.Where(npc => npc.IsCannon && CurrentLevel < speeds.Length))
            cannon.Player.SpeedLevel = speeds[CurrentLevel];
    }

    private IEnumerator Spawn(NpcInfo npc)
    {
        yield return Appear(npc.Player, npc.Type switch { kLeft => (0, 3), kUp => (5, 7), kRight => (10, 3), kZeviz => (1, 7), _ => (9, 7) });
        AppendBuffs(npc.Player, EBuffType.kShield);
        npc.IsSpawned = true;
        if (npc.Type == kZeviz)
            Run(KeepCasting(npc.Player, SummonDevilAll, "ZevizCooltime", 20000));
        else if (npc.Type == kZezev)
            Run(KeepCasting(npc.Player, GuidedBomb, "ZezevCooltime", 15000));
    }

    private StCellCoord ChooseCell(ENpcType edge, HashSet<StCellCoord> used)
    {
        while (true)
        {
            StCellCoord cell = edge == kUp ? (Random.Next(3, 8), 7) : (edge == kLeft ? 0 : 10, Random.Next(1, 6));
            if (used.Add(cell))
                return cell;
        }
    }

    private IEnumerator Fire(Player cannon)
    {
        yield return ChargeAndCast(cannon, WaterWave, "rodovAngryDuration");
        yield return Wait.Until(() => cannon.CanMove);
    }

    private IEnumerator KeepCasting(Player caster, int skill, string pauseKey, int pause)
    {
        while (true)
        {
            yield return ChargeAndCast(caster, skill, "ZevizAngryDuration");
            yield return Wait.Seconds((AtLevel(pauseKey, CurrentLevel) ?? pause) / 1000f);
        }
    }

    private IEnumerator ChargeAndCast(Player caster, int skill, string chargeKey)
    {
        PlayPlayerAnimation(caster, JOVMeshCharacter.EState.kBombingCharge);
        yield return Wait.Seconds((AtLevel(chargeKey, CurrentLevel) ?? DefaultAngryDuration) / 1000f);
        CastSkill(caster, skill);
    }

    public sealed record NpcInfo(Player Player, ENpcType Type, int SpawnRound)
    {
        public bool IsSpawned { get; set; }
        public bool IsCannon => Type is kLeft or kUp or kRight;
        public EDirectionType Aim => Type switch { kLeft => EDirectionType.kRight, kRight => EDirectionType.kLeft, _ => EDirectionType.kDown };
    }
}
