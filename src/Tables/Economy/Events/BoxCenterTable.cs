using Kiv.Common;

namespace Kiv.Tables.Economy.Events;

/// <summary>Boxes that are earned in one way and opened in another.</summary>
public sealed class BoxCenterTable()
    : KeyedTable<BoxCenterTable, int, BoxCenterTable.BoxCenterData>("BoxCenter", "vk_box_center.json", row => row.Id)
{
    public sealed class BoxCenterData
    {
        public int Id { get; init; }
        [TextKey] public string Name { get; init; } = "";
        [TextKey] public string Description { get; init; } = "";
        /// <summary>A format text whose argument is the maximum number of boxes.</summary>
        [TextKey] public string Notice { get; init; } = "";
        /// <summary>The EBoxConditionType of earning a box.</summary>
        public int Get { get; init; }
        public int GetValue { get; init; }
        /// <summary>The EBoxConditionType of opening it.</summary>
        public int Open { get; init; }
        public int OpenValue { get; init; }
        public int RenderingType { get; init; }
        [ResourcePath] public string CloseEyeSprite { get; init; } = "";
        [ResourcePath] public string OpenEyeSprite { get; init; } = "";
        [ResourcePath] public string FullGaugeImage { get; init; } = "";
        [ResourcePath] public string BoxImage { get; init; } = "";
        public int MaxCount { get; init; }
        public string BackgroundColor { get; init; } = "";
        /// <summary>No notification below 1.</summary>
        public int LocalPushID { get; init; }
        [TextKey] public string LocalPushTitle { get; init; } = "";
        [TextKey] public string LocalPushMessage { get; init; } = "";

        [RowOf<ItemTable>] public int[] RewardIds { get; init; } = [];

        /// <summary>Parallel to the list above.</summary>
        public int[] RewardValues { get; init; } = [];

        public IEnumerable<ItemCount> GetRewards() => RewardIds.Zip(RewardValues, (id, count) => new ItemCount(id, count));

        /// <summary>White when the column holds no colour.</summary>
        public Color GetBackgroundColor() => Color.TryParse(BackgroundColor, out var color) ? color : Color.White;
    }
}

public enum EBoxConditionType { kUndefined, kLevel, kStarBalloon, kTime, kExp, kVictory }
