/*
 * Describes the balloon slots of each character, with the grade and the kind of money that open
 * them. The rows are keyed by Id, but Find looks for a character and a slot number instead, by
 * going through the rows until the first match. It returns null if there is no such row or Get
 * returns no table.
 */
using System.Text.Json.Serialization;

namespace Kiv.Tables.Characters;

[Served(AtLogin = true)]
public sealed class BalloonSlotTable()
    : KeyedTable<BalloonSlotTable, int, BalloonSlotTable.BalloonSlotData>("BalloonSlot", "vk_balloon_slot.json", row => row.Id)
{
    /// <param name="slotNumber">Counted from 1.</param>
    public static BalloonSlotData? Find(int characterId, int slotNumber) =>
        Get()?.Rows.FirstOrDefault(row => row.CharacterId == characterId && row.SlotNumber == slotNumber);

    public sealed class BalloonSlotData
    {
        public int Id { get; init; }
        [JsonPropertyName("Character_Id")] [RowOf<CharacterTable>] public int CharacterId { get; init; }
        /// <summary>The grade of the character at which the slot opens.</summary>
        [JsonPropertyName("Character_Level")] public int CharacterLevel { get; init; }
        /// <summary>Counted from 1.</summary>
        [JsonPropertyName("Slot_Number")] public int SlotNumber { get; init; }
        [JsonPropertyName("Lock_Message")] [TextKey] public string LockMessage { get; init; } = "";
        /// <summary>0 if only the grade opens the slot.</summary>
        [JsonPropertyName("Money_Type")] public int MoneyType { get; init; }
        public int Value { get; init; }

        /// <summary>
        /// A number that EMoneyType doesn't define counts as not for sale, just like kNone.
        /// </summary>
        public bool IsForSale() => MoneyType != (int)EMoneyType.kNone && Enum.IsDefined((EMoneyType)MoneyType);
    }
}
