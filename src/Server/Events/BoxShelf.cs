/*
 * Fills reward boxes lazily, per account and table row: no timer runs, but SlotOf compares a row's
 * current measure with the slot's Mark and turns the whole steps between them into boxes. The
 * listener adds pops and wins to the slots, Show reports them, and Open spends a box for its
 * rewards. All of them go through SlotOf first, so that the number of boxes is up to date before
 * it is read or changed.
 */
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Events;
using Kiv.Tables.Economy.Quests;

namespace Kiv.Server;

/// <summary>The boxes that an account earns over time, by popping opponents and by reaching new levels.</summary>
[Stored("boxes")]
public sealed class BoxShelf
{
    /// <summary>
    /// Keyed by the row's Id. SlotOf adds an entry when a row is first used.
    /// </summary>
    public Dictionary<int, Slot> Slots { get; set; } = [];

    private static IReadOnlyList<BoxCenterTable.BoxCenterData> Rows => BoxCenterTable.Get()!.Rows;

    /// <summary>Returns the slot after adding the boxes that were earned since its last use.</summary>
    private static Slot SlotOf(Account account, BoxCenterTable.BoxCenterData row)
    {
        var slots = account.Get<BoxShelf>().Slots;
        // A new slot has its mark at the current measure, so time or levels from before the first
        // use earn nothing.
        if (!slots.TryGetValue(row.Id, out var slot))
            slot = slots[row.Id] = new() { Mark = Measure(account, row, new()) };
        // After a wrong date, the time of the last box may be after now.
        slot.Mark = Math.Min(slot.Mark, Measure(account, row, slot));
        var step = StepOf(row);
        // With a step of 1800 seconds, a mark of 1000 and a time of 5000, two boxes are earned and
        // the mark moves to 4600. The other 400 seconds count towards the next box.
        var earned = (Measure(account, row, slot) - slot.Mark) / step;
        slot.Boxes = (int)Math.Min(row.MaxCount, slot.Boxes + earned);
        // The mark also moves past boxes that did not fit under MaxCount, so a full slot loses
        // them instead of paying them out later.
        slot.Mark += earned * step;
        return slot;
    }

    /// <summary>
    /// For kTime, the table counts in minutes but Measure in seconds.
    /// </summary>
    private static long StepOf(BoxCenterTable.BoxCenterData row) => row.Get == (int)EBoxConditionType.kTime ? row.GetValue * 60L : row.GetValue;

    private static long Measure(Account account, BoxCenterTable.BoxCenterData row, Slot slot) => (EBoxConditionType)row.Get switch
    {
        EBoxConditionType.kTime => account.Call.Now,
        EBoxConditionType.kExp => account.Profile.Level,
        _ => slot.Pops,
    };

    private static bool CanOpen(BoxCenterTable.BoxCenterData row, Slot slot) =>
        slot.Boxes > 0 && (row.Open != (int)EBoxConditionType.kVictory || slot.Wins >= row.OpenValue);

    private static PbBoxCenterSlot Describe(Account account, BoxCenterTable.BoxCenterData row)
    {
        var slot = SlotOf(account, row);
        // Rows by time report the seconds left until the next box, the others the progress already
        // made.
        var progress = Measure(account, row, slot) - slot.Mark;
        return new()
        {
            box_slot_id = (uint)row.Id, reward_box_count = (uint)slot.Boxes, current_open_value = (uint)slot.Wins,
            current_get_value = (uint)(row.Get == (int)EBoxConditionType.kTime ? StepOf(row) - progress : progress),
        };
    }

    /// <summary>Counts pops and wins, but only for players who have opened this screen before.</summary>
    [Listener]
    private static void Count(Call call, Deed deed)
    {
        if (deed.Type is not (EQuestType.kKillEnemy or EQuestType.kWinningMatch) || call.Data.Find<BoxShelf>(deed.Account.OpenId) == null)
            return;
        // SlotOf runs before the pops are added, so these become boxes at the slot's next SlotOf
        // call, at the earliest the one for the notification below. Wins count only while a box is
        // waiting, and Open sets them back to 0.
        foreach (var slot in Rows.Select(row => SlotOf(deed.Account, row)))
        {
            if (deed.Type == EQuestType.kKillEnemy)
                slot.Pops += deed.Amount;
            else if (slot.Boxes > 0)
                slot.Wins++;
        }
        deed.Account.Push(new SCBoxCenterNotification { has_reward = Rows.Any(row => CanOpen(row, SlotOf(deed.Account, row))) });
    }

    [Handler]
    private static SCShowBoxCenter Show(Call call, CSShowBoxCenter request)
    {
        Refusal.Unless(call.Me.Reaches(EUnlockIdForContents.kBoxCenter), EC_BOX_NOT_INITIALIZED);
        var reply = new SCShowBoxCenter { updated_ts = (uint)call.Now };
        reply.box_slot.AddRange(Rows.Select(row => Describe(call.Me, row)));
        return reply;
    }

    [Handler]
    private static SCOpenBox Open(Call call, CSOpenBox request)
    {
        var row = BoxCenterTable.GetTableRow((int)request.box_slot_id);
        if (row == null || !call.Me.Reaches(EUnlockIdForContents.kBoxCenter))
            throw new Refusal(EC_BOX_NOT_INITIALIZED);
        var slot = SlotOf(call.Me, row);
        Refusal.Unless(CanOpen(row, slot), EC_NOT_HAVE_REWARD_BOX);
        (slot.Boxes, slot.Wins) = (slot.Boxes - 1, 0);
        // Described after the box is taken, so that the reply shows the reduced count.
        var reply = new SCOpenBox { updated_ts = (uint)call.Now, box_slot = Describe(call.Me, row) };
        reply.rewards.AddRange(call.Me.Reward(row.GetRewards()));
        return reply;
    }

    public sealed class Slot
    {
        public int Boxes { get; set; }

        /// <summary>The time, level or count of pops at which the last box was earned.</summary>
        public long Mark { get; set; }

        public long Pops { get; set; }

        public int Wins { get; set; }
    }
}
