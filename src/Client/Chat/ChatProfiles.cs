using Kiv.Client.Reports;
using Kiv.Client.Widgets;
using static Kiv.Client.Net.KivGameServerManager;

namespace Kiv.Client.Chat;

/// <param name="ReportChatMessageList">The line that the player clicked, at <paramref name="ReportIndex"/>, among the lines around
/// it.</param>
public sealed record StMiniProfileOpenParam(string LoginID, IReadOnlyList<StChatMessage> ReportChatMessageList, int ReportIndex);

/// <summary>The screen of a stage that shows a player's small card, with buttons to follow, report or block that player.</summary>
public interface IMiniProfile
{
    void Open(StMiniProfileOpenParam player);
}

/// <summary>Opens the small card of a line's author when the player clicks on the author.</summary>
internal static class ChatProfiles
{
    private const int LinesAround = 10;

    public static void OpenProfile(this ChatVisit chat, ChatMessage message)
    {
        var history = message.TargetWnd == ChatTarget_ChatWnd.kFriend
            ? chat.Friends.Find(message.LoginIdSender)?.Messages ?? []
            : chat.Shared.ChatMessages[(int)message.TargetLog];
        var report = MakeReportChatData([.. history.Where(line => line.TargetWnd == message.TargetWnd)], message);
        chat.Open(report);
    }

    /// <summary>Opens the card of a megaphone message's sender, without lines to report. Does nothing in Monster Mode.</summary>
    public static void OpenProfile(this ChatVisit chat, string loginID)
    {
        if (DataManager.User.ServerData.LastPlayMode.Value != PlayMode.PlayMode_PVE)
            chat.Open(new StMiniProfileOpenParam(loginID, [], -1));
    }

    private static void Open(this ChatVisit chat, StMiniProfileOpenParam player) =>
        chat.Host.Stage.StageImpls.OfType<IMiniProfile>().FirstOrDefault()?.Open(player);

    private static StMiniProfileOpenParam MakeReportChatData(List<ChatMessage> lines, ChatMessage message)
    {
        var place = lines.IndexOf(message);
        var first = Math.Max(0, place - LinesAround);
        var around = place < 0 ? [message] : lines[first..Math.Min(lines.Count, place + LinesAround + 1)];
        return new(message.AuthorId(), [.. around.Select(static line => new StChatMessage(line.AuthorId(), line.ChatText))], Math.Max(0, place - first));
    }
}
