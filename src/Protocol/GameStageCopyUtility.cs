namespace Kiv.Protocol;

/// <summary>Copies of records that change after they were received.</summary>
public static class GameStageCopyUtility
{
    public static PbBoosterInfo Copy(PbBoosterInfo input) => new() { booster_id = input.booster_id, booster_expires = input.booster_expires };

    /// <summary>The item without the characters that wear it.</summary>
    public static PbItem Copy(PbItem input)
    {
        var copy = new PbItem { item_id = input.item_id, item_idx = input.item_idx, item_count = input.item_count };
        if (input.ShouldSerializeexpires())
            copy.expires = input.expires;
        if (input.ShouldSerializecount_delta())
            copy.count_delta = input.count_delta;
        if (input.ShouldSerializeitem_slot())
            copy.item_slot = input.item_slot;
        return copy;
    }
}
