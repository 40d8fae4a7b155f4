using System.Collections;
using Kiv.Client.Events;
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Menus;

namespace Kiv.Client.Social;

// The actions for mails: reading, receiving, refusing and accepting.
public sealed partial class StageImplMail
{
    private void OnClickMailItem(MailScrollItemData row)
    {
        // The list may have been loaded again since the mail was opened, so look for the current row.
        row = _rows.Find(other => other.ContentsItemId == row.ContentsItemId) ?? row;
        // A mail with items stays marked as new until the player has received them.
        if (row is { IsNew: true, RewardCount: 0 })
            MarkRead(row);
        else
            _opened.Add(row.CachedMailInfo.MailID);
        var index = _rows.FindIndex(other => other.ContentsItemId == row.ContentsItemId);
        _detail.Open(row, new PopupImplDetailMail.Actions(Turn(index - 1), Turn(index + 1), () => ReceiveMailItems([row]), () => Refuse(row),
            () => Accept(row.CachedMailInfo), OpenPartnerPage));

        Action? Turn(int place) => _rows.ElementAtOrDefault(place) is { } next ? () => OnClickMailItem(next) : null;
    }

    private void MarkRead(MailScrollItemData row)
    {
        (row.IsNew, row.CachedMailInfo.ReadDate) = (false, 1);
        Model.CustomData.CachedNewLists.Value[_curType].Remove(row.CachedMailInfo.MailID);
        _readMail.Add(row.CachedMailInfo.MailID);
        if (_readMail.Count >= CONST_READ_NETWORKMAILCOUNT)
            ReadMailList();
        _view!.MailItemScrollItemDatas.RefreshVisibleItemViews();
        ShowMarks();
    }

    /// <summary>
    /// Informs the server about the mails that the player has read. The server handles requests in order, so the next list already shows
    /// them as read.
    /// </summary>
    private void ReadMailList()
    {
        if (_readMail.Count == 0)
            return;
        var request = new CSMailRead { mailbox_type = Box };
        request.mail_id_list.AddRange(_readMail);
        _readMail.Clear();
        Server.SendCSSCMailRead(request, reply =>
        {
            if (reply.result == ErrorCode.EC_OK || !IsVisible)
                return;
            if (request.mailbox_type == Box)
                _readMail.UnionWith(request.mail_id_list);
            TellOfFailure();
        });
    }

    private void DeleteRead()
    {
        ReadMailList();
        Server.SendCSSCRemoveReadMail(new CSRemoveReadMail { mailbox_type = Box }, _ =>
        {
            Tell.Line("MAILBOX:MSG_DELETE_READ_SUCCESS", 0.5f, isModal: false);
            RefreshMail();
        });
    }

    private void ReceiveMailItems(IEnumerable<MailScrollItemData> rows)
    {
        var request = new CSMailReceive { mailbox_type = Box };
        request.mail_id_list.AddRange(rows.Select(row => row.CachedMailInfo.MailID));
        // The server sends the words of the others again.
        _readMail.UnionWith(request.mail_id_list.Where(_opened.Remove));
        ReadMailList();
        _view?.ReceiveAllButton.Enable = false;
        // The rewards of a quest can bring a new rank of the pass. Its news must not open behind the windows with the rewards.
        var hold = PopupImplBubblePassRankUp.Hold();
        Server.SendCSSCMailReceive(request, reply =>
        {
            RefreshMail();
            if (reply.result == ErrorCode.EC_OK)
            {
                ShowReceived(reply, 0, hold);
                return;
            }
            hold.Dispose();
            if (reply.result == ErrorCode.EC_CONTENT_MAINTENANCE)
                Tell.Line("COMMON:MSG_INSPECT_CONTENTS", 1.5f);
            else
                TellOfFailure();
        });
    }

    /// <summary>
    /// Shows the received items of each mail in a popup, one after another. At the end, a message says if some items didn't fit. If the player
    /// leaves before, one more popup in the lobby shows what is left.
    /// </summary>
    /// <param name="hold">Disposed after the last popup, even if the player leaves before.</param>
    private void ShowReceived(SCMailReceive reply, int index, IDisposable hold)
    {
        if (IsMyImplEnabled() && reply.done_list.ElementAtOrDefault(index) is { } mail)
        {
            if (mail.item.Count == 0)
                ShowReceived(reply, index + 1, hold);
            else
                new PopupImplCommonReward(mail.item, () => Host.StartRoutine(ShowNext()), I18N.Get("MAILBOX:WORD_RECEIVE_SUCCESS")).Show();
            return;
        }
        hold.Dispose();
        if (!IsMyImplEnabled())
        {
            List<PbAddedItem> left = [.. reply.done_list.Skip(index).SelectMany(static mail => mail.item)];
            // If no popup was shown yet, a line of text has told the player everything.
            if (index > 0 && left.Count > 0)
                GameStageLobby.Instance.ShowLater(new(left, title: I18N.Get("MAILBOX:WORD_RECEIVE_SUCCESS")));
        }
        else if (reply.done_list.Count == 0 || reply.postpone_list.Count > 0)
            Tell.Box(reply.done_list.Count == 0 ? "MAILBOX:MSG_RECEIVE_FAIL_NO_SPACE" : "MAILBOX:MSG_RECEIVE_FAIL_PLEASE_CHECK");

        IEnumerator ShowNext()
        {
            yield return null;
            ShowReceived(reply, index + 1, hold);
        }
    }

    private void Refuse(MailScrollItemData row) => SharedOkCancelMessagebox.Instance.Add(
        "", I18N.Format("GIFT:MSG_POPUP_CONFIRM_DENY_REQUEST", TypedText.Plain(row.FromText)), () => CloseRequest(row.CachedMailInfo.MailID));

    /// <summary>Opens the shop, which sends the present. The wish is closed after that.</summary>
    private void Accept(MailInfo wish)
    {
        if (Stage is GameStageLobby && ShopTable.GetTableRow(wish.RequestedShopID) == null)
        {
            Tell.Line("EC_MAILBOX_INVALID_TYPE");
            return;
        }
        Close();
        if (Stage is not GameStageLobby lobby)
            return;
        lobby.Shops.OpenShop(new StOpenShopData(EShopMode.kPresentShop, (ShopTableEnums.ECategory)1)
        {
            Command = new BaseShopCommand(EShopCommandType.kPresentPopup, [wish.RequestedShopID], wish.FromOpenID, wish),
        });
    }

    /// <summary>Closes a wish after the player has refused it or has sent the present.</summary>
    public void CloseRequest(long mailID)
    {
        Server.SendCSSCAnswerPester(new CSAnswerPester { mail_id = (int)mailID }, reply =>
        {
            if (reply.result is ErrorCode.EC_OK or ErrorCode.EC_INVALID_MAIL)
                Model.OnRemoveMail(EMailType.kRequested, mailID);
            else
                Tell.Line(reply.result);
            _detail.Unload();
            RefreshMail();
        });
    }

    private void OpenPartnerPage()
    {
        if (Stage is not GameStageLobby lobby)
        {
            Tell.Line("MM:MSG_CANNOT_USE_SHORTCUT");
            return;
        }
        Close();
        lobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenMyProfilePartner);
    }
}
