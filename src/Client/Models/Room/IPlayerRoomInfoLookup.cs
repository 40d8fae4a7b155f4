/*
 * Finds a character by UID, either in a list of player slots or in the message received on joining
 * a room. Both searches take the first entry with that UID and throw the shared InvalidUID
 * exception if there is none, so a caller never has to test for a missing player.
 */
namespace Kiv.Client.Models;

/// <summary>Finds the character that a player has brought into the match.</summary>
public interface IPlayerRoomInfoLookup
{
    /// <exception cref="ArgumentOutOfRangeException">No player has this id.</exception>
    int LookupCharacterIDByUID(int uid);

    internal static Exception InvalidUID(int uid) => new ArgumentOutOfRangeException("UID", uid, "Invalid UID");
}

public sealed class PlayerSlotDatas : List<PlayerSlotData>, IPlayerRoomInfoLookup
{
    public int LookupCharacterIDByUID(int uid) => Find(slot => slot.UID == uid)?.Character.Id ?? throw IPlayerRoomInfoLookup.InvalidUID(uid);
}

public sealed class PlayerRoomInfoLookupWrapper(SCMatchRoomJoined joinMessage) : IPlayerRoomInfoLookup
{
    public SCMatchRoomJoined Message { get; } = joinMessage ?? throw new ArgumentNullException(nameof(joinMessage));

    public int LookupCharacterIDByUID(int uid) =>
        (int?)Message.users.Find(user => user.uid == uid)?.character_id ?? throw IPlayerRoomInfoLookup.InvalidUID(uid);
}
