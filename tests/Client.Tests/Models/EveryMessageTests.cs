/*
 * Sweeps the requests and pushes of the game server manager, so that a newly added one is tested
 * without being listed. AskEach is a lazy iterator: it sends one request, hands it over while its
 * reply is still outstanding, and goes on only when the test asks for the next. In between, the
 * test replies, refuses or closes the session, then checks _answers. Make and Fill build the
 * messages by reflection, and Snapshot turns the models into text, so that two states can be
 * compared.
 */
using System.Collections;
using System.Linq.Expressions;
using System.Reflection;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Protocol;
using ProtoBuf;
using Xunit;

namespace Kiv.Client.Tests.Models;

/// <summary>Tests rules for all requests and pushes of the features. Reflection finds them.</summary>
public sealed class EveryMessageTests : ScriptedServerTest
{
    private const BindingFlags AnyField = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    // Even a refusal may change the model with these replies: they contain balances, or the model stores the refusal itself.
    private static readonly Type[] Telling =
    [
        typeof(SCShopBuy), typeof(SCClubChangeInfo), typeof(SCChatResult), typeof(SCSendFlower), typeof(SCMatchInvite), typeof(SCRecommendUserList),
        typeof(SCGetUserSettingInfo), typeof(SCTreasureIslandEnter), typeof(SCProfileChange),
    ];

    /// <summary>
    /// Counts callbacks of the current request. AskEach sets it to zero just before sending, so a
    /// test has to read it before it moves the iterator on.
    /// </summary>
    private int _answers;

    /// <summary>
    /// Null gives the bare reply, the numbers fill every field. With -1, unsigned fields get
    /// 4294967295, which also tries the upper end of their range.
    /// </summary>
    [Theory]
    [InlineData(null)]
    [InlineData(987_654)]
    [InlineData(-1)]
    [InlineData(1)]
    public void A_bare_reply_and_one_full_of_unknown_ids_are_taken_and_answered_once(int? number)
    {
        foreach (var (method, reply) in AskEach())
        {
            Say(Make(reply, number, ErrorCode.EC_OK));
            Assert.True(_answers == (HasCallback(method) ? 1 : 0), $"{method.Name} answered {_answers} times");
        }
        // Pushes have no caller to answer, so it is enough that dispatching them does not throw.
        foreach (var push in Pushes())
            Facade.Dispatch(Make(push, number, ErrorCode.EC_OK));
    }

    [Fact]
    public void A_refusal_changes_no_model_and_is_answered()
    {
        foreach (var (method, reply) in AskEach().Where(asked => asked.Reply.GetProperty("result") != null))
        {
            // Taken after the request went out, so that only changes made by the refusal count,
            // not those made by sending.
            var before = Snapshot();
            Say(Make(reply, 1, ErrorCode.EC_SERVER_ERROR));
            Assert.True(_answers == (HasCallback(method) ? 1 : 0), $"{method.Name} answered {_answers} times");
            Assert.True(Telling.Contains(reply) || before == Snapshot(), $"{method.Name} changed a model");
        }
    }

    [Fact]
    public void A_closed_session_answers_every_caller()
    {
        foreach (var (method, _) in AskEach())
        {
            Facade.CloseSession(ESessionEventType.kClosedByServer);
            Assert.True(_answers == (HasCallback(method) ? 1 : 0), $"{method.Name} answered {_answers} times");
            // The closed session cannot carry the next request, so a new one is needed before the
            // iterator resumes.
            Connect();
        }
    }

    [Fact]
    public void A_new_session_leaves_nothing_of_the_account_before()
    {
        var fresh = Snapshot();
        foreach (var (_, reply) in AskEach())
            Say(Make(reply, 1, ErrorCode.EC_OK));
        foreach (var push in Pushes())
            Facade.Dispatch(Make(push, 1, ErrorCode.EC_OK));
        // Without this check the test would also pass if the replies and pushes had changed
        // nothing.
        Assert.NotEqual(fresh, Snapshot());
        Facade.CloseSession(ESessionEventType.kClosedByServer);
        Connect();
        Assert.Equal(fresh, Snapshot());
    }

    private static IEnumerable<Type> Pushes() => PacketBindAttribute.LookupMethods(Facade).Keys
        .Where(type => type != MessageType.sc_force_quit).Select(type => MessageTable.GetType(type)!);

    /// <summary>
    /// Decides whether a request must be answered once or not at all, since one without a delegate
    /// parameter has nobody to call.
    /// </summary>
    private static bool HasCallback(MethodInfo method) => method.GetParameters().Any(parameter => parameter.ParameterType.IsSubclassOf(typeof(Delegate)));

