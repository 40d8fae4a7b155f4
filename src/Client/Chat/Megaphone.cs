/*
 * Handles both directions of megaphone messages in the chat window. Announce passes incoming ones
 * to a MegaphonePump, which calls ShowInBar with the next message, or with null when none is left.
 * Outgoing ones are written in the popup and leave through SendMegaphoneChat. Update has to be
 * called repeatedly, because it moves the pump on and decides which buttons are enabled.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Shops;
using static Kiv.Client.Net.KivGameServerManager;

namespace Kiv.Client.Chat;

/// <summary>The chat window's megaphone controls: the popup for writing a message, and the bar that shows other players' messages.</summary>
internal sealed class Megaphone
{
    private const int MegaphoneShelf = 3;

    private readonly ChatVisit _chat;
    private readonly ProxyData_ChatWindow _view;
    private readonly MegaphonePump _bar;

    public Megaphone(ChatVisit chat, ProxyData_ChatWindow view)
    {
        (_chat, _view, _bar) = (chat, view, new MegaphonePump(ShowInBar));
        view.OpenMegaphonePopup.Value = Open;
        view.SendMegaphoneChat.Value = SendMegaphoneChat;
        view.CloseMegaphoneNotification.Value = _bar.Skip;
        view.MegaphoneEmojis.Serve(view.ChatTextInMegaphonePopup);
        view.ChatTextInMegaphonePopup.OnChangeNotify = (_, hasEnded) =>
        {
            // Submitting by key obeys the same condition as the button, which Update keeps
            // current.
            if (ChatEntry.IsSubmitted(hasEnded) && view.SendMegaphoneChat.Enable)
                SendMegaphoneChat();
        };
    }

    private static int Count => DataManager.Inventory.CustomData.MegaphoneItemCount;

    public void Announce(ChatMessage message)
    {
        // A message that arrives while another tab is chosen is dropped, not kept for later.
        if (_chat.Window.Target == ChatTarget_ChatWnd.kChannel)
            _bar.Add(message);
    }

    /// <summary>Hides the bar when the player changes the tab. Back in the channel's tab, only new messages appear.</summary>
    public void HideBar()
    {
        _view.ShowMegaphoneNotification.Value = false;
        // Clears only the waiting messages. The current one keeps its turn in the pump, so a new
        // message may wait until that turn ends.
        if (_chat.Window.Target == ChatTarget_ChatWnd.kChannel)
            _bar.Forget();
    }

    public void Update()
    {
        _bar.Update();
        _view.OpenMegaphonePopup.Enable = !ChatSender.IsBanned;
        _view.RemainingMegaphoneDesc.Value = I18N.Format("CHATTING:WORD_MEGAPHONE_REMAINING", Count);
        // Sending is also enabled with no megaphone left if the host can show a message or open
        // the shop, since the click then leads there. Blank text never enables it.
        _view.SendMegaphoneChat.Enable = !string.IsNullOrWhiteSpace(_view.ChatTextInMegaphonePopup.Value)
            && (Count > 0 || _chat.Host.OpenShop != null || _chat.Host.ShowMessage != null);
    }

    private void Open()
    {
        _view.MegaphonePopup.Show();
        _view.MegaphoneEmojis.IsOpen.Value = false;
        _view.ChatTextInMegaphonePopup.SetFocus?.Invoke();
    }

    private void SendMegaphoneChat()
    {
        // Read first, because the field is emptied before the count is checked.
        var text = _view.ChatTextInMegaphonePopup.Value;
        _view.MegaphonePopup.ClosePopup();
        _view.ChatTextInMegaphonePopup.Value = "";
        // The host's own message takes precedence; without one, the shop is offered.
        if (Count < 1)
        {
            (_chat.Host.ShowMessage ?? OfferShop)();
            return;
        }
        KivGameServerManager.Instance.SendMegaphoneChat(ChatSender.BuildChatMessage(text), static result =>
        {
            if (result != ErrorCode.EC_OK)
                Tell.Box(result);
        });
    }

    private void OfferShop() => SharedOkCancelMessagebox.Instance.Add("", I18N.Get("CHATTING:MSG_NOT_ENOUGH_MEGAPHONE"),
        () => _chat.Host.OpenShop?.Invoke(new StOpenShopData(EShopMode.kShop, ShopTableEnums.ECategory.kGameItem, MegaphoneShelf)));

    private void ShowInBar(ChatMessage? message)
    {
        // The tab may have changed while the message waited, so it is checked again when its turn
        // comes.
        _view.ShowMegaphoneNotification.Value = message != null && _chat.Window.Target == ChatTarget_ChatWnd.kChannel;
        if (message == null)
            return;
        _view.MegaphoneSender.Show(new PlayerCardInfo(message.Nickname, message.Level, message.AuthorPicture()) { Gender = message.Gender });
        _view.ChatTextInMegaphoneNotification.Value = TypedText.WithEmoji(message.ChatText);
        _view.MegaphoneProfileButton.Value = () => _chat.OpenProfile(message.LoginIdSender);
    }
}
