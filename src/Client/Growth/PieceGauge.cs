using Kiv.Common;
using Kiv.Tables.Skills;

namespace Kiv.Client.Growth;

/// <summary>What the rows and panels of characters and pets have in common.</summary>
internal static class PieceGauge
{
    /// <summary>Tints the picture of what the player doesn't have yet.</summary>
    public static readonly Color NotOwned = Color.Parse("#A2ACD2");

    public static (float Share, string Text) Of(int owned, int needed, bool isAtTheTop) =>
        isAtTheTop ? (1, $"{owned}") : (ConfigSkillLevelExtension.GetSafeSliderValue(owned, needed), $"{owned}/{needed}");
}
