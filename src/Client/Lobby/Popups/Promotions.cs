using Kiv.Client.Platform;
using Kiv.Tables.Config;

namespace Kiv.Client.Lobby;

/// <summary>Shows promotion pages of the platform. Pages that the platform doesn't have are skipped.</summary>
internal static class Promotions
{
    private const int LobbyBannerGroup = 2, AnniversaryDay = 364;
    private const string Anniversary = "1year_old";

    public static bool IsOnWinningStreak => Me.Level >= ConfigGlobalTable.GetInt("Promotion:LevelMarket_LevelValue")
        && DataManager.User.CustomData.WinningStreakCount >= ConfigGlobalTable.GetInt("Promotion:LevelMarket_WinningStreak");

    public static bool IsAnniversary =>
        (ServerTime.UtcNow - DateTimeExtension.FromUtcTimestamp(Me.RegisterTime).Date).Days == AnniversaryDay && !Host.Current.Preferences.Has(AnniversaryKey);

    private static UserData.ServerDataDef Me => DataManager.User.ServerData;
    private static string AnniversaryKey => $"{Me.LoginID.Value}_{Anniversary}";

    /// <summary>Blocks the lobby. The returned action unblocks it and then runs <paramref name="next"/>.</summary>
    public static Action Cover(UISlotType slot, Action? next)
    {
        KivUIs.Instance.Open<ProxyData_BlockerForBanner>(slot);
        return (() => KivUIs.Instance.UnloadUI(slot)) + next;
    }

    public static void ShowBanner(Action next)
    {
        var uncover = Cover(UISlotType.kGuxBanner_EnterLobby, next);
        GuxPlatformManager.ShowBanner(LobbyBannerGroup, _ => uncover());
    }

    public static void ShowAnniversary(Action next) => Show(Anniversary, next, AnniversaryKey);

    /// <param name="seenKey">The preference that is set when the player has seen the page.</param>
    /// <param name="cover">The slot that blocks the lobby while the page is open; null doesn't block it.</param>
    public static void Show(string id, Action? next, string? seenKey = null, UISlotType? cover = null) =>
        PlatformManager.Instance.GetPromotion(new(id), fetched =>
    {
        if (fetched.ResultType != PlatformManager.EPlatformResultType.kSucceed)
        {
            next?.Invoke();
            return;
        }

        if (cover is { } slot)
            next = Cover(slot, next);
        PlatformManager.Instance.ShowPromotion(id, result =>
        {
            if (seenKey != null)
                Host.Current.Preferences.Set(seenKey, "");
            if (result.IsClose)
                next?.Invoke();
            GameStageLobby.Instance.FollowLink(result.Link);
        });
    });

    /// <summary>Shows a page on certain days of a partnership, each only once.</summary>
    public static void CheckPartnerPromotion()
    {
        if (Me.MyPartnerInfo.Value is not { } partner || (int)partner.shown_status == 0)
            return;
        var day = ServerTime.Since(partner.start_date_ts).Days + 1;
        var (id, key) = ($"buddy_{day}day", $"{Me.LoginID.Value}_{partner.start_date_ts}_buddy_{day}day");
        if (day is 22 or 50 or 100 or 200 && !Host.Current.Preferences.Has(key))
            Show(id, next: null, key);
    }
}
