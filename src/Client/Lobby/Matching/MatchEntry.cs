using System.Collections;
using Kiv.Client.Widgets;
using Kiv.Tables.Config;
using Kiv.Tables.Economy;
using Kiv.Tables.Match;
using Kiv.Tables.Menus;
using R3;
using static Kiv.Client.Models.EMatchingStateType;
using static Kiv.Protocol.GameMode;

namespace Kiv.Client.Lobby;

/// <summary>
/// The checks between a click on a button and the request for a match. A check either stops the attempt, or asks the player and continues
/// after the answer.
/// </summary>
public sealed class MatchEntry(GameStageLobby lobby)
{
    private const string CautionCountKey = "SHOW_COUNT_WARNING_AUTO_PURCHASE";

    /// <summary>The skill that was used up when the player last entered the lobby; 0 if there was none.</summary>
    private const string UsedUpKey = "SKILL_USED_UP";

    private const int MostCautions = 3;

    private MatchSearch Search => lobby.Matching;

    /// <summary>The first chosen basic skill that is nearly used up; 0 if there is none.</summary>
    public static int GetInsufficientGameItemId() => FindSkill(ConfigGlobalTable.GetInt("Lobby:InsufficientItemCount", 2));

    /// <summary>
    /// Makes Play and the cards of the modes offer the mode that the player has just played, so that one press plays it again. For a mode that
    /// takes turns, Play stays with the group that the player chose last.
    /// </summary>
    public static void OfferAgain(GameMode played)
    {
        // Matches against the computer have no card.
        if (!played.IsAgainstComputer())
            played.ShowOnCard();
        if (played.IsAgainstComputer() || played.IsAlwaysOpen() || played.Row()?.StaysOpen(DataManager.User.ServerData.Level) == true)
            DevicePreferences.Instance.LastMatchMode = (int)played;
    }

    public void OnTryRandomMatch()
    {
        if (ModeAccess.LacksCreditForRandom)
            Tell.LackOfCredit();
        else
            CheckSupplies(GM_21_RANDOM_MODE, () => Search.TryMatchMode(GM_21_RANDOM_MODE));
    }

    /// <param name="id">A mode, or a group of modes.</param>
    public void OnClickArcadeMode(GameMode id)
    {
        var mode = id.CurrentMode();
        if (!mode.IsUnlock())
            Tell.Lock(mode);
        else if (mode.IsCustomType())
            OnTryArcadeMode(id);
        else if (lobby.Party.IsBarredFrom(mode))
            Tell.Line("LOBBY:MSG_MODE_WITHOUT_TEAMS", 2);
        else
            CheckSupplies(mode, () => OnTryArcadeMode(id));
    }

    /// <summary>Opens a custom room. A party enters it together.</summary>
    public void OnTryCustomMatch()
    {
        if (!GM_STANDARD_CUSTOM.IsUnlock())
            Tell.Lock(GM_STANDARD_CUSTOM);
        else if (Search.IsUnderWay)
            Tell.Line("COMMON:MSG_CANNOT_WHILE_MATCHING", 1.5f);
        else if (lobby.Party.IsWaitingFriend)
            Tell.Box("EC_GAME_FAIL_WAITING_FRIEND");
        else
            Search.JoinAtOnce(GM_STANDARD_CUSTOM);
    }

    public void OnTryAIMatch()
    {
        if (!GM_AI_EASY.IsUnlock())
            Tell.Lock(GM_AI_EASY);
        else if (Search.State == kSelectMode)
            Search.SetMatchState(kSelectAILevel);
    }

    /// <param name="level">The team mode of this level. The mode with the next number is the duel.</param>
    public void SendJoinAIMatch(GameMode level, bool isDuel) => Search.JoinAtOnce(isDuel ? level + 1 : level);

    public void OnTryMonsterMode()
    {
        if (PopupImplLockedContent.Instance.ContentsLockProcess(EUnlockIdForContents.kMonsterMode))
            return;
        if (lobby.Party.HasFriend || Search.State != kSelectMode)
        {
            Tell.Line(lobby.Party.HasFriend ? "COMMON:MSG_CANNOT_SWITCH_IN_PARTY" : "COMMON:MSG_CANNOT_SWITCH_WHILE_MATCHING");
            return;
        }

        LobbyBadges.Visit(EUnlockIdForContents.kMonsterMode);
        KivGameServerManager.Instance.SendCSSwitchPlayMode(PlayMode.PlayMode_PVE);
        UISceneManager.MoveNext(StageEnum.kMMLobby);
    }

