namespace Kiv.Tables.Economy.Growth;

/// <summary>The levels of players.</summary>
public sealed class UserExpTable()
    : KeyedTable<UserExpTable, int, UserExpTable.UserExpData>("UserExp", "vk_user_exp.json", row => row.Level)
{
    /// <summary>Returns the progress to the next level, from 0 to 1. It is 1 at the highest level.</summary>
    public float GetProgress(int level, int exp) => Rows.GetProgress(level, exp);

    [SnakeCase]
    public sealed class UserExpData : IExpLevel
    {
        public int Level { get; init; }
        /// <summary>The experience from the level before to this one.</summary>
        public int NeedExp { get; init; }
        /// <summary>The whole experience that a player needs for this level.</summary>
        public int AccrueExp { get; init; }
    }
}
