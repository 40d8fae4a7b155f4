using Kiv.Protocol;

namespace Kiv.Tables.Match;

/// <summary>The rules of matches: what is in boxes, what falls from the sky, and when a team has won.</summary>
[Served(AtLogin = true)]
public sealed class RefereeTable() : RecordTable<RefereeTable, RefereeTable.RefereeData>("Referee", "vk_referee.json", "referee")
{
    public RefereeData Referee => Row;

    /// <summary>
    /// Returns the goal of a mode for this number of players. It is the row with the next higher number of
    /// players, or else the highest one.
    /// </summary>
    public GoalData? GetGoal(int mode, int playerCount)
    {
        var goals = Row.Goals.Where(goal => goal.Mode == mode).OrderBy(goal => goal.Players).ToList();
        return goals.Find(goal => goal.Players >= playerCount) ?? goals.LastOrDefault();
    }

    public sealed class RefereeData
    {
        /// <summary>What is in a thousand broken boxes. All boxes that aren't listed are empty.</summary>
        public DropData[] Drops { get; init; } = [];

        /// <summary>When a player has broken this many empty boxes in a row, the next one has one of the <see cref="Gifts"/>.</summary>
        public int EmptyBoxesBeforeGift { get; init; }

        [RowOf<IngameItemTable>] public int[] Gifts { get; init; } = [];

        /// <summary>How many of a thousand boxes have a pearl, in modes with pearls.</summary>
        public int PearlBoxes { get; init; }

        /// <summary>How many of a thousand pearls are lucky ones. The next column lists the lucky pearls.</summary>
        public int LuckyPearlChance { get; init; }

        [RowOf<IngameItemTable>] public int[] LuckyPearls { get; init; } = [];

        /// <summary>How many of a thousand boxes have a coin, in matches for which players get money.</summary>
        public int CoinBoxes { get; init; }

        /// <summary>Which part of their pearls a popped player loses, in percent.</summary>
        public int SpillPercent { get; init; }

        /// <summary>How many cells away these items can land.</summary>
        public int SpillRange { get; init; }

        public int AirplaneStartInMs { get; init; }
        public int AirplaneIntervalInMs { get; init; }

        /// <summary>How many items the airplane drops at least.</summary>
        public int AirplaneItems { get; init; }

        /// <summary>The airplane drops one more item for each group of this many players.</summary>
        public int PlayersPerAirplaneItem { get; init; }

        /// <summary>
        /// In modes in which players find their super skills during the match, every second item from the airplane is one of these. This
        /// begins at the time in the next column.
        /// </summary>
        public DropData[] SuperSkillDrops { get; init; } = [];
        public int SuperSkillStartInMs { get; init; }

        /// <summary>The factor for all points in the last phase.</summary>
        public int FeverScoreFactor { get; init; }

        public FieldStepData[] FieldSteps { get; init; } = [];

        /// <summary>How long each step of the closing field takes.</summary>
        public int FieldStepDurationInMs { get; init; }

        public GoalData[] Goals { get; init; } = [];
    }

    public sealed class DropData
    {
        [RowOf<IngameItemTable>] public int Item { get; init; }
        public int Chance { get; init; }
    }

    /// <summary>One step of the closing field: how many cells it takes away on each side.</summary>
    public sealed class FieldStepData
    {
        public int StartInMs { get; init; }
        public int Cells { get; init; }
    }

    public sealed class GoalData
    {
        [RowOf<GameModesTable>] public int Mode { get; init; }
        public int Players { get; init; }

        /// <summary>What players get points for, and which rules decide the match.</summary>
        [ValueOf<ScoringMatchType>] public int MatchType { get; init; }

        /// <summary>The score that ends the match early. With 0, it ends early only when a single team is left.</summary>
        public int EndScore { get; init; }
    }
}
