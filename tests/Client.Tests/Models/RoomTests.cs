/*
 * Checks how pushes from the server change the match room, and what they also change in the
 * account, the party and the invitations. The constructor seats the player in a room after the
 * base class has connected, so a test starts from ann in slot 0, the player in slot 1 and bob in
 * slot 5. Say then plays pushes one by one, and the test compares the room, the other characters
 * and the match state.
 */
using Kiv.Client.Models;
using Kiv.Protocol;
using R3;
using Xunit;
using static Kiv.Client.Models.MatchData.EStageID;

namespace Kiv.Client.Tests.Models;

public sealed class RoomTests : ScriptedServerTest
{
    /// <summary>
    /// Each case holds the pushes and the room they leave, written as: six seats by place index,
    /// with a dot for an empty one and a star for the leader; the observer or a dash; then the
    /// player's slot, the player count, the number of re-sorts and the other characters known. In
    /// "watches", bob takes team -1, so his seat empties and the count falls from 3 to 2, yet he
    /// stays among the others. Bots fill a seat and are counted, but are not listed as others. A
    /// push that changes no seat still sorts once; a refused seating does not.
    /// </summary>
    private static readonly Dictionary<string, (object[] Pushes, string After)> Pushes = new()
    {
        ["join"] = ([], "ann* me . . . bob | - | me=1 count=3 sorts=0 others=ann,bob"),
        ["comes"] = ([Joins(Player(2, "cy"))], "ann* me cy . . bob | - | me=1 count=4 sorts=1 others=ann,bob,cy"),
        ["a bot comes and is changed"] = ([Bot(2), Bot(2)], "ann* me bot . . bob | - | me=1 count=4 sorts=2 others=ann,bob"),
        ["a bot comes and goes"] = ([Bot(2), new SCMatchRoomSlotLeft { slot_index = 2 }], "ann* me . . . bob | - | me=1 count=3 sorts=2 others=ann,bob"),
        ["nobody leaves"] = ([new SCMatchRoomSlotLeft { slot_index = 2 }], "ann* me . . . bob | - | me=1 count=3 sorts=1 others=ann,bob"),
        ["comes to no slot"] = ([Joins(Player(16, "cy"))], "ann* me . . . bob | - | me=1 count=3 sorts=1 others=ann,bob"),
        ["watches"] = ([Joins(Player(5, "bob", -1))], "ann* me . . . . | bob | me=1 count=2 sorts=1 others=ann,bob"),
        ["a stranger watches"] = ([Joins(Player(0, "cy", -1))], "ann* me . . . bob | cy | me=1 count=3 sorts=1 others=ann,bob"),
        ["the observer leaves"] = ([Joins(Player(0, "cy", -1)), new SCMatchRoomSlotLeft()], "ann* me . . . bob | - | me=1 count=3 sorts=2 others=ann,bob"),
        ["the leader leaves"] = ([new SCMatchRoomSlotLeft { slot_index = 0, leader_changed = 1 }], ". me* . . . bob | - | me=1 count=2 sorts=1 others=bob"),
        ["to the observer's seat"] = ([Team(1, -1)], "ann . . . . bob | me | me=-1 count=2 sorts=1 others=ann,bob"),
        ["and back"] = ([Team(1, -1), Team(2, 0, Player(2, "me"))], "ann . me* . . bob | - | me=2 count=3 sorts=2 others=ann,bob"),
        ["new seating"] = ([new SCMatchUpdateConfig { my_slot_index = 0, users = { Player(0, "me"), Player(1, "ann"), Player(40, "cy") } }],
            "me* ann . . . . | - | me=0 count=2 sorts=1 others=ann,bob"),
        ["refused seating"] = ([new SCMatchUpdateConfig { result = ErrorCode.EC_SERVER_ERROR, users = { Player(0, "me") } }],
            "ann* me . . . bob | - | me=1 count=3 sorts=0 others=ann,bob"),
        ["left after a change of looks"] = ([new SCMatchRoomUpdateCharacter { slot_index = 5 }, new SCMatchRoomLeft()],
            "ann* me . . . bob | - | me=1 count=3 sorts=2 others="),
    };

    /// <summary>
    /// The first argument is the player's own slot. Bob's third argument is his team, where -1
    /// would make him the observer.
    /// </summary>
    public RoomTests() => Say(RoomOf(1, Player(0, "ann"), Player(1, "me"), Player(5, "bob", 1)));

