using System.Reflection;

namespace Kiv.Protocol;

/// <summary>Copies records that are changed after they have arrived.</summary>
public static class GameStageCopyUtility
{
    /// <summary>Returns a new record with the same values. Lists and records in it are not copied but shared.</summary>
    public static T Copy<T>(T input) where T : class, new()
    {
        var copy = new T();
        for (var type = typeof(T); type != null; type = type.BaseType)
            foreach (var field in type.GetFields(BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.DeclaredOnly))
                field.SetValue(copy, field.GetValue(input));
        return copy;
    }

    /// <summary>Copies a match result for others to read. It says what players own only for the player in one slot, or for nobody.</summary>
    public static SCMatchResult CopyForOthers(SCMatchResult result, int? owner = null)
    {
        var copy = MessageFormat.Read<SCMatchResult>(MessageFormat.Write(result));
        foreach (var entry in copy.results.Where((_, slot) => slot != owner))
        {
            entry.Resetvirir();
            entry.Resetcash();
            entry.Resetdiamond();
            entry.Resetdaily_total_earned_virir();
            entry.Resetpet_food_count();
            entry.skill_info = null;
        }
        return copy;
    }

    public static PbBoosterInfo Copy(PbBoosterInfo input) => new() { booster_id = input.booster_id, booster_expires = input.booster_expires };

    /// <summary>Copies the counts of a mode, but not the mode itself, its scores and its tiers. For null, all counts are 0.</summary>
    public static PbStatMatchMode Copy(PbStatMatchMode? input)
    {
        var copy = new PbStatMatchMode();
        if (input == null)
            return copy;
        (copy.play_count, copy.win, copy.lose, copy.draw, copy.quit) = (input.play_count, input.win, input.lose, input.draw, input.quit);
        (copy.kill, copy.save, copy.death, copy.capture) = (input.kill, input.save, input.death, input.capture);
        (copy.winning_streak, copy.maximum_winning_streak) = (input.winning_streak, input.maximum_winning_streak);
        if (input.ShouldSerializeai_easy_win())
            copy.ai_easy_win = input.ai_easy_win;
        if (input.ShouldSerializeai_normal_win())
            copy.ai_normal_win = input.ai_normal_win;
        if (input.ShouldSerializeai_hard_win())
            copy.ai_hard_win = input.ai_hard_win;
        return copy;
    }

    /// <summary>Copies an item, but not the list of characters who wear it.</summary>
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
