namespace Kiv.Client.Chat;

/// <summary>
/// The view of an input field with its buttons, in the window and below the small log: <c>use UI/Chat/Parts/input</c>.
/// <see cref="ChatEntry"/> contains its code.
/// </summary>
public sealed class ChatInput
{
    public readonly ProxyData.InputField ChatText = new();
    public readonly ProxyData.ButtonField SendChat = new(), TranslateSpeech = new(), OpenMacroList = new();
    public readonly ProxyData.BoolField ChatBlockActive = new(), ShowMacroButton = new(), ShowReceivers = new();
    public readonly ProxyData.StringField ChatTextLabelText = new(), SendChatLabelText = new(), Receivers = new();
    public readonly EmojiPicker Emojis = new();
}
