namespace Kiv.Client.Models;

/// <summary>A character of the Monster Mode. What it wears is named by the index in the inventory, 0 for nothing.</summary>
public sealed class MMCharacter
{
    public MMCharacter(PbMMCharacter character) => Set(character);

    public int ID { get; private set; }

    /// <summary>Its look outside the mode.</summary>
    public PbCharacter? Character { get; private set; }
    public int WeaponIndex { get; private set; }
    public int VestIndex { get; private set; }
    public int NecklaceIndex { get; private set; }
    public int RingIndex { get; private set; }

    public void Set(PbMMCharacter character)
    {
        (ID, Character) = (character.char_id, character.pvp_character ?? Character);
        WeaponIndex = character.mm_weapon?.item_idx ?? 0;
        VestIndex = character.mm_vest?.item_idx ?? 0;
        NecklaceIndex = character.mm_necklace?.item_idx ?? 0;
        RingIndex = character.mm_ring?.item_idx ?? 0;
    }
}
