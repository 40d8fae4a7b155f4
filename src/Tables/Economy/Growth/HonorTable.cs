/*
 * Describes each honour by its grade, category, texts and icon, with separate flags for showing it
 * in the game and in the explanation popup.
 */
namespace Kiv.Tables.Economy.Growth;

/// <summary>The honours that players can get in a match.</summary>
public sealed class HonorTable()
    : KeyedTable<HonorTable, int, HonorTable.HonorData>("Honor", "vk_honor.json", row => row.ID)
{
    public sealed class HonorData
    {
        public int ID { get; init; }
        public int Order { get; init; }
        [ValueOf("EHonorGrade", Prefix = "kGrade")] public string Grade { get; init; } = "";
        [ValueOf<EHonorCategory>] public int Category { get; init; }
        public bool ShowInGame { get; init; }
        public bool ShowInExplPopup { get; init; }
        [TextKey] public string DescriptionKey { get; init; } = "";
        [TextKey] public string NameKey { get; init; } = "";
        [ResourcePath] public string IconPath { get; init; } = "";
    }
}

/// <summary>
/// The rows store these values as numbers, from 0 for kNone to 5 for kPraise, so a new category
/// inserted before the end would change the meaning of existing rows.
/// </summary>
public enum EHonorCategory { kNone, kMultiKill, kKillCount, kSaveCount, kOverall, kPraise }
