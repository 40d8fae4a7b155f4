using Kiv.Tables.Match;

namespace Kiv.Client.Lobby;

/// <summary>The state of the party, as the party's screen reports it to the lobby.</summary>
public sealed class StageImplUpdatePairingDC : StageImplDataContext
{
    public bool IsLeader { get; init; }
    public bool InParty { get; init; }
    public string FriendId { get; init; } = "";
    public string FriendNickname { get; init; } = "";
    public int FriendLevel { get; init; }

    // What has happened. If several are true, the first one counts.
    public bool Enter { get; init; }
    public bool Quit { get; init; }
    public bool Update { get; init; }
}

/// <summary>The party of two players, with the facts that the lobby needs.</summary>
public sealed class LobbyParty
{
    public StageImplUpdatePairingDC? LastPartyParingDataContext { get; set; }

    public bool HasFriend => LastPartyParingDataContext?.InParty == true || DataManager.Invitations.CustomData.HasParty;

    /// <summary>Whether the player may choose the mode. Also true without a party.</summary>
    public bool Decides => !HasFriend || LastPartyParingDataContext?.IsLeader == true;

    /// <summary>Whether the player is in a party that can't play this mode, because the mode has no teams.</summary>
    public bool IsBarredFrom(GameMode mode) => HasFriend && mode.RefusesParty();

    public string FriendId => LastPartyParingDataContext?.FriendId ?? "";
    public string FriendNickname => LastPartyParingDataContext?.FriendNickname ?? "";
    public int FriendLevel => FriendId == "" ? 0 : LastPartyParingDataContext!.FriendLevel;
    public bool IsWaitingFriend => DataManager.Invitations.CustomData.InvitationStatus == InvitationData.EPartySlotStatus.kWaitingFriend;

    /// <summary>True if the player is in a party or waits for an invited friend.</summary>
    public bool IsEngaged => HasFriend || IsWaitingFriend;
}
