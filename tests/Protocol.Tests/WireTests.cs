/*
 * Pins down the bytes that messages have on the wire, where a round trip alone would not notice a
 * change that affects writing and reading alike. The cases cover required and optional fields,
 * lists, repeated fields and fixed words.
 */
using Xunit;

namespace Kiv.Protocol.Tests;

public class WireTests
{
    [Fact]
    public void A_new_message_writes_only_its_required_numbers()
    {
        var login = new CSLogin();
        Assert.Empty(login.authtoken);
        Assert.False(login.ShouldSerializedevice_id());
        Assert.Equal("", login.device_id);
        // Fields 1, 3 and 11 are written although they are zero. The optional device_id reads as
        // an empty string but isn't written until it is set.
        Assert.Equal([0x08, 0, 0x18, 0, 0x58, 0], MessageFormat.Write(login));
    }

    [Fact]
    public void Presence_and_defaults_of_optional_fields()
    {
        var skill = new PbSkillObject();
        Assert.Equal(Direction.NONE, skill.direction);
        Assert.Empty(MessageFormat.Write(skill));
        // Setting a field to its default still makes it present, so it's written until Reset takes
        // it away.
        skill.direction = Direction.NONE;
        // As an enum value, -1 takes ten bytes.
        Assert.Equal([0x18, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0x01], MessageFormat.Write(skill));
        skill.Resetdirection();
        Assert.Empty(MessageFormat.Write(skill));
    }

    [Fact]
    public void Lists_are_written_one_by_one_and_read_packed_as_well()
    {
        byte[] written = [0x08, 1, 0x10, 7, 0x10, 8, 0x10, 9, 0x18, 0, 0x20, 0];
        // The input holds the list as one packed block of three bytes. It's written back with a
        // key before each number.
        var info = MessageFormat.Read<RotationSkillInfo>([0x08, 1, 0x12, 3, 7, 8, 9]);
        Assert.Equal([7u, 8u, 9u], info.super_skill_ids);
        Assert.Equal(written, MessageFormat.Write(info));
    }

    [Fact]
    public void The_later_of_repeated_single_fields_wins_and_records_are_merged()
    {
        // Contains field 2 twice (position {x:1}, then {y:2}) and field 1 twice. Each position alone lacks a required field.
        var skill = MessageFormat.Read<PbSkillObject>([0x08, 5, 0x12, 2, 0x08, 1, 0x08, 6, 0x12, 2, 0x10, 2]);
        Assert.Equal((6u, 1u, 2u), (skill.object_id, skill.position.x, skill.position.y));
    }

    [Fact]
    public void Packed_moves_are_fixed_words()
    {
        var moves = new SCUDPMatchMove { packed_moves = { 1 } };
        // The word takes eight bytes even for 1, with the lowest byte first.
        Assert.Equal([0x11, 1, 0, 0, 0, 0, 0, 0, 0], MessageFormat.Write(moves));
    }
}
