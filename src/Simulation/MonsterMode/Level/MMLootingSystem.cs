using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

public readonly record struct MMDrop(int ItemID, int Amount);

/// <summary>Loot that lies on the floor.</summary>
public sealed class MMOrb(MMGameLevel level, Vector2 position, int itemID, int virirValue) : MMThing(level, position)
{
    public int ItemID => itemID;

    /// <summary>What this orb is worth by itself, apart from its share of the stage's money.</summary>
    public int VirirValue { get; } = virirValue;

    public bool IsFlying { get; internal set; }
}

/// <summary>
/// Orbs stay on the floor until the stage is cleared, and then fly to the hero. The orbs of red virir share the
/// experience and the money of the stage.
/// </summary>
internal sealed class MMLootingSystem
{
    public const int RedVirirItem = 1014;

    private const float Scatter = 0.5f;
    private const float Reach = 0.25f;

    private readonly MMGameLevel _level;
    private readonly List<MMOrb> _orbs = [];
    private int _leftVirir;

    public MMLootingSystem(MMGameLevel level)
    {
        _level = level;
        LeftExp = level.StageExp;
        _leftVirir = level.Context.CurrentStageInfo.RedVirir;
        level.OnStageCleared += () => level.Start(Gather());
    }

    /// <summary>The experience of the stage that the hero hasn't got yet.</summary>
    public int LeftExp { get; private set; }

    /// <summary>The coins of the stage that the hero hasn't got yet.</summary>
    public int LeftVirir => _leftVirir + _orbs.Sum(static orb => orb.VirirValue);

    public int DropObjectCount => _orbs.Count;

    public void DropItemsOf(MMMonster monster)
    {
        foreach (var drop in monster.DropItems)
        {
            var offset = new Vector2(_level.Random.Between(-Scatter, Scatter), _level.Random.Between(-Scatter, Scatter));
            _orbs.Add(_level.Add(new MMOrb(_level, monster.Position + offset, drop.ItemID, 0)));
        }
        monster.DropItems.Clear();
    }

    public void DropVirir(Vector2 position, int amount) => _orbs.Add(_level.Add(new MMOrb(_level, position, RedVirirItem, amount)));

    private static float Setting(string name) => MMConfigGeneralTable.GetInt($"MMLootingSystem:{name}") / 1000f;

    private IEnumerable<float> Gather()
    {
        var maxSpeed = Setting("MaxSpeed");
        var coefficient = Setting("SpeedCoefficient");
        var minStart = Setting("MinStartT");
        var maxStart = Setting("MaxStartT");
        var start = _level.Time;
        _orbs.ForEach(orb => orb.IsFlying = true);
        while (_orbs.Count > 0)
        {
            yield return MMRoutine.NextStep;
            var time = _level.Random.Between(minStart, maxStart) + _level.Time - start;
            var step = Math.Min(maxSpeed, time * coefficient * time) * MMRun.StepTime;
            foreach (var orb in _orbs.ToArray())
                if (orb.DistanceTo(_level.Player) < Reach)
                    Collect(orb);
                else
                    orb.Position = orb.Position.MoveToward(_level.Player.Position, step);
        }
    }

    private void Collect(MMOrb orb)
    {
        if (orb.ItemID == RedVirirItem)
        {
            var sharers = _orbs.Count(other => other.ItemID == RedVirirItem);
            var (exp, virir) = (LeftExp / sharers, _leftVirir / sharers);
            (LeftExp, _leftVirir) = (LeftExp - exp, _leftVirir - virir);
            _level.Player.AddExp(exp);
            _level.Context.RedVirir += virir + orb.VirirValue;
        }
        _level.PlaySound("skill_arrow_dispose");
        _orbs.Remove(orb);
        orb.Remove();
    }
}
