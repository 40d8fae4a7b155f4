using Kiv.Tables.Items;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Models;

/// <summary>The look of one character. The lists hold item ids, with -1 for an empty place.</summary>
public sealed class CharacterDataContainer
{
    public const int INVALID_VALUE = -1;

    private static readonly EPartsEquipRegion[] Regions =
    [
        EPartsEquipRegion.kHead, EPartsEquipRegion.kHeadTop, EPartsEquipRegion.kHeadFront, EPartsEquipRegion.kBody,
        EPartsEquipRegion.kBodyRear, EPartsEquipRegion.kEffect, EPartsEquipRegion.kFootHold, EPartsEquipRegion.kProps,
        EPartsEquipRegion.kEmojiKill, EPartsEquipRegion.kEmojiSave, EPartsEquipRegion.kEmojiJoin, EPartsEquipRegion.kEmojiMVP,
    ];

    public CharacterDataContainer()
    {
    }

    public CharacterDataContainer(PbCharacter character)
    {
        Characterid = character.char_id;
        CharacterGrade = character.char_grade;
        ColorID = character.char_color;
        UID = INVALID_VALUE;
        PartIDs = IdsOf(character.item_hat, character.item_face, character.item_body, character.item_head,
            character.item_rear, character.item_effect, character.item_probs, character.item_foothold);
        BalloonIDs = IdsOf(character.item_bubbles);
        AutoEmojiIDs = IdsOf(character.kill_emoji, character.save_emoji, character.join_emoji, character.mvp_emoji);
    }

    public static IReadOnlyList<int> EmptyPartIDs { get; } = [.. Enumerable.Repeat(INVALID_VALUE, 9)];

    public int Characterid { get; set; }
    public int CharacterGrade { get; set; }

    /// <summary>0 means the character's own colour.</summary>
    public int ColorID { get; set; }

    /// <summary>Whether the character belongs to a member of the current room.</summary>
    public bool IsSpecifiedByUID { get; set; }
    public int UID { get; set; }
    public List<int> PartIDs { get; set; } = [];
    public List<int> BalloonIDs { get; set; } = [];

    /// <summary>The emojis that appear by themselves after a kill, after a rescue, on joining, and for the most valuable player.</summary>
    public List<int> AutoEmojiIDs { get; set; } = [];

    /// <summary>Whether the character belongs to the partner in the party.</summary>
    public bool IsTeammate { get; set; }

    public int BalloonSlotReleasedCount => BalloonIDs.Count;

    public Dictionary<EPartsEquipRegion, int> CreatePartsDictionary()
    {
        var parts = Regions.ToDictionary(region => region, _ => INVALID_VALUE);
        foreach (var id in PartIDs.Concat(AutoEmojiIDs))
        {
            if (ItemTable.GetTableRow(id) is { } row)
                parts[(EPartsEquipRegion)row.Type3] = id;
        }
        return parts;
    }

    /// <summary>Tries on a costume part, which replaces the part that the character wears there.</summary>
    public void EquipEphemeralPartItem(int partItemID)
    {
        if (ItemTable.GetTableRow(partItemID) is not { } part)
            return;
        PartIDs.RemoveAll(id => id != INVALID_VALUE && (ItemTable.GetTableRow(id)?.Type3 ?? part.Type3) == part.Type3);
        PartIDs.Add(partItemID);
    }

    public void RemoveEphemeralPartItem(int partItemID) => PartIDs.RemoveAll(id => id == partItemID);

    /// <summary>Copies only what is drawn, without emojis or anything about the room and party.</summary>
    public CharacterDataContainer Copy() =>
        new() { Characterid = Characterid, ColorID = ColorID, CharacterGrade = CharacterGrade, PartIDs = [.. PartIDs], BalloonIDs = [.. BalloonIDs] };

    public bool IsEquiped(int itemId) => PartIDs.Contains(itemId) || AutoEmojiIDs.Contains(itemId) || BalloonIDs.Contains(itemId);

    public int GetColorIndex() => TeamColorHelper.GetTeamColorIndex(this).Owner;

    private static List<int> IdsOf(params IEnumerable<PbItem?> items) => [.. items.Select(item => item?.item_id ?? INVALID_VALUE)];
}
