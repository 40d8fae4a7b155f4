using Kiv.Tables.Characters;

namespace Kiv.Server;

/// <summary>What an account brings into a match: character, skills, pet, clothes and bubbles.</summary>
[Stored("loadout")]
public sealed class Loadout
{
    private const int FirstCharacter = 1;

    /// <summary>
    /// The character that the player has chosen. If its row has gone, for example after a change of the tables, this is the first character, so
    /// that the player can still log in. 0 for a new account.
    /// </summary>
    public int Character
    {
        get => field == 0 || CharacterTable.GetTableRow(field) != null ? field : FirstCharacter;
        set;
    }

    public int SuperSkill { get; set; }

    /// <summary>The player's own super skill that a lent one has replaced. It comes back when the lent one runs out.</summary>
    public int OwnSuperSkill { get; set; }

    /// <summary>0 if the player has chosen no pet, or one whose row has gone.</summary>
    public int Pet
    {
        get => PetTable.GetTableRow(field) == null ? 0 : field;
        set;
    }

    /// <summary>The two basic skills that the player has chosen.</summary>
    public List<int> Skills { get; set; } = [];

    /// <summary>The outfits by character. A character that was never dressed has none.</summary>
    public Dictionary<int, Outfit> Outfits { get; set; } = [];
}

/// <summary>What one character wears, as item ids. Items that have run out may still be listed, but aren't shown.</summary>
public sealed class Outfit
{
    public const int NoBubble = -1;

    /// <summary>Null for the character's own colour.</summary>
    public int? Color { get; set; }

    public Dictionary<SlotType, int> Worn { get; set; } = [];

    /// <summary>The chosen bubbles, one for each open slot.</summary>
    public List<int> Bubbles { get; set; } = [NoBubble];

    public bool Has(int itemId) => Worn.ContainsValue(itemId) || Bubbles.Contains(itemId);
}

/// <summary>Describes what an account plays with for the client.</summary>
public static class LoadoutRecords
{
    public static PbSkill DescribeSkills(this Account account)
    {
        var loadout = account.Get<Loadout>();
        var skills = new PbSkill { super_skill = loadout.SuperSkill };
        skills.skills.AddRange(loadout.Skills);
        skills.skill_counts.AddRange(loadout.Skills.Select(id => (uint)account.Inventory.Count(id)));
        return skills;
    }

    public static PbCharacter DescribeCharacter(this Account account, int characterId)
    {
        var row = CharacterTable.GetTableRow(characterId) ?? throw new Refusal(EC_CHAR_NO_EXIST);
        var outfit = account.Get<Loadout>().Outfits.GetValueOrDefault(characterId) ?? new Outfit();
        var character = new PbCharacter
        {
            char_id = characterId,
            char_color = outfit.Color ?? row.DefaultColorID,
            char_grade = account.Inventory.GradeOf(row.CharacterPieceId),
            item_head = At(SlotType.ST_HEAD),
            item_body = At(SlotType.ST_BODY),
            item_hat = At(SlotType.ST_HAT),
            item_rear = At(SlotType.ST_REAR),
            item_face = At(SlotType.ST_FACE),
            item_effect = At(SlotType.ST_EFFECT),
            item_probs = At(SlotType.ST_PROBS),
            item_foothold = At(SlotType.ST_FOOTHOLD),
            kill_emoji = At(SlotType.ST_KILL_EMOJI),
            save_emoji = At(SlotType.ST_SAVE_EMOJI),
            join_emoji = At(SlotType.ST_JOIN_EMOJI),
            mvp_emoji = At(SlotType.ST_MVP_EMOJI),
        };
        character.item_bubbles.AddRange(outfit.Bubbles.Select(id => Owned(id) ?? new PbItem { item_id = Outfit.NoBubble, item_idx = Outfit.NoBubble }));
        return character;

        PbItem? At(SlotType slot) => Owned(outfit.Worn.GetValueOrDefault(slot));

        PbItem? Owned(int itemId) => account.Inventory.Count(itemId) > 0 ? account.Inventory.Describe(itemId) : null;
    }
}
