using System.Text.Json.Serialization;

namespace Kiv.Tables.Characters;

public sealed class BalloonSlotTable()
    : KeyedTable<BalloonSlotTable, int, BalloonSlotTable.BalloonSlotData>("BalloonSlot", "vk_balloon_slot.json", row => row.Id)
{
    public sealed class BalloonSlotData
    {
        public int Id { get; init; }
        /// <summary>Character the slot belongs to.</summary>
        [JsonPropertyName("Character_Id")] [RowOf<CharacterTable>] public int CharacterId { get; init; }
        /// <summary>Grade at which the slot opens.</summary>
        [JsonPropertyName("Character_Level")] public int CharacterLevel { get; init; }
        /// <summary>Slot number, counted from 1.</summary>
        [JsonPropertyName("Slot_Number")] public int SlotNumber { get; init; }
        /// <summary>Localisation key of the unlock condition; the text is formatted with CharacterLevel as its first argument.</summary>
        [JsonPropertyName("Lock_Message")] [TextKey] public string LockMessage { get; init; } = "";
        /// <summary>EMoneyType of the price for opening the slot.</summary>
        [JsonPropertyName("Money_Type")] public int MoneyType { get; init; }
        /// <summary>The price.</summary>
        public int Value { get; init; }
    }
}
