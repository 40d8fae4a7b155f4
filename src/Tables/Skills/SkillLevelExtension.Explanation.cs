using System.Text.RegularExpressions;
using Kiv.Tables.Texts;
using static Kiv.Tables.Skills.SkillLevelTable;

namespace Kiv.Tables.Skills;

/// <summary>
/// Makes the lines that explain a level of a skill. In brackets, their texts name the column of the number to show. If it is in a skill
/// that follows this one, they also name the way to it: "Slows rivals for {0:0.#} s[NextSkillId01->BuffTime01]".
/// </summary>
public static partial class SkillLevelExtension
{
    private const string CooltimeKey = "SKILL:WORD_COOLDOWN_TIME_{0}";

    public static string GetSkillLevelExplanation01(this SkillLevelData? row, bool isCheckPrevDiff) =>
        ReplaceSkillExplanation(row, row?.Explanation01, isCheckPrevDiff);

    public static string GetSkillLevelExplanation02(this SkillLevelData? row, bool isCheckPrevDiff) =>
        ReplaceSkillExplanation(row, row?.Explanation02, isCheckPrevDiff);

    public static string GetSkillLevelExplanation03(this SkillLevelData? row, bool isCheckPrevDiff) =>
        ReplaceSkillExplanation(row, row?.Explanation03, isCheckPrevDiff);

    public static string GetSkillLevelExplanationForGrowthList(this SkillLevelData? row) =>
        ReplaceSkillExplanation(row, row?.ExplanationOnGrowthList, isCheckPrevDiff: false);

    public static string GetSkillCoolTimeString(float cooltimeSeconds) =>
        string.Format(FloorFormatProvider.Instance, I18N.Get(CooltimeKey) ?? "", cooltimeSeconds);

    /// <summary>
    /// Returns the text with its number. On request, the number is coloured if it differs from that of the previous level. If the text and
    /// its numbers don't fit together, returns an empty text.
    /// </summary>
    public static string ReplaceSkillExplanation(SkillLevelData? row, string? key, bool isCheckPrevDiff)
    {
        if (row == null || string.IsNullOrEmpty(key))
            return "";
        var text = I18N.Get(key) ?? "";
        object value;
        bool isChanged;
        if (key.Equals(CooltimeKey, StringComparison.OrdinalIgnoreCase))
        {
            var (cooltime, previous) = (row.GetCooltimeInSec(0), row.GetPrevLevelCooltimeInSec(0));
            (value, isChanged) = (cooltime, previous > 0 && previous != cooltime);
        }
        else
        {
            var reader = new SkillNumberReader(row);
            value = "";
            text = Marker().Replace(text, marker =>
            {
                value = reader.Read(marker.Groups[1].Value);
                return "";
            });
            isChanged = reader.IsChanged;
        }
        if (isCheckPrevDiff && isChanged)
            text = ReplaceParamTextToWithColorParamText(text);
        try
        {
            return string.Format(FloorFormatProvider.Instance, text, value);
        }
        catch (FormatException)
        {
            return "";
        }
    }

    /// <summary>Colours the placeholders, to show that their numbers have changed.</summary>
    public static string ReplaceParamTextToWithColorParamText(string text) => Placeholder().Replace(text, "<color=#0F6E4A>$0</color>");

    [GeneratedRegex(@"\[([^\]\[]+)\]")]
    private static partial Regex Marker();

    [GeneratedRegex(@"\{[^}{]+\}")]
    private static partial Regex Placeholder();
}
