using Kiv.Tables.Paths;

namespace Kiv.Tables.Monster;

public sealed class MMStagesTable()
    : KeyedTable<MMStagesTable, int, MMStagesTable.MMStagesData>("MMStages", "vk_mmstages.json", row => row.ID)
{
    /// <summary>Returns the stages of a chapter in their order.</summary>
    public IEnumerable<MMStagesData> GetStages(int chapter) => Rows.Where(row => row.ChapterID == chapter).OrderBy(row => row.StageNo);

    public MMStagesData? GetStageOfMap(string map) => Rows.FirstOrDefault(row => row.GetMaps().Contains(map));

    public sealed class MMStagesData
    {
        /// <summary>The ids of a chapter's stages follow each other without a gap.</summary>
        public int ID { get; init; }
        [RowOf<MMChaptersTable>] public int ChapterID { get; init; }
        /// <summary>Counted from 1.</summary>
        public int StageNo { get; init; }
        public bool IsBoss { get; init; }
        /// <summary>The maps of the stage, of which one is chosen for each run. "NULL" means none.</summary>
        public string MapJsonPath0 { get; init; } = "";
        public string MapJsonPath1 { get; init; } = "";
        public string MapJsonPath2 { get; init; } = "";
        public string MapJsonPath3 { get; init; } = "";
        public string MapJsonPath4 { get; init; } = "";
        public int Difficulty { get; init; }
        public int IngameMinEXP { get; init; }
        public int IngameMaxEXP { get; init; }
        public int AccountEXP { get; init; }
        public int Gold { get; init; }
        public int ColorVariation { get; init; }
        public bool HasAngel { get; init; }
        [RowOf<ResourcePathSoundClipsTable>] public string BGM { get; init; } = "";

        public IEnumerable<string> GetMaps() =>
            new[] { MapJsonPath0, MapJsonPath1, MapJsonPath2, MapJsonPath3, MapJsonPath4 }.Where(map => map is not ("" or "NULL"));
    }
}
