using Kiv.Common;

namespace Kiv.Tables.Economy.Events;

/// <summary>Boxes that players earn by one condition and open by another.</summary>
public sealed class BoxCenterTable()
    : KeyedTable<BoxCenterTable, int, BoxCenterTable.BoxCenterData>("BoxCenter", "vk_box_center.json", row => row.Id)
{
    public sealed class BoxCenterData
    {
        public int Id { get; init; }
        [TextKey] public string Name { get; init; } = "";
        [TextKey] public string Description { get; init; } = "";
        /// <summary>A text with a placeholder for the highest number of boxes.</summary>
        [TextKey] public string Notice { get; init; } = "";
        /// <summary>How players earn the box.</summary>
        [ValueOf<EBoxConditionType>] public int Get { get; init; }
        [Between(1, 1_000_000)] public int GetValue { get; init; }
        /// <summary>How players open the box.</summary>
        [ValueOf<EBoxConditionType>] public int Open { get; init; }
        public int OpenValue { get; init; }
        /// <summary>What the box does before it opens: 1 shakes, 2 spins, 3 drops.</summary>
        [OneOf(1, 2, 3)] public int RenderingType { get; init; }
        [ResourcePath] public string CloseEyeSprite { get; init; } = "";
        [ResourcePath] public string OpenEyeSprite { get; init; } = "";
        [ResourcePath] public string FullGaugeImage { get; init; } = "";
        [ResourcePath] public string BoxImage { get; init; } = "";
        public int MaxCount { get; init; }
        public string BackgroundColor { get; init; } = "";
        /// <summary>If this is below 1, there is no notification.</summary>
        public int LocalPushID { get; init; }
        [TextKey] public string LocalPushTitle { get; init; } = "";
        [TextKey] public string LocalPushMessage { get; init; } = "";

        [RowOf<ItemTable>] public int[] RewardIds { get; init; } = [];

        /// <summary>The count of each item in the list above.</summary>
        [AsLongAs(nameof(RewardIds))] public int[] RewardValues { get; init; } = [];

        public IEnumerable<ItemCount> GetRewards() => RewardIds.Zip(RewardValues, (id, count) => new ItemCount(id, count));

        /// <summary>Returns white if the column has no colour.</summary>
        public Color GetBackgroundColor() => Color.TryParse(BackgroundColor, out var color) ? color : Color.White;
    }
}

public enum EBoxConditionType { kUndefined, kLevel, kStarBalloon, kTime, kExp, kVictory }
