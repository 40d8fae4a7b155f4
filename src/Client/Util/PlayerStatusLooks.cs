namespace Kiv.Client.Util;

/// <summary>How lists show where another player is.</summary>
public static class PlayerStatusLooks
{
    public static string GetString(this PlayerStatus status) => I18N.Get($"{status}");

    public static Color GetColor(this PlayerStatus status)
    {
        var colors = GraphicConstant.Instance.PlayerStatusColor;
        return status.CanInvite() ? colors.OnlineColor : status.IsOnline() ? colors.GamePlayColor : colors.OfflineColor;
    }
}
