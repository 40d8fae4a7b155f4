namespace Kiv.Client.Stages;

/// <summary>The arguments of a match, or of the room before it.</summary>
public sealed class MatchingInfo : StageContext
{
    public string MatchId { get; set; } = "";
    public List<PlayerSlotData> SlotInfos { get; set; } = [];
    public SCMatchStart? StartToken { get; set; }

    /// <summary>When the match was running already.</summary>
    public SCMatchRoomRejoined? RoomRejoinedToken { get; set; }
}
