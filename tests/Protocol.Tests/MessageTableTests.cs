/*
 * Checks the lookups from message numbers to names, classes and replies, and the small helpers
 * that turn equipment into requests. The balloon tests give a list of slots and compare the
 * request built from it, read back through Slots. In these lists the position is the slot, and -1
 * means that it is empty.
 */
using Xunit;

namespace Kiv.Protocol.Tests;

public class MessageTableTests
{
    [Theory]
    [InlineData(1190, "cs_client_resume", typeof(CSClientResume))]
    [InlineData(83, "sc_match_notify", typeof(SCMatchNotify))]
    [InlineData(1271, "sc_mm_enter_game", typeof(SCMMEnterGame))]
    [InlineData(490, "cs_pairing_show_update", typeof(CSShowPairingUpdate))]
    [InlineData(10, "_sc_redirect", null)]
    [InlineData(13, "", null)]
    [InlineData(-1, "", null)]
    [InlineData(9999, "", null)]
    public void A_number_leads_to_name_and_class(int number, string name, Type? messageClass)
    {
        Assert.Equal(name, MessageTable.Lookup((MessageType)number));
        Assert.Equal(messageClass, MessageTable.GetType((MessageType)number));
        // A number without a name is looked up as an empty string, which must lead to nothing and
        // not to some unnamed type.
        Assert.Equal(name.Length > 0 ? (MessageType)number : null, MessageTable.Find(name));
    }

    /// <summary>
    /// The reply can't be guessed from the name: cs_chat_message is answered by sc_chat_result.
    /// Messages without a reply, and replies themselves, give null.
    /// </summary>
    [Theory]
    [InlineData(MessageType.cs_login, MessageType.sc_login)]
    [InlineData(MessageType.cs_chat_message, MessageType.sc_chat_result)]
    [InlineData(MessageType.cs_match_move, null)]
    [InlineData(MessageType.cs_heartbeat, null)]
    [InlineData(MessageType.sc_login, null)]
    public void A_request_leads_to_its_reply(MessageType request, MessageType? reply) =>
        Assert.Equal(reply, MessageTable.GetReply(request));

    [Fact]
    public void Chat_channels_carry_messages_of_their_own()
    {
        Assert.Equal(typeof(TinyChatMessage), MessageTable.GetType(MulticastMessageType.tiny_chat_message));
        Assert.Null(MessageTable.GetType((MulticastMessageType)11));
    }

    /// <summary>
    /// A balloon that is already worn changes places with what is in the slot: 9 into slot 0 sends
    /// 5 to slot 2. One that isn't worn, such as 7, replaces the content, and -1 clears the slot.
    /// </summary>
    [Theory]
    [InlineData(9, 0, new[] { 9, -1, 5 })]
    [InlineData(9, 1, new[] { 5, 9, -1 })]
    [InlineData(7, 1, new[] { 5, 7, 9 })]
    [InlineData(-1, 2, new[] { 5, -1, -1 })]
    [InlineData(5, 0, new[] { 5, -1, 9 })]
    public void A_balloon_moves_into_a_slot(int balloon, int slot, int[] expected) =>
        Assert.Equal(expected, Slots(CSBubbleEquipFactory.CreateCSBubbleEquip(7, [5, -1, 9], balloon, slot)));

    /// <summary>
    /// In the first case 9 takes slot 0 and its old slot 2 becomes empty, so that it isn't worn
    /// twice, while the -1 leaves the 6 alone. In the second, 3 finds no slot and is dropped.
    /// </summary>
    [Theory]
    [InlineData(new[] { 5, 6, 9 }, new[] { 9, -1, 9 }, new[] { 9, 6, -1 })]
    [InlineData(new[] { 5, 6 }, new[] { 1, 2, 3 }, new[] { 1, 2 })]
    [InlineData(new int[0], new[] { 1 }, new int[0])]
    public void New_balloons_take_the_first_slots(int[] now, int[] bought, int[] expected) =>
        Assert.Equal(expected, Slots(CSBubbleEquipFactory.CreateCSBubbleEquipFillBubbleFromFront(7, now, bought)));

    [Fact]
    public void Slots_are_part_types_but_for_the_bubble()
    {
        Assert.Equal([-1, 1, 6, -1, 8, 13, -1], new[] { 0, 1, 6, 7, 8, 13, 14 }.Select(slot => SlotTypeUtility.ToClient((SlotType)slot)));
        Assert.Equal(SlotType.ST_UNEQUIPPED, SlotTypeUtility.ToServer(7));
        Assert.Equal(SlotType.ST_FACE, SlotTypeUtility.ToServer(4));
    }

    private static IEnumerable<int> Slots(CSBubbleEquip request)
    {
        // The request must name each slot in order from 0. Only then can the item numbers alone
        // stand for the slots.
        Assert.Equal(Enumerable.Range(0, request.equip_infos.Count), request.equip_infos.Select(info => info.equip_slot));
        return request.equip_infos.Select(info => info.item_index);
    }
}
