using System.Reflection;

namespace Kiv.Client.Net;

/// <summary>
/// Marks a method of a server manager that receives every message of one type, including replies, before all other listeners. Its
/// parameters are the message, or the session id and the message.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class PacketBindAttribute(MessageType messageType) : Attribute
{
    public MessageType MessageType => messageType;

    public static Dictionary<MessageType, MethodInfo> LookupMethods(object target)
    {
        var methods = new Dictionary<MessageType, MethodInfo>();
        foreach (var method in target.GetType().GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
        {
            if (method.GetCustomAttribute<PacketBindAttribute>() is not { MessageType: var type })
                continue;
            if (method.GetParameters().LastOrDefault()?.ParameterType != MessageTable.GetType(type))
                throw new InvalidProgramException($"Unable to reach receiver class of OnPacketReceived({type})");
            if (!methods.TryAdd(type, method))
                throw new InvalidProgramException($"{type} is duplicated on PacketBind usage");
        }
        return methods;
    }
}
