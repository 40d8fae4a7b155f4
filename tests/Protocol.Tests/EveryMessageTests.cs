/*
 * Puts the protocol's message classes through MessageFormat with the help of reflection, so a new
 * message is tested without a line of its own here. The first test ties the numbers in MessageType
 * to the classes in the assembly, in both directions. The others write, read and write again, with
 * empty messages, with messages from Filled, and with content that the classes don't know.
 */
using System.Collections;
using System.Reflection;
using System.Text.Json;
using ProtoBuf;
using Xunit;

namespace Kiv.Protocol.Tests;

public class EveryMessageTests
{
    /// <summary>
    /// Numbers up to 15 are left out, because a type among them may have a name but no class.
    /// </summary>
    private static readonly MessageType[] GameMessages = [.. Enum.GetValues<MessageType>().Where(type => (int)type > 15)];

    [Fact]
    public void Every_type_has_its_class_and_every_class_its_type()
    {
        Assert.DoesNotContain(GameMessages, type => MessageTable.GetType(type) == null);
        var classes = typeof(MessageTable).Assembly.GetExportedTypes()
            .Where(type => !type.IsNested && type.IsDefined(typeof(ProtoContractAttribute)) && (type.Name.StartsWith("CS") || type.Name.StartsWith("SC")))
            .Where(type => !type.IsEnum);
        // Except leaves the classes that no number leads to, such as a message that was added
        // without an entry in the table.
        Assert.Empty(classes.Except(GameMessages.Select(type => MessageTable.GetType(type)!)));
    }

    [Fact]
    public void Every_message_comes_back_as_it_was_sent()
    {
        foreach (var type in GameMessages.Select(type => MessageTable.GetType(type)!))
        {
            AssertComesBack(Activator.CreateInstance(type)!);
            AssertComesBack(Filled(type, seed: 1));
        }
    }

    [Fact]
    public void Unknown_fields_and_enum_values_are_passed_on()
    {
        // Field 99 with the value 5. No message has this field, and no result code is 999999.
        byte[] sent = [0x98, 0x06, 0x05];
        foreach (var type in GameMessages.Select(type => MessageTable.GetType(type)!))
        {
            var empty = MessageFormat.Write(Activator.CreateInstance(type)!);
            // The unknown field is put behind the known ones, and must come out again in the same
            // place.
            var read = MessageFormat.Read(type, (byte[])[.. empty, .. sent]);
            Assert.Equal([.. empty, .. sent], MessageFormat.Write(read));
        }
        var reply = MessageFormat.Read<SCMatchChange>([0x08, 0xBF, 0x84, 0x3D]);
        Assert.Equal(999_999, (int)reply.result);
        // Only the first four bytes count here, so whatever else the reply writes after its result
        // doesn't matter.
        Assert.Equal([0x08, 0xBF, 0x84, 0x3D], MessageFormat.Write(reply)[..4]);
    }

    private static void AssertComesBack(object message)
    {
        var body = MessageFormat.Write(message);
        var read = MessageFormat.Read(message.GetType(), body);
        Assert.Equal(body, MessageFormat.Write(read));
        // Equal bytes aren't enough: a field that Write leaves out would be missing from both. The
        // JSON text shows such a loss, since it's made from the objects.
        Assert.Equal(JsonSerializer.Serialize(message, message.GetType()), JsonSerializer.Serialize(read, message.GetType()));
    }

    /// <summary>Creates a message in which every field, also in nested records, has a value other than the default.</summary>
    private static object Filled(Type type, int seed)
    {
        // GetValues sorts by unsigned value, so a member of -1 comes last and is the one chosen
        // here.
        if (type.IsEnum)
            return Enum.GetValues(type) is { Length: > 1 } values ? values.GetValue(values.Length - 1)! : Enum.GetValues(type).GetValue(0)!;
        if (type == typeof(string))
            return $"텍스트 {seed}";
        if (type == typeof(bool))
            return true;
        if (type == typeof(byte[]))
            return new byte[] { 0, (byte)seed, 255 };
        // For seed 1, a float becomes -1.5, an unsigned number 2147483646 and a signed one -1.
        // ChangeType would throw if it had to turn -1 into an unsigned type.
        if (type.IsPrimitive)
            return Convert.ChangeType(type == typeof(float) ? -seed - 0.5 : type.Name.StartsWith('U') ? int.MaxValue - seed : -seed, type);
        var message = Activator.CreateInstance(type)!;
        foreach (var field in type.GetProperties().Where(property => property.IsDefined(typeof(ProtoMemberAttribute))))
        {
            // Neighbouring fields get different seeds, so numbers or texts that change places are
            // noticed.
            seed++;
            // Arrays are lists to .NET too, but a byte array is a single value and gets set as a
            // whole below.
            if (typeof(IList).IsAssignableFrom(field.PropertyType) && !field.PropertyType.IsArray)
            {
                // The list is filled in place, so a new message must already hold one. Two
                // different elements show whether their order is kept.
                var list = (IList)field.GetValue(message)!;
                var element = field.PropertyType.GetGenericArguments()[0];
                list.Add(Filled(element, seed));
                list.Add(Filled(element, seed + 1));
            }
            else
            {
                field.SetValue(message, Filled(field.PropertyType, seed));
            }
        }
        return message;
    }
}
