using Kiv.Client.Platform;
using Kiv.Tables.Config;

namespace Kiv.Client.Lobby;

/// <summary>Promotion pages from the platform. A page that it doesn't have is skipped.</summary>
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

    /// <summary>Blocks the lobby until the returned action is called, which then goes on.</summary>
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

    /// <param name="seenKey">A preference that is written once the page was shown.</param>
    /// <param name="cover">Blocks the lobby while there is a page.</param>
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

    /// <summary>Milestone days of a partnership have a page each, shown once.</summary>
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
