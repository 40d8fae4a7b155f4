using Kiv.Tables.Texts;

namespace Kiv.Tables.Economy.Growth;

/// <summary>Cores change an ability of their owner.</summary>
public sealed class CoreTable()
    : KeyedTable<CoreTable, int, CoreTable.CoreData>("Core", "vk_core.json", row => row.ID)
{
    public sealed class CoreData
    {
        [RowOf<ItemTable>] public int ID { get; init; }
        /// <summary>An ECoreAbilityType value.</summary>
        public int AbilityType { get; init; }
        /// <summary>In percent, by level from 1 on.</summary>
        public int[] AbilityValue { get; init; } = [];
        /// <summary>Whether the ability rises rather than falls.</summary>
        public bool IsIncreasement { get; init; }

        /// <summary>The ability at a value, in words; the simple form is the change alone.</summary>
        public string GetColoredCoreDescription(int value, bool isSimple = false)
        {
            if (ItemTable.GetTableRow(ID) is not { } item)
                return "";
            var change = I18N.Format(IsIncreasement ? "COMMON:WORD_INCREASE" : "COMMON:WORD_DECREASE", $"{value}%");
            return isSimple ? change : I18N.Format(item.Desc + "_VALUEADDED", change);
        }

        /// <summary>What the ability is multiplied by; 1 for a level that the core doesn't have.</summary>
        public float GetRatio(int level)
        {
            var change = AbilityValue.ElementAtOrDefault(level - 1) / 100f;
            return IsIncreasement ? 1 + change : 1 - change;
        }
    }
}