    /// <summary>
    /// If a chosen basic skill is used up, says what each further use costs, as soon as no popup is open. A player sees this at most three
    /// times.
    /// </summary>
    public IEnumerator CautionAboutAutoPurchase()
    {
        yield return Wait.Until(() => lobby.IsIdle && !UISceneManager.HasOpenPopup);
        var (skill, shown) = (FindSkill(atMost: 0), PlayerPreferences.GetInt(CautionCountKey));
        if (skill != 0 && skill != PlayerPreferences.GetInt(UsedUpKey) && shown < MostCautions && !lobby.Party.HasFriend)
        {
            PlayerPreferences.Set(CautionCountKey, shown + 1);
            TellInLobby(I18N.Format("COMMON:MSG_POPUP_ITEM_DEPLETED_1", I18N.Get(DataTableWrapper.GetSkill(skill)!.Name), SkillChoice.PriceOf(skill).Price));
        }
        PlayerPreferences.Set(UsedUpKey, skill);
    }

    private static void CheckAndShowBreakTimePopup(GameMode mode, Action proceedToMatch)
    {
        var isRanked = mode == GM_21_RANDOM_MODE || GameModesTable.GetTableRow((int)mode) is { RankingModeType: > 0 };
        if (isRanked && ModeAccess.MindsBreak && !UISceneManager.IsTutorialRunning() && !PopupImplBreakTimeNotice.IsSkipToday())
            Tell.Line("WIDGET:MSG_BREAK_TIME", 3, isModal: false);
        proceedToMatch();
    }

    /// <summary>The first chosen basic skill that isn't free and has at most this many uses left; 0 if there is none.</summary>
    private static int FindSkill(int atMost)
    {
        var inventory = DataManager.Inventory;
        var skills = inventory.CustomData.AccountEquippedSkill.Value;
        return RunsOut(skills.BasicSkill1) ? skills.BasicSkill1 : RunsOut(skills.BasicSkill2) ? skills.BasicSkill2 : 0;

        bool RunsOut(int id) =>
            id > 0 && inventory.GetSkillCount(id) <= atMost && inventory.CheckInFreePass(id) == InventoryData.EGameItemFreePassStatus.kNotInFreePass;
    }

    /// <summary>Asks a player whose pet lacks food whether to buy some first.</summary>
    private void CheckSupplies(GameMode mode, Action proceedToMatch)
    {
        if (!mode.IsPetEnabled() || !DataManager.Pet.IsHungry)
        {
            CheckAndShowBreakTimePopup(mode, proceedToMatch);
            return;
        }
        SharedOkCancelMessagebox.Instance.Add(I18N.Get("ITEM:NAME_PET_FOOD"), I18N.Get("PET:MSG_NOT_ENOUGH_FOOD_PURCHASE"),
            () => lobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenPet, new PetCommandArgs(IsOpeningWithPurchasePetFoodPopup: true)),
            () => CheckAndShowBreakTimePopup(mode, proceedToMatch),
            new() { ConfirmButtonString = I18N.Get("SHOP:WORD_BUY"), CancelButtonString = I18N.Get("LOGIN:WORD_PLAY"), CanClosePopup = false });
    }

    /// <summary>Shows a line that disappears with the lobby, because it would hide the name of the next match.</summary>
    private void TellInLobby(string words)
    {
        var line = Shared1LineMessagePopup.Instance.AddTask(words, 2, isModal: false);
        lobby.Disposables.Add(Disposable.Create(() => Shared1LineMessagePopup.Instance.Withdraw(line)));
    }

    private void OnTryArcadeMode(GameMode id)
    {
        if (!Enum.IsDefined(id))
            return;
        if (id.IsAgainstComputer())
        {
            Search.JoinAtOnce(id);
            return;
        }
        // If the mode doesn't take turns, Play offers it again after the match, and not the next mode of its group. The game chooses the first
        // match, so that one isn't stored.
        if (!PlayCard.IsFirstMatch)
            DevicePreferences.Instance.LastMatchMode = (int)(id.CurrentMode().IsAlwaysOpen() ? id.CurrentMode() : id);
        if (id == GM_STANDARD_CUSTOM)
            OpenPartyWarningPopup("COMMON:MSG_PARTY_WARNING_ENTER_CUSTOMMATCH", OnTryCustomMatch);
        else if (id.CurrentMode().BreaksUpParty())
            OpenPartyWarningPopup("COMMON:MSG_PARTY_WARNING_ENTER_SURVIVAL", () => Search.TryMatchMode(id));
        else
            Search.TryMatchMode(id);
    }

    private void OpenPartyWarningPopup(string messageKey, Action tryMatch)
    {
        if (lobby.Party.HasFriend)
            SharedOkCancelMessagebox.Instance.Add(I18N.Get("COMMON:WORD_WARNING"), I18N.Get(messageKey), tryMatch);
        else
            tryMatch();
    }
}
