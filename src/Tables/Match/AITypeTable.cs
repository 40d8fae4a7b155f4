namespace Kiv.Tables.Match;

public sealed class AITypeTable()
    : KeyedTable<AITypeTable, int, AITypeTable.AITypeData>("AIType", "vk_ai_type.json", row => row.AIType)
{
    public sealed class AITypeData
    {
        public int AIType { get; init; }
        /// <summary>Weights of the behaviours in each tenth of the match while the bot's side leads. All twenty lists are as long as this one.</summary>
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
        /// <summary>The same while the bot's side lies behind.</summary>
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
        /// <summary>The order in which the bot tries its actions, as action numbers plus 1.</summary>
        public int[] Priority { get; init; } = [];

        /// <param name="tenth">Of the match, from 0.</param>
        public int[] GetWeights(bool isAhead, int tenth) =>
            (isAhead ? new[] { W1, W2, W3, W4, W5, W6, W7, W8, W9, W10 } : [L1, L2, L3, L4, L5, L6, L7, L8, L9, L10])[tenth];
    }
}
