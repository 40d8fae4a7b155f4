using Kiv.Tables.Skills;

namespace Kiv.Client.Growth;

/// <summary>What the rows and panels of characters and pets have in common.</summary>
internal static class PieceGauge
{
    /// <summary>Tints the picture of what the player doesn't have yet.</summary>
    public static readonly Color NotOwned = Color.Parse("#A2ACD2");

    public static (float Share, string Text) Of(int owned, int needed, bool isAtTheTop) =>
        isAtTheTop ? (1, $"{owned}") : (ConfigSkillLevelExtension.GetSafeSliderValue(owned, needed), $"{owned}/{needed}");

    /// <summary>What the button to grow by says below its word; empty when nothing is missing.</summary>
    public static string Missing(int owned, int needed, bool isAtTheTop) =>
        isAtTheTop || owned >= needed ? "" : I18N.Format("COMMON:WORD_PIECE_NOT_ENOUGH", needed - owned);
}
