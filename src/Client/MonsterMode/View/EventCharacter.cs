/*
 * Chooses a character, clothes and pose for a type of object, and puts that figure on a stand.
 */
using Kiv.Client.Figures;
using Kiv.Client.Results;
using static Kiv.Client.Figures.JOVMeshCharacter;

namespace Kiv.Client.MonsterMode;

/// <summary>The look of the characters who wait in a cleared room.</summary>
public sealed record EventCharacter(int CharacterId, int[] Clothes, EState Animation)
{
    /// <summary>
    /// The last case catches the remaining types, so each type gets a figure and none throws.
    /// </summary>
    public static EventCharacter Of(MMObjectType type) => type switch
    {
        MMObjectType.MMO_ANGEL => new(1, [900203, 900202, 900205], EState.kHappy),
        MMObjectType.MMO_DEVIL => new(1, [900103, 900102, 900105], EState.kFartCharge),
        MMObjectType.MMO_ROULETTE => new(7, [900403, 900402], EState.kGreeting),
        _ => new(1, [900303, 900302], EState.kPraise),
    };

    public void ShowOn(ResultPlace stand)
    {
        // The clothes are copied into a new collection, so changes to the figure's parts can't
        // reach this record.
        stand.ShowFigure(new StSlotCharacter { Id = CharacterId, Parts = [.. Clothes] }, Animation, JOVMeshPet.EState.kStand);
        stand.Decoration.RemoveBalloons();
    }
}
