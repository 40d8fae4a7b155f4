/*
 * Hands each text and its optional action to the inherited stack, whose messages all share one
 * view.
 */
namespace Kiv.Client.Widgets;

/// <summary>Shows the player a message. The back key counts as OK.</summary>
public sealed class SharedOkMessageBox() : StackedMessageBox<SharedOkMessageBox, ProxyData_OKMessageBox>(UISlotType.kGlobal_OkMessageBox)
{
    /// <summary>
    /// The lambda runs again when a newer message closes, so it must set every field that the other
    /// one overwrote.
    /// </summary>
    public void Add(string message, Action? onOkButtonClicked = null) =>
        PushNotice((box, confirm) => (box.Message.Value, box.Confirm.Value) = (message, confirm), onOkButtonClicked);
}

public sealed class ProxyData_OKMessageBox : ProxyData
{
    public readonly StringField Message = new(), ButtonLabel = new();
    public readonly ButtonField Confirm = new();
}
