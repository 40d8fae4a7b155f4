using Kiv.Tables.Economy.Events;

namespace Kiv.Client.Models;

/// <summary>
/// The slots of the box centre. In each slot the player earns boxes by meeting one condition and opens them by meeting another.
/// </summary>
public static class BoxCenterData
{
    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<SCShowBoxCenter> Slots = new(Manager.Callbacks.UpdateBoxCenter, true);
        public readonly DataField<PbBoxCenterSlot> LastUpdatedSlot = new(Manager.Callbacks.UpdateBoxCenterSlot, true);

        /// <summary>Unix seconds of the last list from the server. The next field holds those of the last notice.</summary>
        public readonly DataField<long> LastUpdateTime = new();
        public readonly DataField<long> NotifyTime = new();
        public readonly DataField<bool> NotifyHasRewardBox = new();
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        public readonly DataField<Dictionary<int, BoxCenterSlot>> Slots = new();
        public readonly DataField<BoxCenterSlot> LastUpdatedSlot = new();
    }

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        /// <summary>Whether the player can open a box, by the list or the notice from the server, whichever came last.</summary>
        public bool IsBoxAvailable => CustomData.Slots.Value.Count > 0 && (ServerData.LastUpdateTime.Value < ServerData.NotifyTime.Value
            ? ServerData.NotifyHasRewardBox.Value
            : CustomData.Slots.Value.Values.Any(slot => slot is { BoxCount: >= 1, OpenCondition.IsSatisfied: true }));

        /// <summary>Notifies listeners after the level or experience has changed, so that they check the conditions again.</summary>
        public void UpdateBoxCenterSlots()
        {
            if (CustomData.Slots.Value.Count > 0)
                CustomData.Slots.Renotify();
        }

        public BoxCenterSlot? GetBoxSlot(int id) => CustomData.Slots.Value.GetValueOrDefault(id);

        internal static class Callbacks
        {
            public static void UpdateBoxCenter(SCShowBoxCenter reply)
            {
                var received = DataManager.BoxCenter.ServerData;
                // Set before the slots change, because their listeners would otherwise still trust an older notice.
                received.LastUpdateTime.Value = ServerTime.UtcNow.ToTimestamp();
                foreach (var slot in reply.box_slot)
                    received.LastUpdatedSlot.Value = slot;
            }

            public static void UpdateBoxCenterSlot(PbBoxCenterSlot record)
            {
                var held = DataManager.BoxCenter.CustomData;
                var slot = held.Slots.Value.GetOrAdd((int)record.box_slot_id);
                slot.Clear();
                slot.Set(record);
                held.LastUpdatedSlot.Value = slot;
            }
        }
    }
}

public sealed class BoxCenterSlot
{
    public int ID { get; private set; }
    public StUnboxCondition GetCondition { get; private set; }
    public StUnboxCondition OpenCondition { get; private set; }
    public int BoxCount { get; private set; }

    public void Clear() => (ID, BoxCount, GetCondition, OpenCondition) = (0, 0, default, default);

    /// <summary>Ignores a slot that isn't in the table.</summary>
    public void Set(PbBoxCenterSlot slot)
    {
        if (BoxCenterTable.GetTableRow((int)slot.box_slot_id) is not { } row)
            return;
        (ID, BoxCount) = (row.Id, (int)slot.reward_box_count);
        GetCondition = new StUnboxCondition(true, (EBoxConditionType)row.Get, slot.current_get_value, row.GetValue, ServerTime.UtcNow.ToTimestamp());
        OpenCondition = new StUnboxCondition(true, (EBoxConditionType)row.Open, slot.current_open_value, row.OpenValue, ServerTime.UtcNow.ToTimestamp());
    }
}
