namespace Kiv.Client.Stages;

/// <summary>The arguments of a match, or of the room before it.</summary>
public sealed class MatchingInfo : StageContext
{
    public string MatchId { get; set; } = "";
    public List<PlayerSlotData> SlotInfos { get; set; } = [];
    public SCMatchStart? StartToken { get; set; }

    /// <summary>The server's answer if the match was already running; null for a new match.</summary>
    public SCMatchRoomRejoined? RoomRejoinedToken { get; set; }
}
