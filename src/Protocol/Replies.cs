using System.Collections.Concurrent;
using System.Reflection;
using ProtoBuf;

namespace Kiv.Protocol;

/// <summary>Handles replies without knowing their class.</summary>
public static class Replies
{
    private static readonly ConcurrentDictionary<Type, PropertyInfo?> ResultFields = new();

    /// <summary>Returns the result code of a reply; EC_OK if the message has none.</summary>
    public static ErrorCode ResultOf(object reply) => (ErrorCode)Convert.ToInt32(ResultField(reply.GetType())?.GetValue(reply));

    /// <summary>Creates a reply that has only a result. Its lists are empty, and required fields have the smallest valid value.</summary>
    public static object Create(Type replyClass, ErrorCode result)
    {
        var reply = CreateEmpty(replyClass);
        if (ResultField(replyClass) is { } field)
            field.SetValue(reply, result);
        return reply;
    }

    private static object CreateEmpty(Type messageClass)
    {
        var message = Activator.CreateInstance(messageClass)!;
        foreach (var field in messageClass.GetProperties())
            if (field.GetCustomAttribute<ProtoMemberAttribute>() is { IsRequired: true } && EmptyValue(field.PropertyType) is { } value)
                field.SetValue(message, value);
        return message;
    }

    private static object? EmptyValue(Type type)
    {
        if (type.IsEnum)
            return Enum.GetValues(type).GetValue(0);
        if (type.IsValueType)
            return null;
        if (type == typeof(string))
            return "";
        return type == typeof(byte[]) ? Array.Empty<byte>() : CreateEmpty(type);
    }

    private static PropertyInfo? ResultField(Type messageClass) => ResultFields.GetOrAdd(messageClass, static type =>
        Array.Find(type.GetProperties(), field => field.PropertyType == typeof(ErrorCode)));
}
