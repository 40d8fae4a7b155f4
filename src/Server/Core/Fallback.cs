namespace Kiv.Server;

/// <summary>
/// Replies to requests that no handler answers. Every request must get its reply, since the client waits for it without a time limit.
/// </summary>
internal static class Fallback
{
    /// <summary>
    /// Returns null if the request expects no reply. The reply names the requested list, so that the client can match the two.
    /// </summary>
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
