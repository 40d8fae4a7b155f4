using Kiv.Tables.Match;

namespace Kiv.Client.Lobby;

/// <summary>What the screen that keeps the party reports to the lobby, as a data context.</summary>
public sealed class StageImplUpdatePairingDC : StageImplDataContext
{
    public bool IsLeader { get; init; }
    public bool InParty { get; init; }
    public string FriendId { get; init; } = "";
    public string FriendNickname { get; init; } = "";
    public int FriendLevel { get; init; }

    // What has happened. The first that is set counts.
    public bool Enter { get; init; }
    public bool Quit { get; init; }
    public bool Update { get; init; }
}

/// <summary>The party of two, as far as the lobby needs to know it.</summary>
public sealed class LobbyParty
{
    public StageImplUpdatePairingDC? LastPartyParingDataContext { get; set; }

    public bool HasFriend => LastPartyParingDataContext?.InParty == true || DataManager.Invitations.CustomData.HasParty;

    /// <summary>Also true for a player without a party.</summary>
    public bool Decides => !HasFriend || LastPartyParingDataContext?.IsLeader == true;

    /// <summary>A party wants to play together, which a mode without teams doesn't offer.</summary>
    public bool IsBarredFrom(GameMode mode) => HasFriend && mode.RefusesParty();

    public string FriendId => LastPartyParingDataContext?.FriendId ?? "";
    public string FriendNickname => LastPartyParingDataContext?.FriendNickname ?? "";
    public int FriendLevel => FriendId == "" ? 0 : LastPartyParingDataContext!.FriendLevel;
    public bool IsWaitingFriend => DataManager.Invitations.CustomData.InvitationStatus == InvitationData.EPartySlotStatus.kWaitingFriend;

    /// <summary>In a party, or about to be.</summary>
    public bool IsEngaged => HasFriend || IsWaitingFriend;
}
