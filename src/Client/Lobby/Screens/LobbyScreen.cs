using Kiv.Client.Platform;
using Kiv.Tables.Menus;

namespace Kiv.Client.Lobby;

/// <summary>The screens that the lobby's buttons and commands open. If no class is registered for a screen, its button is hidden.</summary>
public enum ELobbyScreen
{
    kShop, kPackageShop, kDailyShop, kEventShop, kSpecialEventShop, kFirstPurchase, kGacha,
    kCharacter, kSkill, kPet, kCoreLab,
    kProfile, kFriends, kPartyInvitation, kInvitationCenter, kPresentFlower, kClub, kRanking, kMail, kChat,
    kBubblePass, kGrowthGuide, kLevelGuide, kNewbieQuest, kEventCenter, kAttendance, kSeasonEvent, kBingoBook, kTreasureIsland, kBoxCenter, kTimeReward,
    kArcadeCenter, kPractice, kTrainingMenu, kPreferences,
}

/// <summary>
/// Adds the <see cref="StageImpl"/> to the lobby, which opens it with a <see cref="LobbyRequest"/> whenever a button or command asks for
/// this screen.
/// </summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class LobbyScreenAttribute(ELobbyScreen screen) : ScreenOfAttribute(StageEnum.kLobby)
{
    public ELobbyScreen Screen => screen;
}

/// <summary>
/// The reason why a screen opens. The lobby has already checked locks, the party and the search. The screen chooses its tab by the command.
/// </summary>
public sealed class LobbyRequest(ELobbyCommandType command, LobbyCommandArgs args) : StageContext
{
    /// <summary>The command; kUndefined if the player clicked the screen's own button.</summary>
    public ELobbyCommandType Command => command;

    public LobbyCommandArgs Args => args;
}

/// <summary>
/// A part of the lobby that exists from when the player enters until they leave. Some screens are parts too, and fill their corner of the
/// main view.
/// </summary>
public interface ILobbyPart
{
    /// <summary>
    /// Called when the player enters the lobby or returns from a screen, and after <see cref="GameStageLobby.MarkAsUpdateLobbyUI"/>. Runs
    /// at most once a frame.
    /// </summary>
    void Refresh() { }

    void Update() { }

    void EachSecond() { }

    /// <summary>Called when nothing covers the lobby any more. Shows what the player has gained in the last match.</summary>
    void ShowGains() { }

    /// <summary>Called when the player leaves the lobby.</summary>
    void Dispose() { }
}

/// <summary>A screen that can open a popup when the player enters the lobby.</summary>
public interface IEntryPopup
{
    /// <summary>The screen's entries in the queue of popups. A table defines their order.</summary>
    IEnumerable<UISlotType> EntrySlots { get; }

    /// <param name="next">Must be called when the popup has closed, or at once if there is nothing to show.</param>
    void ShowAtEntry(UISlotType slot, Action next);
}

/// <summary>The screen that sends payments to the server if an earlier run couldn't finish them.</summary>
public interface IPurchaseRestorer
{
    void Restore(Action onDone);
}

/// <summary>A screen that sets reminders for later.</summary>
public interface ILocalPush
{
    /// <summary>The ids of all reminders that the screen may ever register.</summary>
    IEnumerable<int> LocalPushIds { get; }

    /// <summary>The reminders that the screen needs now, without those that the player has switched off.</summary>
    IEnumerable<PlatformManager.LocalPushData> GetLocalPushList();
}
