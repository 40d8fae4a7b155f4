using Kiv.Tables;
using Kiv.Tables.Economy;
using Kiv.Tables.Items;

namespace Kiv.Client.Widgets;

/// <summary>
/// Short ways to show messages by the key of their text. A line disappears by itself. A box stays until the player presses OK.
/// </summary>
internal static class Tell
{
    public static void Line(string key, float seconds = 1, bool isModal = true) => Shared1LineMessagePopup.Instance.AddTask(I18N.Get(key), seconds, isModal);

    public static void Line(ErrorCode code, float seconds = 1, bool isModal = true) => Words(code.ConvertToI18N(), seconds, isModal);

    /// <summary>Returns whether the request succeeded. If it failed, a line of text shows the reason.</summary>
    public static bool Succeeded(ErrorCode result, float seconds = 1, bool isModal = true)
    {
        if (result != ErrorCode.EC_OK)
            Line(result, seconds, isModal);
        return result == ErrorCode.EC_OK;
    }

    /// <summary>Shows a line of text that is already translated.</summary>
    public static void Words(string text, float seconds = 1, bool isModal = true) => Shared1LineMessagePopup.Instance.AddTask(text, seconds, isModal);

    /// <summary>Names the gift of a guide or a lesson, if no window shows it. The line covers nothing, so it can appear at any time.</summary>
    public static void Received(PbItem item, string key = "COMMON:MSG_WELCOME_GIFT")
    {
        if (ItemTable.GetTableRow(item.item_id) is { } row)
            Words(I18N.Format(key, LateAnswers.NameOf(row, item.count_delta)), 1.5f, isModal: false);
    }

    public static void Box(string key) => SharedOkMessageBox.Instance.Add(I18N.Get(key));

    public static void Box(ErrorCode code) => SharedOkMessageBox.Instance.Add(code.ConvertToI18N());

    /// <summary>Reports that the player has too few gems, and offers to open the shop. The title is the key of a text, or empty.</summary>
    /// <param name="openShop">Null if the player can't reach the shop from here.</param>
    public static void LackOfGems(Action? openShop, string titleKey = "SETTINGS:WORD_SETTING_ALARM")
    {
        if (openShop == null)
            Box(ErrorCode.EC_SHOP_NOT_ENOUGH_DIAMOND);
        else
            SharedOkCancelMessagebox.Instance.Add(titleKey == "" ? "" : I18N.Get(titleKey), I18N.Get("COMMON:MSG_NOT_ENOUGH_DIAMOND"), openShop);
    }

    /// <summary>Says which money is missing and how much of it, and offers to get more. Nobody sells dust, so a line tells how to make it.</summary>
    /// <param name="getMore">Opens the place that sells this money. Null if the player can't reach it from here.</param>
    public static void Lack(EMoneyType money, long missing, Action? getMore)
    {
        var reason = money.ToShortage().ConvertToI18N();
        var number = I18N.Format("COMMON:WORD_PIECE_NOT_ENOUGH", missing);
        var source = money switch
        {
            EMoneyType.kCorePowder => "HELP:CORES_3_TEXT",
            EMoneyType.kCharacterPowder or EMoneyType.kSuperSkillPowder or EMoneyType.kPetPowder => "TIP:MSG_GROW_03",
            _ => null,
        };
        if (source != null)
            SharedOkMessageBox.Instance.Add($"{reason}\n{number}\n\n{I18N.Get(source)}");
        else if (getMore == null)
            SharedOkMessageBox.Instance.Add($"{reason}\n{number}");
        else
            SharedOkCancelMessagebox.Instance.Add("", reason, getMore, optionalParam: new()
            {
                ActiveAdditionalMessage = true, AdditionalMessage = number, ConfirmButtonString = I18N.Get("SHOP:WORD_GET_MORE"),
            });
    }

    public static void LackOfCredit() => Line("REPORT:MSG_CONTENT_RESTRICTED_BY_CREDIT");

    public static void Lock(GameMode mode) => PopupImplLockedContent.Instance.ShowContentsLockPopup(ContentsUnlockTable.EContentType.kGameMode, (int)mode);

    public static void Lock(EUnlockIdForContents feature) =>
        PopupImplLockedContent.Instance.ShowContentsLockPopup(ContentsUnlockTable.EContentType.kContents, (int)feature);
}
