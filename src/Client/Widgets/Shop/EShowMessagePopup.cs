namespace Kiv.Client.Widgets.Shop;

/// <summary>Which outcomes of a payment the player is told.</summary>
public enum EShowMessagePopup { kAll, kSuccess, kFail }

public static class EShowMessagePopupExtenstion
{
    public static bool IsShowSuccessMessage(this EShowMessagePopup shown) => shown is EShowMessagePopup.kAll or EShowMessagePopup.kSuccess;

    public static bool IsShowFailMessage(this EShowMessagePopup shown) => shown is EShowMessagePopup.kAll or EShowMessagePopup.kFail;
}
