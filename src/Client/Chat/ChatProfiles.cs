using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Widgets.Boxes;
using Kiv.Client.Widgets.Parts;
using Kiv.Protocol;
using Kiv.Tables.Texts;
using static Kiv.Client.Net.KivGameServerManager;

namespace Kiv.Client.Chat;

/// <param name="ReportChatMessageList">The line that was clicked, at <paramref name="ReportIndex"/>, among those around it.</param>
public sealed record StMiniProfileOpenParam(string LoginID, IReadOnlyList<(string OpenId, string Message)> ReportChatMessageList, int ReportIndex);

/// <summary>The screen of a stage that shows a player's small card, from which he is followed, reported or blocked.</summary>
public interface IMiniProfile
{
    void Open(StMiniProfileOpenParam player);
}

/// <summary>What a click on the author of a line leads to.</summary>
internal static class ChatProfiles
{
    private const int LinesAround = 10;

    public static void OpenProfile(this ChatVisit chat, ChatMessage message)
    {
        var history = message.TargetWnd == ChatTarget_ChatWnd.kFriend
            ? chat.Friends.Find(message.LoginIdSender)?.Messages ?? []
            : chat.Shared.ChatMessages[(int)message.TargetLog];
        if (chat.Host.Stage.StageImpls.OfType<IMiniProfile>().FirstOrDefault() is { } card)
            card.Open(MakeReportChatData([.. history.Where(line => line.TargetWnd == message.TargetWnd)], message));
        else if (!DataManager.User.IsMe(message.AuthorId()))
            OfferToBlock(message);
    }

    private static StMiniProfileOpenParam MakeReportChatData(List<ChatMessage> lines, ChatMessage message)
    {
        var place = lines.IndexOf(message);
        var first = Math.Max(0, place - LinesAround);
        var around = place < 0 ? [message] : lines[first..Math.Min(lines.Count, place + LinesAround + 1)];
        return new(message.AuthorId(), [.. around.Select(static line => (line.AuthorId(), line.ChatText))], Math.Max(0, place - first));
    }

    private static void OfferToBlock(ChatMessage message) => SharedOkCancelMessagebox.Instance.Add(
        I18N.Get("CHATTING:WORD_BLOCK"), I18N.Format("CHATTING:MSG_BLOCK_PLAYER", TypedText.Plain(message.Nickname)),
        () => KivGameServerManager.Instance.SendCSSCSetIgnoreUser(new CSSetIgnoreUser { target_open_id = message.AuthorId() }, null));
}
