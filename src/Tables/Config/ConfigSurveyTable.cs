/*
 * Holds surveys keyed by their web address and picks one by the player's level.
 */
namespace Kiv.Tables.Config;

/// <summary>Surveys on web pages, for players of certain levels.</summary>
[MayBeEmpty("Nobody holds surveys.")]
public sealed class ConfigSurveyTable()
    : KeyedTable<ConfigSurveyTable, string, ConfigSurveyTable.ConfigSurveyData>("ConfigSurvey", "vk_config_survey.json", row => row.Url)
{
    /// <summary>
    /// Both limits belong to the range, and the first matching row wins: with ranges 1 to 10 and 10
    /// to 20, level 10 gets the earlier row. Returns null if no range fits.
    /// </summary>
    public ConfigSurveyData? GetForLevel(int level) => Rows.FirstOrDefault(row => level >= row.MinLevel && level <= row.MaxLevel);

    public sealed class ConfigSurveyData
    {
        public string Url { get; init; } = "";
        public int MinLevel { get; init; }
        public int MaxLevel { get; init; }
    }
}
