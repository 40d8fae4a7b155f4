using Kiv.Tables.Economy;

namespace Kiv.Client.Widgets;

/// <summary>Shorthands for messages, by text key: a line disappears by itself, a box waits for OK.</summary>
internal static class Tell
{
    public static void Line(string key, float seconds = 1, bool isModal = true) => Shared1LineMessagePopup.Instance.AddTask(I18N.Get(key), seconds, isModal);

    public static void Line(ErrorCode code, float seconds = 1, bool isModal = true) => Words(code.ConvertToI18N(), seconds, isModal);

    /// <summary>Whether the request succeeded; if not, a line says why.</summary>
    public static bool Succeeded(ErrorCode result, float seconds = 1, bool isModal = true)
    {
        if (result != ErrorCode.EC_OK)
            Line(result, seconds, isModal);
        return result == ErrorCode.EC_OK;
    }

    /// <summary>A line whose text is already translated.</summary>
    public static void Words(string text, float seconds = 1, bool isModal = true) => Shared1LineMessagePopup.Instance.AddTask(text, seconds, isModal);

    public static void Box(string key) => SharedOkMessageBox.Instance.Add(I18N.Get(key));

    public static void Box(ErrorCode code) => SharedOkMessageBox.Instance.Add(code.ConvertToI18N());

    /// <summary>Says that the gems aren't enough, and asks whether to go and buy some. The title is a key, or empty.</summary>
    /// <param name="openShop">Null where no shop can be reached.</param>
    public static void LackOfGems(Action? openShop, string titleKey = "SETTINGS:WORD_SETTING_ALARM")
    {
        if (openShop == null)
            Box(ErrorCode.EC_SHOP_NOT_ENOUGH_DIAMOND);
        else
            SharedOkCancelMessagebox.Instance.Add(titleKey == "" ? "" : I18N.Get(titleKey), I18N.Get("COMMON:MSG_NOT_ENOUGH_DIAMOND"), openShop);
    }

    public static void LackOfCredit() => Line("REPORT:MSG_CONTENT_RESTRICTED_BY_CREDIT");

    public static void Lock(GameMode mode) => PopupImplLockedContent.Instance.ShowContentsLockPopup(ContentsUnlockTable.EContentType.kGameMode, (int)mode);

    public static void Lock(EUnlockIdForContents feature) =>
        PopupImplLockedContent.Instance.ShowContentsLockPopup(ContentsUnlockTable.EContentType.kContents, (int)feature);
}
