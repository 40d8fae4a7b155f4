using System.Collections;
using Kiv.Client.Events;
using Kiv.Client.Growth;
using Kiv.Client.Platform;
using Kiv.Client.Tutorials;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy;
using Kiv.Tables.Skills;
using static Kiv.Client.Tutorials.ETutorialType;

namespace Kiv.Client.Lobby;

/// <summary>Decides which guide a new player sees, and when.</summary>
public static class LobbyTutorials
{
    public const int LastGuidedLevel = 5;

    /// <summary>The skill that reaches trapped players from a distance. It has its own guide.</summary>
    public const int LongArm = 2006011;

    private const int Twirla = (int)ECharacterIds.kVop, Shockwave = 1003011, RewardOfLevel4 = 3004;

    /// <summary>If a feature was unlocked this many levels ago, the player needs no guide to it.</summary>
    private const int LevelsToLearn = 3;

    private static readonly ETutorialType[] Announcements = [kTutorialNarration1, kTutorialNarration2, kTutorialNarration3];

    /// <summary>The guides that start when the player opens a screen, and the guide that announces this screen in the lobby.</summary>
    private static readonly Dictionary<ETutorialType, (ETutorialType Announcement, EUnlockIdForContents Feature)> GuidesOfScreens = new()
    {
        [kGuideChangeCharacter] = (kTutorialNarration1, EUnlockIdForContents.kCharacter),
        [kGuideGainSkillAndTrainingMenu] = (kTutorialNarration2, EUnlockIdForContents.kGameItemSlot2),
        [kGuideCoreLab] = (kTutorialNarration3, EUnlockIdForContents.kCoreLaboratory),
    };

    private static TutorialManager Manager => TutorialManager.Instance;
    private static UserData.CustomDataDef User => DataManager.User.CustomData;
    private static int Level => DataManager.User.ServerData.Level;

    /// <summary>True if the player has any super skill besides the one that all players begin with.</summary>
    private static bool HasMadeSuperSkill =>
        DataTableWrapper.GetSkillDescriptionTableData(ESkillClassType.kSuperSkill).Count(static row => DataManager.Inventory.HasSuperSkill(row.ID)) > 1;

    /// <summary>Whether the player already has a character, a super skill or a core besides those that all players begin with.</summary>
    internal static bool HasUsed(ETutorialType announcement) => announcement switch
    {
        kTutorialNarration1 => DataManager.Characters.CustomData.AvailableCharacterIDs.Value.Count > 1,
        kTutorialNarration2 => HasMadeSuperSkill,
        _ => DataManager.Inventory.ServerData.CoreInventory.Value.Count > 0,
    };

    /// <summary>
    /// Whether the player leaves the party for what is due in the lobby. The news of a new level is short, so it can be read in a party.
    /// </summary>
    internal static bool NeedsPlayerAlone =>
        Manager.IsRunning || !Manager.GetTutorialIdsToAutorun(StageEnum.kLobby).All(Announcements.Contains);

    /// <summary>Whether other popups may follow the tutorial that has just ended. After a player's first ones, they wait for the next visit.</summary>
    internal static bool LetOthersFollow => !Manager.IsRunning && IsCleared(kGuideGainSkillAndTrainingMenu);

    /// <summary>Whether a tutorial may start in the lobby now, either by itself or when its screen opens.</summary>
    public static bool Allows(ETutorialType tutorial) => tutorial switch
    {
        // The first guide may have led to no match, for example because the player has cancelled the search.
        kTutorialEnterMatchReward => !IsCleared(kTutorialEnterMatch) && User.IsTutorialEnterMatchStarted && GameStageLobby.Instance.FollowsMatch,
        kGuideStandard1Result => !IsCleared(kGuideStandard1) && User.IsTutorialStandard1Started,
        _ when IsCleared(tutorial) => false,
        kTutorialEnterMatch => Level <= 2 && !User.IsTutorialEnterMatchStarted,
        // Offered once, after the first match, unless the player has already completed it as a training.
        kTutorial2 => Level <= 2 && IsCleared(kTutorialEnterMatch) && !IsCleared(kTraining2),
        _ when Announcements.Contains(tutorial) => IsAnnounced(tutorial),
        kGuideLevelGuide when Array.Exists(Announcements, IsAnnounced) => false,
        _ => HasToLearn(tutorial) && !GameStageLobby.Instance.Party.IsEngaged,
    };

    /// <summary>Starts the guide to the screen that the player is opening, if the guide is due.</summary>
    internal static bool TryStart(GameStageLobby lobby, ETutorialType guide)
    {
        if (Manager.IsRunning || lobby.Matching.IsUnderWay)
            return false;
        GiveGiftOf(guide);
        if (!Manager.IsDue(guide, StageEnum.kLobby))
            return false;
        lobby.StartRoutine(Manager.Start(guide, lobby.Disposables));
        return true;
    }

