using System.Text.Json.Serialization;
using Kiv.Tables.Texts;

namespace Kiv.Tables.Economy;

/// <summary>The parts of the game that open as players progress. Parts without a row are open to everybody.</summary>
public sealed class ContentsUnlockTable()
    : KeyedTable<ContentsUnlockTable, int, ContentsUnlockTable.ContentsUnlockData>("ContentsUnlockTable", "vk_contents_unlock_table.json", row => row.Id)
{
    // If several kinds have the same id, the first kind in this list counts.
    private static readonly EContentType[] SearchOrder = [EContentType.kSkill, EContentType.kContents, EContentType.kGameMode, EContentType.kTraining];

    private Dictionary<(EContentType Type, int Id), ContentsUnlockData> _contents = [];

    public enum EContentType { kUndefined, kContents, kGameMode, kSkill, kTraining }

    public enum EConditionType { kUndefined, kLevel, kLadderTier, kHasSuperskill }

    /// <summary>Returns the loaded table. Before it is loaded, returns an empty one, with which everything is open.</summary>
    public static ContentsUnlockTable GetDefault() => Get() ?? new();

    protected override void OnRowsReplaced()
    {
        _contents = [];
        foreach (var row in Rows.Where(row => SearchOrder.Contains((EContentType)row.Category)))
            _contents.TryAdd(((EContentType)row.Category, row.DataId), row);
    }

    public ContentsUnlockData? GetContentsUnlock(EContentType type, int id) => _contents.GetValueOrDefault((type, id));

    public bool HasContents(EContentType type, int id) => _contents.ContainsKey((type, id));

    /// <summary>Whether this part of the game is open without any condition.</summary>
    public bool IsHasTicket(EContentType type, int id) => GetContentsUnlock(type, id) is not { Condition: not 0 };

    public ContentsUnlockData? GetContentsUnlock(int id) =>
        SearchOrder.Select(type => GetContentsUnlock(type, id)).FirstOrDefault(row => row != null);

    /// <summary>Returns the level or the skill that a player needs; -1 for none.</summary>
    public int GetContentUnlockConditionValue(EContentType type, int id) => GetContentsUnlock(type, id)?.Value ?? -1;

    public IEnumerable<ContentsUnlockData> GetContentsByContents(EConditionType condition, int value) =>
        SearchOrder.SelectMany(type => _contents.Values.Where(row => row.Category == (int)type))
            .Where(row => row.Condition == (int)condition && row.Value == value);

    /// <summary>Whether this part of the game is open to a player. Nobody can open it by paying a price.</summary>
    public bool IsUnlock(EContentType type, int id, int level, ISkillInventory inventory) =>
        GetContentsUnlock(type, id) is not { } row || (EConditionType)row.Condition switch
        {
            EConditionType.kLevel => level >= row.Value,
            EConditionType.kHasSuperskill => inventory.HasSuperSkill(row.Value),
            _ => true,
        };

    /// <summary>Returns the next level at which something opens that the game announces; 0 if there is none.</summary>
    public int GetNextUnlockLevelByCurrentLevel(int currentLevel) =>
        AvailableContents.Select(row => row.Value).Where(level => level > currentLevel).DefaultIfEmpty().Min();

    public bool CheckNextUnlockContentsExistsByCurrentLevel(int currentLevel) => GetNextUnlockLevelByCurrentLevel(currentLevel) != 0;

    public IEnumerable<ContentsUnlockData> GetNextUnlockContentsByCurrentLevel(int currentLevel) =>
        GetUnlockContentsByLevel(GetNextUnlockLevelByCurrentLevel(currentLevel));

    /// <summary>Returns what the game announces when a player reaches this level.</summary>
    public IEnumerable<ContentsUnlockData> GetUnlockContentsByLevel(int level) =>
        AvailableContents.Where(row => row.Value == level).OrderBy(row => row.VisualizationPriority);

    private IEnumerable<ContentsUnlockData> AvailableContents =>
        _contents.Values.Where(row => row.UnlockNotify && row.Condition == (int)EConditionType.kLevel);

    public sealed record ContentsUnlockData
    {
        public int Id { get; init; }
        /// <summary>The id of a mode, skill or training, or a value of <see cref="EUnlockIdForContents"/>.</summary>
        [JsonPropertyName("Data_Id")] public int DataId { get; init; }
        /// <summary>With 0, the row has no effect.</summary>
        [ValueOf<EContentType>] public int Category { get; init; }
        [TextKey] public string Name { get; init; } = "";
        [TextKey] public string ContentsDescrption { get; init; } = "";
        public int UnlockPopupLayer { get; init; }
        public int UnlockIconLayer { get; init; }
        [ResourcePath] public string Spritepath { get; init; } = "";
        [ResourcePath] public string BackgroundSpritepath { get; init; } = "";
        [ResourcePath] public string FrameSpritepath { get; init; } = "";
        [ValueOf<EConditionType>] public int Condition { get; init; }
        /// <summary>The level or the super skill that a player needs.</summary>
        public int Value { get; init; }
        [ValueOf<EMoneyType>] public int MoneyType { get; init; }
        public int Price { get; init; }
        /// <summary>Whether the game announces this part when it opens.</summary>
        public bool UnlockNotify { get; init; }
        public int VisualizationPriority { get; init; }
        /// <summary>The lobby command that opens this part of the game.</summary>
        public string QuickLink { get; init; } = "";
        public bool UnlockNotifyInLobby { get; init; }

        /// <summary>Returns the text that says what a player has to do first. It is empty if there is nothing to do.</summary>
        public string GetLockConditionText() => (EConditionType)Condition switch
        {
            EConditionType.kLevel => I18N.Format("COMMON:MGS_SKILL_TRAINING_UNLOCK", Value),
            EConditionType.kHasSuperskill =>
                I18N.Format("COMMON:WORD_OPEN_AFTER_ACQUIRED", I18N.Get(SkillDescriptionTable.GetTableRow(Value)?.Name ?? "")),
            _ => "",
        };
    }
}
