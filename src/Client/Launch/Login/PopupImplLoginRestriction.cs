/*
 * Open fills a popup with the reason for a restriction, the remaining time and the support text,
 * then returns it. The texts are set once and don't count down while the popup stays open. The
 * close button leads to ClosePopup, which unloads the view before it runs the caller's OnClosed.
 */
namespace Kiv.Client.Launch;

/// <summary>Shows the player why they may not log in, and for how long.</summary>
public sealed class PopupImplLoginRestriction : PopupImpl<AllowBackBtn>
{
    private const string Texts = "GL_REPORT:ACCOUNT_RESTRICTION_";

    private readonly StLoginRestrictionInfo _info;

    private PopupImplLoginRestriction(StLoginRestrictionInfo info) : base(UISlotType.kLogin_RestrictionPopup) => _info = info;

    /// <param name="BanUntilTs">The end of the ban as a Unix time in seconds.</param>
    public readonly record struct StLoginRestrictionInfo(UserBanReason BanReason, long BanUntilTs, Action? OnClosed = null);

    public static PopupImplLoginRestriction Open(StLoginRestrictionInfo info)
    {
        var popup = new PopupImplLoginRestriction(info);
        var view = popup.Open<ProxyData_RestrictionPopup>();
        // The reason's number becomes part of the text key, so a reason added within this range
        // needs a text of its own. Reasons outside the range leave the field empty.
        view.ReasonText.Value = info.BanReason is >= UserBanReason.UBR_ABNORMAL_GAME_USE and <= UserBanReason.UBR_DISTURB_GAME_ORDER
            ? I18N.Get($"{Texts}REASON_{(int)info.BanReason}")
            : "";
        view.TimeLeftText.Value = GetTimeText(info);
        view.SupportText.Value = I18N.Get(Texts + (I18N.Locale == I18N.Localization.kKorean ? "SUPPORT_1" : "SUPPORT_2"));
        view.CloseButton.Value = () => popup.ClosePopup();
        return popup;
    }

    /// <summary>The remaining time in its largest unit, rounded up.</summary>
    public static string GetTimeText(StLoginRestrictionInfo info)
    {
        if (info.BanReason == UserBanReason.UBR_PERMANENT_BAN)
            return I18N.Get(Texts + "INDEFINITE");
        // The first matching case wins, so the order from days to minutes matters. With 90000
        // seconds left, 90000 / 86400 gives 1 and the player reads 2 in the text for days; with 0
        // left, the text for minutes gets 1.
        return (info.BanUntilTs - ServerTime.UtcNow.ToTimestamp()) switch
        {
            < 0 => "",
            >= TimeSpan.SecondsPerDay and var left => I18N.Format(Texts + "DATE_1", left / TimeSpan.SecondsPerDay + 1),
            >= TimeSpan.SecondsPerHour and var left => I18N.Format(Texts + "DATE_2", left / TimeSpan.SecondsPerHour + 1),
            var left => I18N.Format(Texts + "DATE_3", left / TimeSpan.SecondsPerMinute + 1),
        };
    }

    public override bool ClosePopup()
    {
        Unload();
        _info.OnClosed.SafeInvoke();
        return true;
    }
}
