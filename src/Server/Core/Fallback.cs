namespace Kiv.Server;

/// <summary>The replies that no handler writes. A client waits for ever for each reply, so every request must get one.</summary>
internal static class Fallback
{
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
}
