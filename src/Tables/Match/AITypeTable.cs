namespace Kiv.Tables.Match;

public sealed class AITypeTable()
    : KeyedTable<AITypeTable, int, AITypeTable.AITypeData>("AIType", "vk_ai_type.json", row => row.AIType)
{
    public sealed class AITypeData
    {
        public int AIType { get; init; }
        /// <summary>Pattern weights while the bot's side is winning (its winning ratio is at least 0.5), one list per progress step of the bot.</summary>
        public int[] W1 { get; init; } = [];
        public int[] W2 { get; init; } = [];
        public int[] W3 { get; init; } = [];
        public int[] W4 { get; init; } = [];
        public int[] W5 { get; init; } = [];
        public int[] W6 { get; init; } = [];
        public int[] W7 { get; init; } = [];
        public int[] W8 { get; init; } = [];
        public int[] W9 { get; init; } = [];
        public int[] W10 { get; init; } = [];
        /// <summary>The same while the bot's side is losing.</summary>
        public int[] L1 { get; init; } = [];
        public int[] L2 { get; init; } = [];
        public int[] L3 { get; init; } = [];
        public int[] L4 { get; init; } = [];
        public int[] L5 { get; init; } = [];
        public int[] L6 { get; init; } = [];
        public int[] L7 { get; init; } = [];
        public int[] L8 { get; init; } = [];
        public int[] L9 { get; init; } = [];
        public int[] L10 { get; init; } = [];
        /// <summary>The order in which the bot's state selection tries its action states.</summary>
        public int[] Priority { get; init; } = [];
    }
}
