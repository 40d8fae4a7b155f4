using Kiv.Tables.Skills;

namespace Kiv.Client.Growth;

/// <summary>The gauge of pieces that the rows and panels of characters and pets share.</summary>
internal static class PieceGauge
{
    /// <summary>The tint for pictures of characters and pets that the player doesn't have yet.</summary>
    public static readonly Color NotOwned = Color.Parse("#A2ACD2");

    public static (float Share, string Text) Of(int owned, int needed, bool isAtTheTop) =>
        isAtTheTop ? (1, $"{owned}") : (ConfigSkillLevelExtension.GetSafeSliderValue(owned, needed), $"{owned}/{needed}");
}
