/*
 * Fills the chat tab from the account's data and sends edits to the server. Quick messages and
 * refusals share BindPhrases and differ only in their rows, their data and the request passed as
 * save. The labels follow the data by subscription and not the reply, so an edited text appears
 * once the data itself changes. Blocked players have a popup of their own, which is handed the
 * action for opening a profile because that must also close the settings.
 */
using Kiv.Client.Profile;
using Kiv.Client.Social;
using Kiv.Client.Widgets;
using Kiv.Tables.Config;
using R3;

namespace Kiv.Client.Settings;

// The tab for the chat: quick messages, messages for refusing invitations, and blocked players.
public sealed partial class StageImplPreferences
{
    public const int MAX_MACRO_LENGTH = 30;

    private static PreferencesData.CustomDataDef Phrases => DataManager.Preferences.CustomData;

    private void BindChatting()
    {
        BindPhrases(_view.Macros, Phrases.ChatMacro, (number, text, done) =>
            Server.SendCSSCSetChatMacro(new() { chat_macro = new() { idx = number, text = text } }, reply => done(reply.result)));
        BindPhrases(_view.Refusals, Phrases.RefusalMessages, (number, text, done) =>
            Server.SendCSSCSetInviteRefuseMsg(new() { idx = number, refuse_message = text }, reply => done(reply.result)));
        _view.OpenIgnoreUserListPopup.Value = () => _life.Own(new BlockedUserListPopup()).Open(OpenBlockedProfile);
    }

    /// <summary>
    /// Rows count from 0 and messages from 1, so row 0 shows and saves message 1. A message missing
    /// from the list shows as empty text.
    /// </summary>
    private void BindPhrases(ProxyData_Preferences.Phrase[] rows, DataField<SortedList<int, string>> texts, Action<int, string, Action<ErrorCode>> save)
    {
        foreach (var (index, row) in rows.Index())
        {
            _life.Add(texts.Subscribe(known => row.Label.Value = known.GetValueOrDefault(index + 1, "")));
            row.Button.Value = () =>
            {
                var editor = _life.Own(new PopupImplTextEdit());
                editor.Open("SETTINGS:WORD_SETTING_QUICKCHAT", row.Label.Value ?? "", MAX_MACRO_LENGTH, minLength: 1, checksWords: false,
                    onOk: text => save(index + 1, text, result =>
                {
                    // The editor stays until the server has answered, so that the player can go on
                    // editing a refused text.
                    if (Tell.Succeeded(result, 1.5f))
                        editor.Unload();
                    else
                        editor.Resume();
                }));
            };
        }
    }

    private void OpenBlockedProfile(string loginID)
    {
        Close();
        Stage.OpenProfileOrCard(loginID, "");
    }

    private sealed class BlockedUserListPopup() : OwningPopup(UISlotType.kPreference_BlockedUsersPopup)
    {
        public void Open(Action<string> openProfile)
        {
            var view = Open<ProxyData_BlockedUsers>();
            view.CloseIgnoreUserListPopup.Value = Unload;
            view.IgnoreUserLimitMessage.Value = I18N.Format("CHATTING:MSG_BLACKLIST_MAX", ConfigGlobalTable.GetInt("Chat:UserIgnoreLimit"));
            UpdateIgnoreList();
            // The known list is already on screen. The server is asked only if the stored time
            // lies before now, and its reply draws the list again.
            if (Phrases.LastRequestTimeForChatBlacklist < ServerTime.UtcNow.ToTimestamp())
                Server.SendCSSCGetIgnoreUserList(new(), Life.Guard<SCGetIgnoreList>(_ => UpdateIgnoreList()));

            void UpdateIgnoreList()
            {
                // Reads the shared data and not the reply, so the data must be up to date before
                // this runs.
                var blocked = DataManager.Preferences.ServerData.ChatUserBlacklist.Value.Values;
                view.ActvieNoFriend.Value = blocked.Count == 0;
                view.IgnoreItemDataListItemDatas.SetValueExtension(
                    [.. blocked.Select(player => new IgnoreUserScrollItemData(player) { OpenProfile = openProfile, ClearIgnoreUser = Unblock })],
                    new(KeepPosition: true));
            }

            void Unblock(string loginID) => Server.SendCSSCClearIgnoreUser(new() { target_open_id = loginID }, Life.Guard<SCClearIgnoreUser>(reply =>
            {
                if (reply.result == ErrorCode.EC_OK)
                    UpdateIgnoreList();
                else
                    Tell.Box(reply.result);
            }));
        }
    }
}