    /// <summary>
    /// Only the case names are theory data; the test looks the pushes up by name.
    /// </summary>
    public static TheoryData<string> Cases => [.. Pushes.Keys];

    private static MatchData.CustomDataDef Match => DataManager.Match.CustomData;

    [Theory, MemberData(nameof(Cases))]
    public void Pushes_change_the_room(string name)
    {
        var sorts = 0;
        // Subscribing comes after the constructor's room and before the pushes, so sorts counts
        // the pushes alone. The "join" case expects 0, which shows that subscribing itself reports
        // nothing.
        Room.PlaceIndexSortedSlots.ObserveChanges().Subscribe(_ => sorts++);
        Say(Pushes[name].Pushes);
        var seats = Enumerable.Range(0, 6).Select(Room.GetPlayerSlotDataFromPlaceIndex)
            .Select(slot => slot == null ? "." : slot.OpenId + (slot.SlotIndex == Room.LeaderIndex ? "*" : ""));
        var others = string.Join(',', DataManager.Characters.CustomData.OtherCharacters.Value.Keys);
        // The observer's slot is read only when the room says its data is valid; otherwise a dash
        // stands for it.
        Assert.Equal(Pushes[name].After, $"{string.Join(' ', seats)} | {(Room.IsValidObserverData ? Room.ObserverSlot.OpenId : "-")} | "
            + $"me={Room.PlayerIndex} count={Room.PlayerCount} sorts={sorts} others={others}");
    }

    [Fact]
    public void A_match_starts_from_a_snapshot_pays_and_returns_to_the_room_with_its_settings()
    {
        var states = Listen(Match.State);
        // A setting made in the first room, which the room after the match must still have.
        Room.Config!.GamePlayTimeLv = 2;
        var bot = Player(2, "");
        bot.type = MatchSlotUserType.MUT_AI;
        // The refused start must not change the state. If it did, the list of states at the end
        // would have a further entry.
        Say(Joins(bot), new SCMatchStart { result = ErrorCode.EC_SERVER_ERROR });
        // Object 2 is the bot in slot 2, and controllable_user 1 is the player's slot, so this
        // client runs that bot.
        Say(new SCMatchStart { objects = { new() { id = 2, ai_type = 1, controllable_user = 1 } } }, new SCMatchInitData());
        // Bob leaves during play, but the backup taken at the start must still hold him in slot 5.
        Say(new SCMatchRoomSlotLeft { slot_index = 5 });
        Assert.Equal((true, "bob"), (Room.Slots[2].State.IsAIMine, Match.BackUpData.Value.IndexTypeSlots[5]!.OpenId));

        // Results are ordered by slot. The player sits in slot 1, so the second entry is paid and
        // the first, with 1 Virir, is ignored.
        Say(new SCMatchResult { results = { new() { virir = 1 }, new() { user_level = 4, virir = 70, diamond = 9 } } });
        Assert.Equal((4, 70, 9), (User.ServerData.Level.Value, User.ServerData.Virir.Value, User.ServerData.Diamond.Value));
        Assert.Equal(1, User.CustomData.WinningStreakCount.Value);

        Facade.SendCSSCStayInMatch(new CSStayInMatch());
        Say(new SCStayInMatch { room_info = RoomOf(1, Player(1, "me")) });
        Assert.Equal((1, 2, GameType.GT_CUSTOM), (Room.PlayerCount, Room.Config!.GamePlayTimeLv, Match.Type.Value));
        // Slot 0 is not the player's and must not count as being kicked; slot 1 is, and ends the
        // room.
        Say(new SCMatchKickUser { slot = 0 }, new SCMatchKickUser { slot = 1 });
        Assert.Equal([kGamePlaying, kGameResult, kMatchingRoom, kNotInGame], states);
        Assert.True(Room.KickOut);
    }

    [Fact]
    public void Changes_in_the_room_also_apply_to_the_account_and_outlast_a_new_seating()
    {
        // The account owns character 6, so the later change of ann to that same character could be
        // mistaken for the player's own.
        DataManager.Characters.ServerData.AddCharacter.Value = new PbCharacter { char_id = 6 };
        Say(new SCMatchUpdateConfig { my_slot_index = 0, users = { Player(0, "me"), Player(1, "ann") } });
        // After the new seating, slot 0 is the player and slot 1 is ann. The first pet is equipped
        // in the account too, and pet 9 must not replace it.
        Say(new SCMatchRoomUpdatePet { slot_index = 0, pet_id = Pet }, new SCMatchRoomUpdatePet { slot_index = 1, pet_id = 9 });
        Say(new SCMatchRoomUpdateCharacter { slot_index = 1, character_id = 6, char_color = 2 });
        Assert.Equal((Pet, 0), (DataManager.Pet.CustomData.EquipedPetId.Value, DataManager.Characters.ServerData.CurrentCharacterID.Value));
        Assert.Equal(2, DataManager.Characters.GetOtherCharacter("ann")!.ColorID);
    }

