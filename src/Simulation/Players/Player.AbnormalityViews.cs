using Kiv.Tables.Paths;

namespace Kiv.Simulation.Players;

/// <summary>What the views show of the player's buffs.</summary>
public sealed partial class Player
{
    private const int DefaultStatIcons = 1;

    /// <summary>
    /// Fills the sets with the ids of the player's buffs, and of the particles that are shown with them. If nothing has changed since the
    /// last call, returns false and leaves the sets as they are.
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

    /// <summary>Returns the animation that the player shows while they do nothing else.</summary>
    public EPlayerAnimState GetDefaultAnimStateFromAbnormality()
    {
        foreach (var (_, buff, _) in _inForce)
        {
            if (buff.Row is { AnimState: not 0 } row)
                return (EPlayerAnimState)row.AnimState;
        }
        return EPlayerAnimState.kNone;
    }

    /// <summary>Returns the animation of the vehicle that belongs to the player's buffs; 0 for none.</summary>
    public int GetVehicleDefaultAnimStateFromAbnormality()
    {
        foreach (var (_, buff, _) in _inForce)
        {
            if (SkillTableExtension.GetVehicleAnimState(buff.Row?.AnimState ?? 0) is not 0 and var state)
                return state;
        }
        return 0;
    }

    /// <summary>Returns the icons for the number of bubbles, power and speed. Some buffs change them.</summary>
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