    /// <summary>Sends every request, and returns each one that waits for a reply.</summary>
    private IEnumerable<(MethodInfo Method, Type Reply)> AskEach()
    {
        var requests = typeof(KivGameServerManager).GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly)
            .Where(method => method.Name.StartsWith("Send") && !EnteringAndLeaving.Any(method.Name.EndsWith)).ToList();
        var count = 0;
        foreach (var method in requests)
        {
            // Answers follow-up requests that the previous reply has caused.
            while (Facade.ExpectingReplies is [var followUp])
                Say(Replies.Create(MessageTable.GetType(followUp)!, ErrorCode.EC_OK));
            // Has to come after the follow-ups are answered, or a callback they raise would be
            // counted for the next request.
            _answers = 0;
            method.Invoke(Facade, [.. method.GetParameters().Select(parameter => Argument(parameter.ParameterType))]);
            Settle();
            // A purchase first asks for its price.
            if (Facade.ExpectingReplies is [var price, _])
                Say(Replies.Create(MessageTable.GetType(price)!, ErrorCode.EC_SERVER_ERROR));
            // A request that leaves no reply or several outstanding is not handed to the test, as
            // there would be no single reply to give.
            if (Facade.ExpectingReplies is not [var reply])
                continue;
            // The last message sent determines the reply through the message table, so this
            // catches a request that waits for the wrong type.
            Assert.Equal(MessageTable.GetReply(MessageTable.TypeOf(Sent[^1].GetType())), reply);
            count++;
            yield return (method, MessageTable.GetType(reply)!);
        }
        // Reached only when a test enumerates to the end. It keeps the sweep from passing on an
        // almost empty list, for instance after the methods lose their "Send" prefix.
        Assert.True(count > 150, $"Only {count} requests were found");
    }

    // These requests are left out, since their callers watch the session themselves or wait for nothing.
    private static string[] EnteringAndLeaving => ["Login", "Signup", "Logout", "PostLoginRequests", "SendCSTutorialLog", "CheckFile"];

    /// <summary>
    /// Builds an argument for any parameter of a request. Interfaces become null, and plain values
    /// and messages are filled with 1.
    /// </summary>
    private object? Argument(Type type)
    {
        if (type.IsSubclassOf(typeof(Delegate)))
        {
            // The callback types differ in their parameters, so a lambda is compiled for each one;
            // its body ignores the parameters and only counts. The generic arguments serve as the
            // parameter list, which fits Action types but not a Func, whose last argument is the
            // return type.
            Expression<Action> count = () => CountAnswer();
            return Expression.Lambda(type, count.Body, type.GenericTypeArguments.Select(Expression.Parameter)).Compile();
        }
        return type == typeof(KivGameServerManager.ChatMessage) ? new KivGameServerManager.ChatMessage() : type.IsInterface ? null : Fill(type, 1, 0);
    }

    private void CountAnswer() => _answers++;

    /// <param name="number">The value of every field. Without a number, the message only has the fields that it must have.</param>
    private static object Make(Type type, int? number, ErrorCode result)
    {
        if (number == null)
            return Replies.Create(type, result);
        var message = Fill(type, number.Value, 0);
        // Fill has put the number into these fields as well, so the result is set afterwards. Only
        // the top level is covered; an ErrorCode in a nested message keeps the number.
        foreach (var field in type.GetProperties().Where(field => field.PropertyType == typeof(ErrorCode)))
            field.SetValue(message, result);
        return message;
    }

    private static object Fill(Type type, int number, int depth)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type.IsEnum)
            return Enum.ToObject(type, number);
        if (type == typeof(string) || type == typeof(byte[]))
            return type == typeof(string) ? $"{number}" : new byte[1];
        // ChangeType throws on a negative value for an unsigned type, hence the detour for uint
        // and ulong: -1 becomes 4294967295 in both.
        if (type.IsPrimitive)
            return Convert.ChangeType(type == typeof(uint) || type == typeof(ulong) ? unchecked((uint)number) : number, type);
        var message = Activator.CreateInstance(type)!;
        // The depth limit ends the recursion for messages that contain themselves: levels 0 to 5
        // are filled, and a message at level 6 stays empty.
        foreach (var field in type.GetProperties().Where(field => depth < 6 && field.IsDefined(typeof(ProtoMemberAttribute))))
        {
            // A member without a setter is taken as a repeated field, whose existing list gets one
            // element.
            if (field.CanWrite)
                field.SetValue(message, Fill(field.PropertyType, number, depth + 1));
            else
                ((IList)field.GetValue(message)!).Add(Fill(field.PropertyType.GenericTypeArguments[0], number, depth + 1));
        }
        return message;
    }

    private static string Snapshot() => string.Join('\n', typeof(DataManager).GetProperties().Select(model => $"{model.Name}: {Dump(model.GetValue(null))}"));

    /// <summary>
    /// The order of the arms matters: a string is also enumerable, so it must be caught before the
    /// list arm. Delegates and disposables give nothing, so listeners do not count as a difference.
    /// GetFields leaves out private fields of base classes, so ServerData and CustomData are read
    /// through their properties as well.
    /// </summary>
    private static string Dump(object? value) => value switch
    {
        null or Delegate or IDisposable => "",
        string or IConvertible => $"{value}",
        IEnumerable items => $"[{string.Join(',', items.Cast<object>().Select(Dump))}]",
        _ => $"({string.Join(',', value.GetType().GetFields(AnyField).Select(field => field.GetValue(value)).Select(Dump))}"
            + $"{Dump(value.GetType().GetProperty("ServerData")?.GetValue(value))}{Dump(value.GetType().GetProperty("CustomData")?.GetValue(value))})",
    };
}
