namespace Kiv.Tables.Match;

public sealed class AITypeTable()
    : KeyedTable<AITypeTable, int, AITypeTable.AITypeData>("AIType", "vk_ai_type.json", row => row.AIType)
{
    public sealed class AITypeData
    {
        public int AIType { get; init; }
        /// <summary>
        /// How likely each behaviour is in the first tenth of the match, while the computer player's team is ahead. All twenty
        /// lists must have the same length.
        /// </summary>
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
        /// <summary>How likely each behaviour is in the first tenth of the match, while the computer player's team is behind.</summary>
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
        /// <summary>
        /// The actions in the order in which the computer player tries them. The numbers are one higher than those in the code.
        /// </summary>
        public int[] Priority { get; init; } = [];
    }
}
