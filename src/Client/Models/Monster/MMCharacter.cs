namespace Kiv.Client.Models;

/// <summary>A character of the Monster Mode. Equipment is named by its index in the inventory, and 0 means none.</summary>
public sealed class MMCharacter
{
    public MMCharacter(PbMMCharacter character) => Set(character);

    public int ID { get; private set; }

    /// <summary>The character's look outside the Monster Mode.</summary>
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
