/*
 * Switches the top bar between layouts by writing the fields of ProxyData_TopUserInfo. The SetAs
 * methods set titles, buttons and profiles, and all but SetAsShopMode end by choosing the visible
 * money with ShowOnlyMoney. A layout changes only the fields that it or the methods it calls
 * write, so the rest of the bar keeps what the previous screen left.
 */
using Kiv.Tables;
using Kiv.Tables.Items;

namespace Kiv.Client.Widgets;

/// <summary>Layouts of the top bar that several screens use.</summary>
public static class ProxyData_TopUserInfoExtension
{
    /// <summary>
    /// The enum value is the array index, so a value outside the array throws.
    /// </summary>
    public static ProxyData_TopUserInfo.MoneyProxyData GetMoneyInfo(this ProxyData_TopUserInfo bar, EMoneyType type) => bar.MoneyInfoProxyDatas[(int)type];

    public static void ActivateMoneyInfo(this ProxyData_TopUserInfo bar, EMoneyType type) => bar.GetMoneyInfo(type).Active.Value = true;

    public static void ActivateMoneyInfo(this ProxyData_TopUserInfo bar, EBingoDifficulty type) => bar.BingoInfoProxyDatas[(int)type].Active.Value = true;

    public static void InactivateMoneyInfo(this ProxyData_TopUserInfo bar, EMoneyType type) => bar.GetMoneyInfo(type).Active.Value = false;

    public static void InactivateMoneyInfo(this ProxyData_TopUserInfo bar, EBingoDifficulty type) => bar.BingoInfoProxyDatas[(int)type].Active.Value = false;

    public static void InactivateMoneyInfoAll(this ProxyData_TopUserInfo bar)
    {
        // Both arrays hold the same type of entry, so one loop hides money and bingo alike.
        foreach (var money in bar.MoneyInfoProxyDatas.Concat(bar.BingoInfoProxyDatas))
            money.Active.Value = false;
    }

    /// <summary>
    /// Without any types, this hides all the money.
    /// </summary>
    public static void ShowOnlyMoney(this ProxyData_TopUserInfo bar, params ReadOnlySpan<EMoneyType> types)
    {
        // This must come first, or it would hide the entries that the loop has just shown.
        bar.InactivateMoneyInfoAll();
        foreach (var type in types)
            bar.ActivateMoneyInfo(type);
    }

    /// <param name="backButtonAction">Null keeps the current action.</param>
    public static void SetAsLobbyMode(this ProxyData_TopUserInfo bar, Action? backButtonAction = null)
    {
        if (backButtonAction != null)
            bar.OnBackStage.Value = backButtonAction;
        bar.InfoButtonActive.Value = bar.TitleActive.Value = bar.MinorTitleDividerActive.Value = bar.MinorTitleActive.Value = false;
        // This also stops the back key from using OnBackStage, so an action passed in above takes
        // effect only once the button is visible again.
        bar.BackStageActive.Value = false;
        bar.MyProfilActive.Value = true;
        bar.MaskActive.Value = false;
        bar.MMProfileActive.Value = false;
        bar.ShowOnlyMoney(EMoneyType.kVirir, EMoneyType.kCash, EMoneyType.kDiamond);
    }

    public static void SetAsArcadeCenterMode(this ProxyData_TopUserInfo bar)
    {
        bar.SetAsShopMode(I18N.Get("COMMON:WORD_MODE_SELECT"));
        // This must follow SetAsShopMode, which turns the info button off.
        bar.InfoButtonActive.Value = true;
        bar.OnClickInfoPopup.Value = static () => StageImplEncyclopedia.OpenEncyclopedia(StageImplEncyclopedia.EPage.kHowToPlay);
        // SetAsShopMode leaves the money alone, so it is chosen here.
        bar.ShowOnlyMoney(EMoneyType.kVirir, EMoneyType.kCash, EMoneyType.kDiamond);
    }

    /// <summary>Doesn't change which money is shown.</summary>
    public static void SetAsShopMode(this ProxyData_TopUserInfo bar, string title)
    {
        bar.Title.Value = title;
        bar.TitleActive.Value = true;
        bar.BackStageActive.Value = true;
        bar.MinorTitleDividerActive.Value = bar.MinorTitleActive.Value = bar.InfoButtonActive.Value = bar.MyProfilActive.Value = false;
    }

    public static void SetAsMMLobbyMode(this ProxyData_TopUserInfo bar)
    {
        bar.MyProfilActive.Value = false;
        bar.BackStageActive.Value = bar.MMProfileActive.Value = bar.MenuButtonActive.Value = bar.OptionButtonActive.Value = bar.TitleActive.Value = true;
        // Enable is separate from the Active fields: OptionButtonActive shows the option button,
        // while Enable lets it be pressed.
        bar.OnClickOption.Enable = bar.ShowMail.Enable = true;
        bar.Title.Value = I18N.Get("MODESELECT:WORD_SELECT_MONSTER_MODE");
        bar.ShowOnlyMoney(EMoneyType.kMMTicket, EMoneyType.kRedVirir, EMoneyType.kDiamond);
    }
}