    [Fact]
    public void A_larger_mode_opens_slots_also_for_an_observer_who_is_alone()
    {
        // Slot 1 is locked and then unlocked, so a client that only ever locks or only ever opens
        // fails one round. With my_slot_index at -1 and no users, the player count stays 0.
        foreach (var isLocked in new[] { true, false })
        {
            Say(new SCMatchUpdateConfig { my_slot_index = -1, slots = { new() { available = true }, new() { available = true, locked = isLocked } } });
            Assert.Equal((isLocked, 0), (Room.Slots[1].State.Locked, Room.PlayerCount));
        }
    }

    [Fact]
    public void The_partner_in_the_party_outlasts_the_room_and_hears_of_new_emoticons()
    {
        Say(new SCPairingUpdate { is_pair_valid = true, slots = { new() { me = true, open_id = "me" }, new() { open_id = "bob", pet_id = Pet } } });
        // Leaving the room clears its other characters, but bob is also in the party and has to
        // stay, marked as a teammate.
        Say(RoomOf(0, Player(0, "me"), Player(1, "bob")), new SCMatchRoomLeft());
        Assert.Equal(["bob"], DataManager.Characters.CustomData.OtherCharacters.Value.Where(other => other.Value.IsTeammate).Select(other => other.Key));
        // Without a party the new emoticon is announced to nobody. The same update with HasParty
        // set sends one message, and Single below fails if both did.
        Inventory.UpdateItem(Added(Emoticon, 1));
        DataManager.Invitations.CustomData.HasParty.Value = true;
        Inventory.UpdateItem(Added(Emoticon, 1));
        // Ending the party removes the last reason to keep bob's character.
        Say(new SCPairingQuit());
        Assert.IsType<CSShowPairingUpdate>(Sent.Single());
        Assert.Null(DataManager.Characters.GetOtherCharacter("bob"));
    }

    [Fact]
    public void Invitations_are_refused_for_a_player_who_is_busy_and_pings_pass_a_waiting_request()
    {
        Facade.AutoRefuse = () => InviteAnswer.INVITE_REFUSE_IN_TRIAL;
        // Neither refusal gets an answer here, and the ping must be acknowledged all the same.
        // Invitations refused this way leave no mark of something new.
        Say(new SCPairingReceiveInvitation { inviter_id = "cy" }, new SCMatchReceiveInvitation { inviter_id = "cy" }, new SCMatchPing());
        Assert.Equal([typeof(CSPairingAnswer), typeof(CSMatchInviteAnswer), typeof(CSMatchPingAck)], Sent.Select(message => message.GetType()));
        Assert.False(DataManager.Invitations.IsNew);
    }

    [Fact]
    public void A_refusal_that_names_nobody_ends_the_invitation_that_was_sent()
    {
        DataManager.Invitations.MatchInviteState("cy", StInvitationState.CreateInviting(0));
        Facade.SendCSSCMatchInvite(new CSMatchInvite { invitee_id = "cy" });
        // The reply is built from a type and an error code alone, so the client has to find cy in
        // what it sent or stored.
        Say(Replies.Create(typeof(SCMatchInvite), ErrorCode.EC_CANNOT_INVITE_STATE));
        Assert.Equal(EInvitationStateType.kErrored, DataManager.Invitations.CustomData.SentMatchInviations.Value["cy"].State);
    }

    private static SCMatchRoomAiData Bot(int slot) => new() { user = Player(slot, "bot"), slot = new() };

    private static SCMatchRoomSlotJoined Joins(MatchSlot user) => new() { user = user, slot = new() };

    /// <summary>
    /// For a move to the observer's seat, slot is the seat being left. For the way back it is the
    /// seat being taken, and user then carries the player's data.
    /// </summary>
    private static SCMatchRoomUpdateTeam Team(int slot, int team, MatchSlot? user = null) =>
        new() { slot_index = slot, team = team, user = user, slot = new() };
}
