/*
 * Checks whether a line may go out, builds the message from the player's own data and picks the
 * server call by target and chat mode. ChatEntry uses IsUsable and HasTurn to enable its controls,
 * and Send tests them again before it uses up a turn.
 */
using Kiv.Client.Developer;
using static Kiv.Client.Net.KivGameServerManager;
using static Kiv.Client.Net.KivGameServerManager.ChatTarget_ChatWnd;

namespace Kiv.Client.Chat;

/// <summary>Sends the player's lines. A line appears in the chat only when the server sends it back.</summary>
internal sealed class ChatSender(ChatVisit chat)
{
    public static bool IsBanned => DataManager.User.IsChatBanned();

    /// <summary>False while the player writes too fast and the server would drop the next line.</summary>
    public bool HasTurn => chat.Shared.Pace.HasTurn(Uptime.ElapsedSeconds, spare: 1);

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    /// <summary>
    /// Cuts the text to the permitted length; the Math.Min keeps the range valid for shorter text.
    /// Without a memo, the voice fields are "" and 0.
    /// </summary>
    public static ChatMessage BuildChatMessage(string text, VoiceMemo? memo = null, int fixedMacroId = -1)
    {
        var me = DataManager.User.ServerData;
        return new ChatMessage
        {
            LoginIdSender = me.LoginID,
            LoginIdReceiver = me.LoginID,
            Nickname = me.Nickname,
            ChatText = text[..Math.Min(text.Length, ChatPrefs.MaxCharactersInputChatText)],
            Gender = me.Gender,
            Level = me.Level,
            ProfileImageUrl = me.ProfileUrl,
            UploadedImageUrl = me.UploadedPictureUrl,
            ProfileImageIdx = me.ProfileImageIndex,
            ProfileBorderIdx = me.ProfileBorderImageIndex,
            FixedMacroId = fixedMacroId,
            VoiceFileId = memo?.FileId ?? "",
            VoiceFileLengthInSec = memo?.Seconds ?? 0,
        };
    }

    /// <summary>Whether anybody would receive a line that is sent to this target now.</summary>
    public bool IsUsable(ChatTarget_ChatWnd target) => target switch
    {
        kParty => chat.Mode is EChatMode.kParty or EChatMode.kMatchroom,
        kMatchroom => chat.Mode is EChatMode.kMatchroom or EChatMode.kPlaza,
        kFriend => chat.Friends.Focused is { IsOnline: true },
        _ => true,
    };

    /// <summary>Sends the line. Returns false if it can't be sent now.</summary>
    public bool Send(ChatTarget_ChatWnd target, string text, VoiceMemo? memo = null, int fixedMacroId = -1)
    {
        // Commands come before the checks below, so a ban, the pace or an unusable tab doesn't
        // stop them.
        if (DeveloperView.Instance.IsOpen && text.StartsWith('/'))
        {
            Server.SendCheatMessage(text);
            return true;
        }
        if (IsBanned || string.IsNullOrWhiteSpace(text) || !IsUsable(target) || !HasTurn)
            return false;
        // Takes the turn only after all checks have passed, so a refused line costs nothing.
        chat.Shared.Pace.TakeTurn(Uptime.ElapsedSeconds);
        var message = BuildChatMessage(text, memo, fixedMacroId);
        switch (target)
        {
            case kChannel:
                Server.SendChannelChat(message);
                // Only channel chat has this extra wait. ChatEntry reads it to disable the button;
                // Send itself doesn't test it.
                chat.Shared.InputCooltime.Start(ChatPrefs.InputCooltimeChannelChat);
                break;
            case kParty:
                // In a matchroom, the party tab reaches the team instead of the party.
                _ = chat.Mode == EChatMode.kMatchroom ? Server.SendMatchroomTeamChat(message) : Server.SendPartyChat(message);
                break;
            case kMatchroom:
                // The matchroom tab serves the plaza as well, and ChatIntake files plaza lines
                // under the same tab.
                _ = chat.Mode == EChatMode.kPlaza ? Server.SendPlazaChat(message) : Server.SendMatchroomChat(message);
                break;
            case kFriend:
                chat.Friends.SendFriendChat(message);
                break;
        }
        // Means that the line was handed over, not that it arrived, since the results of the
        // server calls are dropped. ChatEntry empties its field on true.
        return true;
    }
}
