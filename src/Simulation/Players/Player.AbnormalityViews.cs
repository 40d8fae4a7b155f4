using Kiv.Tables.Paths;

namespace Kiv.Simulation.Players;

/// <summary>What the views show of the buffs in force.</summary>
public sealed partial class Player
{
    private const int DefaultStatIcons = 1;

    /// <summary>
    /// Fills in the ids of the buffs in force and of the particles that last as long as they do. False, with both sets
    /// as they were, when nothing has changed since the last call.
    /// </summary>
    public bool TryGetAbnormalityViewData(HashSet<int> particleIds, HashSet<int> buffIds)
    {
        if (!IsAbnormalityRefreshed)
            return false;
        IsAbnormalityRefreshed = false;
        particleIds.Clear();
        buffIds.Clear();
        var areEffectsVisible = PlayerEffectVisibilityPolicyBuffTask.IsVisible(this, EBuffType.kPlayerEffectVisibilityPolicy);
        foreach (var (_, buff, _) in _inForce)
        {
            if (buff.Row is not { } row)
                continue;
            buffIds.Add(row.ID);
            if (areEffectsVisible && buff.CanAttachMaintainParticle(this))
                particleIds.UnionWith(row.MaintainParticleIDList.Where(id => id > 0));
        }
        return true;
    }

    /// <summary>What the player does while nothing else happens.</summary>
    public EPlayerAnimState GetDefaultAnimStateFromAbnormality()
    {
        foreach (var (_, buff, _) in _inForce)
        {
            if (buff.Row is { AnimState: not 0 } row)
                return (EPlayerAnimState)row.AnimState;
        }
        return EPlayerAnimState.kNone;
    }

    /// <summary>The animation state of the vehicle that goes with the buffs; 0 for none.</summary>
    public int GetVehicleDefaultAnimStateFromAbnormality()
    {
        foreach (var (_, buff, _) in _inForce)
        {
            if (SkillTableExtension.GetVehicleAnimState(buff.Row?.AnimState ?? 0) is not 0 and var state)
                return state;
        }
        return 0;
    }

    /// <summary>The pictures of bubble count, power and speed, which some buffs change.</summary>
    public StStatIcons GetStatIcons()
    {
        var icons = default(StStatIcons);
        var (bubble, power, speed) = (int.MinValue, int.MinValue, int.MinValue);
        foreach (var row in ResourcePathPlayerStatIconTable.Get()?.Rows ?? [])
        {
            if (row.ID != DefaultStatIcons && !HasAbnormalityType((EBuffType)row.ID))
                continue;
            if (IsBetter(row.BubbleIconName, ref bubble))
                icons = icons with { Bubble = new(row.BubbleIconName, row.ActiveAnimation) };
            if (IsBetter(row.PowerIconName, ref power))
                icons = icons with { Power = new(row.PowerIconName, row.ActiveAnimation) };
            if (IsBetter(row.SpeedIconName, ref speed))
                icons = icons with { Speed = new(row.SpeedIconName, row.ActiveAnimation) };

            bool IsBetter(string name, ref int best)
            {
                if (name.Length == 0 || row.Priority <= best)
                    return false;
                best = row.Priority;
                return true;
            }
        }
        return icons;
    }

    public readonly record struct StStatIcon(string Name, bool IsAnimated);

    public readonly record struct StStatIcons(StStatIcon Bubble, StStatIcon Power, StStatIcon Speed);
}
