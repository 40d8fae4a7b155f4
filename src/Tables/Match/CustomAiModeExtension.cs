using Kiv.Protocol;
using Kiv.Tables.Texts;

namespace Kiv.Tables.Match;

/// <summary>The difficulties of computer players in custom matches.</summary>
public static class CustomAiModeExtension
{
    public static string GetAIDifficultyString(this CustomAiMode mode) => mode switch
    {
        CustomAiMode.CAM_EASY => I18N.Get("AIMATCH:WORD_AIMATCH_LEVEL_SELECT_EASY"),
        CustomAiMode.CAM_NORMAL => I18N.Get("AIMATCH:WORD_AIMATCH_LEVEL_SELECT_NORMAL"),
        CustomAiMode.CAM_HARD => I18N.Get("AIMATCH:WORD_AIMATCH_LEVEL_SELECT_HARD"),
        _ => "",
    };

    /// <summary>Returns "easy" if the number isn't a difficulty.</summary>
    public static CustomAiMode GetCustomAIMode(int difficulty) =>
        difficulty is >= 1 and <= 3 ? (CustomAiMode)difficulty : CustomAiMode.CAM_EASY;
}
