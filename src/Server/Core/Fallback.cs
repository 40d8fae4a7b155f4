using System.Text.RegularExpressions;

namespace Kiv.Server;

/// <summary>The replies that no handler writes. A client waits for ever for each reply, so every request must get one.</summary>
internal static partial class Fallback
{
    /// <summary>For a request without a handler: an empty answer to a query, an error to an action.</summary>
    public static object? Answer(Call call, MessageType type, object request)
    {
        Refusal.Unless(call.Client.IsLoggedIn, EC_USER_NO_EXIST);
        Refusal.Unless(Query().IsMatch(type.ToString()), EC_SERVER_ERROR);
        if (Reply(type, request, EC_OK) is not { } reply)
            return null;
        // A time of refresh that has passed would make the client ask again every second.
        SetTime(reply, "now_ts", call.Now);
        SetTime(reply, "next_refresh_ts", call.Calendar.Day.End);
        return reply;
    }

    /// <summary>Null when the request has no reply. It repeats which list was asked for, since the client pairs them by that.</summary>
    public static object? Reply(MessageType type, object? request, ErrorCode result)
    {
        if (MessageTable.GetReply(type) is not { } replyType)
            return null;
        var reply = Replies.Create(MessageTable.GetType(replyType)!, result);
        foreach (var field in request?.GetType().GetProperties() ?? [])
            if (field.PropertyType.IsEnum && reply.GetType().GetProperty(field.Name) is { } echo && echo.PropertyType == field.PropertyType)
                echo.SetValue(reply, field.GetValue(request));
        return reply;
    }

    private static void SetTime(object reply, string name, long time)
    {
        if (reply.GetType().GetProperty(name) is { } field)
            field.SetValue(reply, Convert.ChangeType(time, field.PropertyType));
    }

    [GeneratedRegex("^cs_(show_|check_(?!secondary)|rolling_notice|user_status|prev_top_ladder|friends_social|shop_(menu|banner))"
        + "|(?<!change|init)_(list|info|data|show|history|ranking|schedule|notifications|members|articles)$")]
    private static partial Regex Query();
}