    /// <summary>
    /// If a screen isn't announced any more, for example because the player has gained two levels at once, they get the gift of the announcement
    /// when it opens.
    /// </summary>
    /// <param name="guide">The guide to the screen.</param>
    internal static void GiveGiftOf(ETutorialType guide)
    {
        if (!Manager.IsRunning && GuidesOfScreens.TryGetValue(guide, out var screen) && screen.Feature.IsUnlock()
            && !IsCleared(screen.Announcement) && !IsAnnounced(screen.Announcement))
            Manager.ReportTutorialSkipped(screen.Announcement);
    }

    internal static void ReportFirstVisit()
    {
        OfferwallWrapper.TrackFirstStep("I08. EnterGame");
        if (IsCleared(kEnterLobbyFirstTime))
            return;
        // The running season of the pass is no news for a player who has just joined it.
        if (Level == 1)
            PopupImplBubblePassSeasonStart.MarkAsShown();
        KivGameServerManager.Instance.SendCSSCTutorialLog(new() { tutorial_id = (int)kEnterLobbyFirstTime, state = TutorialState.TUTORIAL_FINISH }, null);
        if (!IsCleared(kTutorial2))
            OfferwallWrapper.TrackEvent("A01. EnterLobby", DataManager.User.ServerData.LoginID);
    }

    /// <summary>Points at the Play button if a new player hesitates, but not while it is locked or the focus is on another button.</summary>
    internal static IEnumerator GuideToTeamMatchRoutine(GameStageLobby lobby, ProxyData_Lobby view)
    {
        yield return Wait.Seconds(3);
        // Wait, because a guide may still be in the queue behind other popups.
        while (UISceneManager.IsTutorialRunning() || !lobby.IsIdle)
            yield return null;
        var play = TutorialController_UI.Find("PlayMatch")!;
        while (Level <= LastGuidedLevel)
        {
            view.ActiveMatchGuideEffect.Value = view.LastMatchButtonField.Enable && !IsFocusElsewhere(play);
            yield return null;
        }
        view.ActiveMatchGuideEffect.Value = false;
    }

    private static bool IsFocusElsewhere(SceneObject button) => EventSystem.Current?.ShowsFocusBeside(button) == true;

    private static bool IsCleared(ETutorialType tutorial) => Manager.IsTutorialCleared(tutorial);

    private static bool IsAnnounced(ETutorialType announcement) => !IsCleared(announcement) && announcement switch
    {
        kTutorialNarration1 => Level == 3,
        kTutorialNarration2 => Level == 4 || (Level >= 5 && IsCleared(kTutorialNarration1)),
        _ => Level == 5 || (Level >= 6 && (IsCleared(kTutorialNarration2) || !IsCleared(kGuideCoreLab))),
    };

    /// <summary>True if the guide explains something that the player hasn't used yet.</summary>
    private static bool HasToLearn(ETutorialType guide) => guide switch
    {
        kGuideChangeCharacter => IsNew(EUnlockIdForContents.kCharacter) && !HasUsed(kTutorialNarration1)
            && DataManager.Characters.GetCharacterInfo(Twirla) is { IsAcquirable: true },
        kGuideGainSkillAndTrainingMenu => IsNew(EUnlockIdForContents.kGameItemSlot2) && !HasMadeSuperSkill
            && new DetailSkillItemData(Shockwave, isSuper: true).IsUpgradable,
        kGuideCoreLab => IsNew(EUnlockIdForContents.kCoreLaboratory) && ShopEntrances.IsShopAvailable
            && DataManager.Inventory.ServerData.CoreInventory.Value.TrueForAll(static core => core.core_level == 0),
        kGuideArrow => IsNew(EUnlockIdForContents.kGameItemSlot2),
        kGuideLevelGuide => Level is 6 or 7 && !HasUsed(kTutorialNarration1)
            && DataManager.Quest.CustomData.MainQuestContext.Value.CanGetQuestReward(RewardOfLevel4),
        kGuidePartner => IsNew(EUnlockIdForContents.kPartner) && DataManager.Maintenance.IsAvailableContent(MaintenanceContent.MC_PROFILE)
            && DataManager.Friend is { CustomData: { PartnerInfo.Value: null, HasAnyProposeSent.Value: false }, HasFriend: true },
        _ => false,
    };

    private static bool IsNew(EUnlockIdForContents feature) => feature.IsUnlock() && Level < feature.RequiredLevel() + LevelsToLearn;
}
