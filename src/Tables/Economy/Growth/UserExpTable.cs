namespace Kiv.Tables.Economy.Growth;

/// <summary>The levels of players.</summary>
public sealed class UserExpTable()
    : KeyedTable<UserExpTable, int, UserExpTable.UserExpData>("UserExp", "vk_user_exp.json", row => row.Level)
{
    /// <summary>The part of the level that is done, 0 to 1; 1 at the highest level.</summary>
    public float GetProgress(int level, int exp) => Rows.GetProgress(level, exp);

    [SnakeCase]
    public sealed class UserExpData : IExpLevel
    {
        public int Level { get; init; }
        /// <summary>Experience needed from the previous level.</summary>
        public int NeedExp { get; init; }
        /// <summary>Total experience needed to reach this level.</summary>
        public int AccrueExp { get; init; }
    }
}
