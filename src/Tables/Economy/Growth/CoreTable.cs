using Kiv.Tables.Texts;

namespace Kiv.Tables.Economy.Growth;

/// <summary>Cores, which improve an ability of the player who uses them.</summary>
public sealed class CoreTable()
    : KeyedTable<CoreTable, int, CoreTable.CoreData>("Core", "vk_core.json", row => row.ID)
{
    public sealed class CoreData
    {
        [RowOf<ItemTable>] public int ID { get; init; }
        [ValueOf<ECoreAbilityType>] public int AbilityType { get; init; }
        /// <summary>By how many percent the ability changes, for each level from 1 on.</summary>
        public int[] AbilityValue { get; init; } = [];
        /// <summary>Whether the ability gets higher. Otherwise it gets lower.</summary>
        public bool IsIncreasement { get; init; }

        /// <summary>Returns a text that describes the ability with this value. The simple text has only the change.</summary>
        public string GetColoredCoreDescription(int value, bool isSimple = false)
        {
            if (ItemTable.GetTableRow(ID) is not { } item)
                return "";
            var change = I18N.Format(IsIncreasement ? "COMMON:WORD_INCREASE" : "COMMON:WORD_DECREASE", $"{value}%");
            return isSimple ? change : I18N.Format(item.Desc + "_VALUEADDED", change);
        }

        /// <summary>Returns the factor for the ability. It is 1 if the core doesn't have this level.</summary>
        public float GetRatio(int level)
        {
            var change = AbilityValue.ElementAtOrDefault(level - 1) / 100f;
            return IsIncreasement ? 1 + change : 1 - change;
        }
    }
}
