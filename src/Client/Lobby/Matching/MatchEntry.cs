/*
 * Takes a click on a play button through the questions that come before MatchSearch sends a
 * request. An arcade mode is first tested for an objection, such as a lock or a lack of credit.
 * The rest of the attempt then travels as an Action through the checks for skills, pet food and a
 * break. A check runs that Action at once or hands it to a popup, so nothing is requested while a
 * question is open. The class keeps no state itself: the search is in lobby.Matching, the party in
 * lobby.Party and the count of warnings in the player's preferences.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Config;
using Kiv.Tables.Economy;
using Kiv.Tables.Match;
using Kiv.Tables.Menus;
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
    private const int MostCautions = 3;

    private MatchSearch Search => lobby.Matching;

    /// <summary>The first chosen basic skill that isn't free and is nearly used up; 0 if there is none.</summary>
    public static int GetInsufficientGameItemId()
    {
        // The limit itself still counts as running out: with a limit of 2, a skill with 2 left is
        // reported and one with 3 isn't. If both skills run out, only the first is returned.
        var (inventory, atMost) = (DataManager.Inventory, ConfigGlobalTable.GetInt("Lobby:InsufficientItemCount", 2));
        var skills = inventory.CustomData.AccountEquippedSkill.Value;
        return RunsOut(skills.BasicSkill1) ? skills.BasicSkill1 : RunsOut(skills.BasicSkill2) ? skills.BasicSkill2 : 0;

        bool RunsOut(int id) =>
            id > 0 && inventory.GetSkillCount(id) <= atMost && inventory.CheckInFreePass(id) == InventoryData.EGameItemFreePassStatus.kNotInFreePass;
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
        // The checks look at the mode that id stands for now, while id itself is passed on, so
        // that a group is remembered and requested as a group.
        var mode = id.CurrentMode();
        var objection = mode.Objection();
        if (objection == EObjection.kLevel)
            Tell.Lock(mode);
        else if (objection == EObjection.kCredit)
            Tell.LackOfCredit();
        else if (objection != EObjection.kNone)
            Tell.Line(objection == EObjection.kParty ? "LOBBY:MSG_MODE_WITHOUT_TEAMS" : "EC_GAME_GAME_MODE_NOT_OPEN", 2);
        else if (mode.IsCustomType())
            OnTryArcadeMode(id);
        else
            CheckSupplies(mode, () => OnTryArcadeMode(id));
    }

    public void OnClickCustomMatchButton() => OpenPartyWarningPopup("COMMON:MSG_PARTY_WARNING_ENTER_CUSTOMMATCH", OnTryCustomMatch);

    /// <summary>Opens a custom room. A party enters it together.</summary>
    public void OnTryCustomMatch()
    {
        // JoinAtOnce resets the search without asking, so a running search and an open invitation
        // must be ruled out before it.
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
        // This only opens the choice of a level; the request follows in SendJoinAIMatch. In any
        // state but kSelectMode the click does nothing, so a running search isn't overwritten.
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
        // If both reasons apply, the player is told of the party.
        if (lobby.Party.HasFriend || Search.State != kSelectMode)
        {
            Tell.Line(lobby.Party.HasFriend ? "COMMON:MSG_CANNOT_SWITCH_IN_PARTY" : "COMMON:MSG_CANNOT_SWITCH_WHILE_MATCHING");
            return;
        }

        LobbyBadges.Visit(EUnlockIdForContents.kMonsterMode);
        KivGameServerManager.Instance.SendCSSwitchPlayMode(PlayMode.PlayMode_PVE);
        UISceneManager.MoveNext(StageEnum.kMMLobby);
    }

    private static void CheckBreak(Action proceedToMatch)
    {
        if (ModeAccess.IsBreakTime && !UISceneManager.IsTutorialRunning())
            new PopupImplBreakTimeNotice().Show(proceedToMatch);
        else
            proceedToMatch();
    }

    /// <summary>
    /// The cancel button doesn't abandon the attempt: it is labelled as matching and runs
    /// proceedToMatch. Buying ends the attempt, because buy doesn't continue it. The popup can't be
    /// closed, so the player has to choose one of the two.
    /// </summary>
    private static void OfferToBuy(string question, Action buy, Action proceedToMatch, string? note = null) =>
        SharedOkCancelMessagebox.Instance.Add(I18N.Get("COMMON:WORD_POPUP_ITEM_DEPLETED"), I18N.Get(question), buy, proceedToMatch, new()
        {
            ConfirmButtonString = I18N.Get("COMMON:WORD_GO_SHOP_PURCHASE"), CancelButtonString = I18N.Get("COMMON:MSG_MATCHING"), CanClosePopup = false,
            ActiveAdditionalMessage = note != null, AdditionalMessage = note ?? "", AdditionalMessageColor = Color.Parse("#88BEE6"),
        });

    /// <summary>Asks a player who lacks skills or food for the pet whether to buy some first. Then tells them of a break of the rankings.</summary>
    private void CheckSupplies(GameMode mode, Action proceedToMatch) => CheckSkills(() => CheckPetFood(mode, () => CheckBreak(proceedToMatch)));

    /// <summary>A player sees this question at most three times, and never in a party.</summary>
    public void CheckSkills(Action proceedToMatch)
    {
        // Stored counts of 0, 1 and 2 still lead to the question; from 3 on the attempt continues
        // at once.
        var (skill, shown) = (GetInsufficientGameItemId(), PlayerPreferences.GetInt(CautionCountKey));
        if (skill == 0 || shown >= MostCautions || lobby.Party.HasFriend)
        {
            proceedToMatch();
            return;
        }
        // Counted when the question is shown, so it is used up whichever button the player
        // presses.
        PlayerPreferences.Set(CautionCountKey, shown + 1);
        OfferToBuy("COMMON:MSG_POPUP_ITEM_DEPLETED_1", () => lobby.Shops.OnUIShowShopToBuyGameItem(skill), proceedToMatch,
            I18N.Get("COMMON:MSG_POPUP_ITEM_DEPLETED_2"));
    }

    private void CheckPetFood(GameMode mode, Action proceedToMatch)
    {
        // Unlike the question about skills, this one has no limit and is also asked in a party.
        if (mode.IsPetEnabled() && DataManager.Pet.IsHungry)
            OfferToBuy("PET:MSG_NOT_ENOUGH_FOOD_PURCHASE",
                () => lobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenPet, new PetCommandArgs(IsOpeningWithPurchasePetFoodPopup: true)), proceedToMatch);
        else
            proceedToMatch();
    }

    private void OnTryArcadeMode(GameMode id)
    {
        // A number that names no mode must not be stored as the last choice or sent to the server.
        if (!Enum.IsDefined(id))
            return;
        // Stored before the warning to a party, so the choice is remembered even if the player
        // then declines.
        DevicePreferences.Instance.LastMatchMode = (int)id;
        if (id == GM_STANDARD_CUSTOM)
            OnClickCustomMatchButton();
        else if (id.CurrentMode().BreaksUpParty())
            OpenPartyWarningPopup("COMMON:MSG_PARTY_WARNING_ENTER_SURVIVAL", () => Search.TryMatchMode(id));
        else
            Search.TryMatchMode(id);
    }

    private void OpenPartyWarningPopup(string messageKey, Action tryMatch)
    {
        // For a party, tryMatch runs only after the player confirms. Declining leaves the party
        // and the search as they are.
        if (lobby.Party.HasFriend)
            SharedOkCancelMessagebox.Instance.Add(I18N.Get("COMMON:WORD_WARNING"), I18N.Get(messageKey), tryMatch);
        else
            tryMatch();
    }
}
