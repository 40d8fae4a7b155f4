namespace Kiv.Client.Util;

/// <summary>Decides how lists show what another player is doing.</summary>
public static class PlayerStatusLooks
{
    public static string GetString(this PlayerStatus status) => I18N.Get($"{status}");

    public static Color GetColor(this PlayerStatus status)
    {
        var colors = GraphicConstant.Instance.PlayerStatusColor;
        return status.CanInvite() ? colors.OnlineColor : status.IsOnline() ? colors.GamePlayColor : colors.OfflineColor;
    }
}
