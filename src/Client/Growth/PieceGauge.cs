using Kiv.Tables.Skills;

namespace Kiv.Client.Growth;

/// <summary>The gauge of pieces that the rows and panels of characters and pets share.</summary>
internal static class PieceGauge
{
    /// <summary>The tint for pictures of characters and pets that the player doesn't have yet.</summary>
    public static readonly Color NotOwned = Color.Parse("#A2ACD2");

    public static (float Share, string Text) Of(int owned, int needed, bool isAtTheTop) =>
        isAtTheTop ? (1, $"{owned}") : (ConfigSkillLevelExtension.GetSafeSliderValue(owned, needed), $"{owned}/{needed}");

    /// <summary>The text on the upgrade button. If pieces are missing, a second line says how many.</summary>
    public static string Label(string key, int owned, int needed, bool isAtTheTop) => isAtTheTop || owned >= needed ? I18N.Get(key)
        : $"{I18N.Get(key)}\n<size=15><color=#C2410C>{I18N.Format("COMMON:WORD_PIECE_NOT_ENOUGH", needed - owned)}</color></size>";
}
