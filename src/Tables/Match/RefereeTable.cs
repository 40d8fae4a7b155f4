namespace Kiv.Tables.Match;

/// <summary>How a match without a server is judged: what boxes hold, what falls from the sky, and when a side has won.</summary>
public sealed class RefereeTable() : RecordTable<RefereeTable, RefereeTable.RefereeData>("Referee", "vk_referee.json", "referee")
{
    public RefereeData Referee => Row;

    /// <summary>The goal of a mode for that many players: the smallest that is large enough, else the largest.</summary>
    public GoalData? GetGoal(int mode, int playerCount)
    {
        var goals = Row.Goals.Where(goal => goal.Mode == mode).OrderBy(goal => goal.Players).ToList();
        return goals.Find(goal => goal.Players >= playerCount) ?? goals.LastOrDefault();
    }

    public sealed class RefereeData
    {
        /// <summary>What lies in a thousand broken boxes; the rest are empty.</summary>
        public DropData[] Drops { get; init; } = [];

        /// <summary>After so many empty boxes in a row a player's next one holds one of <see cref="Gifts"/>.</summary>
        public int EmptyBoxesBeforeGift { get; init; }

        [RowOf<IngameItemTable>] public int[] Gifts { get; init; } = [];

        /// <summary>Boxes out of a thousand that hold a pearl, in modes with pearls.</summary>
        public int PearlBoxes { get; init; }

        /// <summary>Pearls out of a thousand that bring luck as well, and those pearls.</summary>
        public int LuckyPearlChance { get; init; }

        [RowOf<IngameItemTable>] public int[] LuckyPearls { get; init; } = [];

        /// <summary>Boxes out of a thousand that hold a coin, in matches that pay.</summary>
        public int CoinBoxes { get; init; }

        /// <summary>The part of its pearls that a popped player loses.</summary>
        public int SpillPercent { get; init; }

        /// <summary>Cells within which the spilled things land.</summary>
        public int SpillRange { get; init; }

        public int AirplaneStartInMs { get; init; }
        public int AirplaneIntervalInMs { get; init; }

        /// <summary>The airplane drops so many items, however few play.</summary>
        public int AirplaneItems { get; init; }

        /// <summary>It drops one more for so many players.</summary>
        public int PlayersPerAirplaneItem { get; init; }

        /// <summary>In modes whose players find their super skills, every other item that the airplane drops is one of these, from then on.</summary>
        public DropData[] SuperSkillDrops { get; init; } = [];
        public int SuperSkillStartInMs { get; init; }

        /// <summary>What a score counts during fever.</summary>
        public int FeverScoreFactor { get; init; }

        public FieldStepData[] FieldSteps { get; init; } = [];

        /// <summary>How long the closing field takes for each step.</summary>
        public int FieldStepDurationInMs { get; init; }

        public GoalData[] Goals { get; init; } = [];
    }

    public sealed class DropData
    {
        [RowOf<IngameItemTable>] public int Item { get; init; }
        public int Chance { get; init; }
    }

    /// <summary>One step of the closing field: the cells it takes off every side.</summary>
    public sealed class FieldStepData
    {
        public int StartInMs { get; init; }
        public int Cells { get; init; }
    }

    public sealed class GoalData
    {
        [RowOf<GameModesTable>] public int Mode { get; init; }
        public int Players { get; init; }

        /// <summary>How the match is scored, a ScoringMatchType.</summary>
        public int MatchType { get; init; }

        /// <summary>The score that ends the match early; 0 when only the last side standing does.</summary>
        public int EndScore { get; init; }
    }
}
