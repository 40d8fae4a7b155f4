namespace Kiv.Client.Widgets;

/// <summary>Shows the player a message with a title. The back key counts as OK.</summary>
public sealed class SharedTitledOkMessageBox()
    : StackedMessageBox<SharedTitledOkMessageBox, ProxyData_OK1ButtonMessageBox>(UISlotType.kGlobal_Ok1ButtonMessageBox)
{
    public void Add(string title, string message, Action? onOkButtonClicked = null) =>
        PushNotice((box, confirm) =>
        {
            (box.Title.Value, box.HasTitle.Value) = (title, !string.IsNullOrEmpty(title));
            (box.Message.Value, box.Confirm.Value) = (message, confirm);
        }, onOkButtonClicked);
}

public sealed class ProxyData_OK1ButtonMessageBox : ProxyData
{
    public readonly StringField Title = new(), Message = new();
    public readonly ButtonField Confirm = new();
    public readonly BoolField HasTitle = new();

    /// <summary>For callers that show the slot themselves. The OK button hides the slot again.</summary>
    public void SetContents(string title, string? message, Action? okAction)
    {
        KivUIs.Instance.UpdateProxyAndControls(this);
        (Title.Value, HasTitle.Value) = (title, !string.IsNullOrEmpty(title));
        Message.Value = message ?? "";
        Confirm.Value = () =>
        {
            KivUIs.Instance.InactivateSlot(this);
            okAction?.Invoke();
        };
    }
}
