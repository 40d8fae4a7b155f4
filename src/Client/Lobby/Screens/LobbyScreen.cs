using Kiv.Client.Platform;
using Kiv.Tables.Menus;

namespace Kiv.Client.Lobby;

/// <summary>What the lobby's buttons and commands lead to. A button is hidden if no class is registered for its screen.</summary>
public enum ELobbyScreen
{
    kShop, kPackageShop, kDailyShop, kEventShop, kSpecialEventShop, kFirstPurchase, kGacha,
    kCharacter, kSkill, kPet, kCoreLab,
    kProfile, kFriends, kPartyInvitation, kInvitationCenter, kPresentFlower, kClub, kRanking, kMail, kChat,
    kBubblePass, kGrowthGuide, kLevelGuide, kNewbieQuest, kEventCenter, kAttendance, kSeasonEvent, kBingoBook, kTreasureIsland, kBoxCenter, kTimeReward,
    kArcadeCenter, kPractice, kTrainingMenu, kPreferences,
}

/// <summary>Has the lobby host the <see cref="StageImpl"/>, and open it with a <see cref="LobbyRequest"/> whenever that screen is asked for.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class LobbyScreenAttribute(ELobbyScreen screen) : ScreenOfAttribute(StageEnum.kLobby)
{
    public ELobbyScreen Screen => screen;
}

/// <summary>Why a screen is opened. The lobby has checked locks, party and search; the screen picks its tab from the command.</summary>
public sealed class LobbyRequest(ELobbyCommandType command, LobbyCommandArgs args) : StageContext
{
    /// <summary>kUndefined for a plain press of the screen's button.</summary>
    public ELobbyCommandType Command => command;

    public LobbyCommandArgs Args => args;
}

/// <summary>Lives from entering the lobby to leaving it. A hosted screen that fills its own corner of the main screen is one, too.</summary>
public interface ILobbyPart
{
    /// <summary>On entry, on the return from a screen, and after <see cref="GameStageLobby.MarkAsUpdateLobbyUI"/>; at most once a frame.</summary>
    void Refresh() { }

    void Update() { }

    void EachSecond() { }

    /// <summary>Nothing covers the lobby any more, so what the last match has brought can be shown.</summary>
    void ShowGains() { }

    /// <summary>The lobby is left.</summary>
    void Dispose() { }
}

/// <summary>A hosted screen that has something to show when the player arrives in the lobby.</summary>
public interface IEntryPopup
{
    /// <summary>Its places in the queue. The table of popup rules gives their order.</summary>
    IEnumerable<UISlotType> EntrySlots { get; }

    /// <param name="next">To be called when the popup has closed, or at once if there is nothing to show.</param>
    void ShowAtEntry(UISlotType slot, Action next);
}

/// <summary>The hosted screen that submits payments which an earlier run left unfinished.</summary>
public interface IPurchaseRestorer
{
    void Restore(Action onDone);
}

/// <summary>A hosted screen with reminders for the time when the game is closed.</summary>
public interface ILocalPush
{
    /// <summary>All that it ever registers.</summary>
    IEnumerable<int> LocalPushIds { get; }

    /// <summary>What it wants now, as far as the player does.</summary>
    IEnumerable<PlatformManager.LocalPushData> GetLocalPushList();
}
