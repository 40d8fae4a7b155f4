/*
 * Sends the Monster Mode requests made outside a run and writes the replies into the client's
 * models. The methods hand their request to Send, Ask or Attempt, usually with a lambda that
 * copies the reply into one of two shared models: Hunter for progress and the shop, Gear for items
 * and characters. Item changes, gained or removed, go through OnReceiveReward into one inventory
 * update. HandleCSSCShowMonsterModeInfo stores the user snapshot in Hunter.MMUser, and
 * UpgradePassiveSkills later edits that held user in place, so an upgrade builds on the snapshot
 * that came before it.
 */
using Kiv.Tables;

namespace Kiv.Client.Net;

// The Monster Mode between runs: progress, upgrades, equipment and the mode's shop.
public sealed partial class KivGameServerManager
{
    private static MMUserData.ServerDataDef Hunter => DataManager.MMUser.ServerData;

    private static MMInventoryDataManager.Manager Gear => DataManager.MonsterModeInventory;

    /// <summary>
    /// LastPlayMode is set before the request goes out, and there is no reply callback, so the
    /// client shows the new mode without waiting for the server.
    /// </summary>
    public IDisposable SendCSSwitchPlayMode(PlayMode targetMode)
    {
        DataManager.User.ServerData.LastPlayMode.Value = targetMode;
        return Send(new CSSelectPlayMode { play_mode = targetMode });
    }

    public IDisposable SendCSSCShowMonsterModeInfo(Action<SCShowMonsterModeInfo>? onReply = null) =>
        Ask(new CSShowMonsterModeInfo(), onReply, HandleCSSCShowMonsterModeInfo);

    /// <param name="skillId">Null lets the server draw a random skill.</param>
    public IDisposable SendCSSCUpgradePassiveSkill(int? skillId, Action<SCUpgradePassiveSkill>? onReply = null) =>
        Ask(skillId is { } id ? new CSUpgradePassiveSkill { skill_id = id } : new CSUpgradePassiveSkill(), onReply, UpgradePassiveSkills, ShowFailure);

    public IDisposable SendCSSCMMEquipItem(CSMMEquipItem request, Action<SCMMEquipItem>? onReply = null) => Ask(request, onReply, reply =>
    {
        // Without a character in the reply the current one stays. The released item is passed on
        // in either case.
        if (reply.character != null)
            Gear.ServerData.Character.Value = reply.character;
        Gear.UpdateMMItem(reply.release_item);
    });

    /// <summary>
    /// Used-up items and the result go in one list, so the inventory is updated in a single call.
    /// The last argument announces RefreshByEnchant without looking at its reply.
    /// </summary>
    public IDisposable SendCSSCMMUpgradeItem(CSMMUpgradeItem request, Action<SCMMUpgradeItem>? onReply = null) => Ask(request, onReply,
        reply => OnReceiveReward([.. reply.remove_items, reply.result_item]), _ => Gear.ServerData.RefreshByEnchant.Announce(true));

    public IDisposable SendCSSCMMEvolutionItem(CSMMEvolutionItem request, Action<SCMMEvolutionItem>? onReply = null) => Ask(request, onReply, reply =>
    {
        OnReceiveReward([.. reply.remove_items, reply.result_item]);
        // An evolution can alter characters too, so those the server lists are updated once the
        // items are in place.
        reply.update_characters.ForEach(Gear.UpdateCharacter);
    }, _ => Gear.ServerData.RefreshByEnchant.Announce(true));

    public IDisposable SendCSSCMMSellingItem(CSMMSellingItem request, Action<SCMMSellingItem>? onReply = null) => Ask(request, onReply, reply =>
    {
        OnReceiveReward([.. reply.remove_items, .. reply.rewards]);
        reply.update_characters.ForEach(Gear.UpdateCharacter);
    }, _ => Gear.ServerData.RefreshBySelling.Announce(true));

    public IDisposable SendCSSCMMShopBuy(CSMMShopBuy request, Action<SCMMShopBuy>? onReply = null) =>
        Ask(request, onReply, reply => OnReceiveReward([.. reply.get_items, .. reply.remove_items]));

    /// <summary>
    /// Replaces the whole list and merges nothing, so a package that is missing from the reply
    /// drops out.
    /// </summary>
    public IDisposable SendCSSCShopEnablePackage(CSMMShopEnablePackage request, Action<SCMMShopEnablePackage>? onReply = null) =>
        Ask(request, onReply, reply => Hunter.EnablePackageList.Value = reply.packages);

    public IDisposable SendCSSCMMDrawShopGacha(CSMMDrawShopGacha request, Action<SCMMDrawShopGacha>? onReply = null) =>
        Ask(request, onReply, reply => OnReceiveReward([.. reply.get_items, .. reply.remove_items]));

    public IDisposable SendCSSCMMSelectCharacter(CSMMSelectCharacter request, Action<SCMMSelectCharacter>? onReply = null) => Ask(request, onReply, reply =>
    {
        // ShouldSerialize tells whether the optional field was in the reply. Without the test, a
        // missing char_id would be read as its default value and stored as the selected character.
        if (reply.ShouldSerializechar_id())
            Hunter.CurrentCharacterId.Value = reply.char_id;
    });

    public IDisposable SendCSSCMMFirstClearReward(CSMMFirstClearReward request, Action<SCMMFirstClearReward>? onSucceed = null,
        Action<ErrorCode>? onFailed = null) =>
        Attempt(request, onSucceed, onFailed, reply =>
        {
            OnReceiveReward(reply.rewards);
            Hunter.StageClearRewardHistory.Value = reply.first_clear_history;
        }, ShowFailure);

    /// <summary>
    /// Takes removed items as well as gained ones, in spite of its name: callers join both lists
    /// before they call it.
    /// </summary>
    private static void OnReceiveReward(IEnumerable<PbAddedItem> items) => Gear.UpdateItems(items);

    /// <summary>
    /// Spreads one snapshot over the separate fields that the rest of the client watches. A reply
    /// without a user changes nothing.
    /// </summary>
    private static void HandleCSSCShowMonsterModeInfo(SCShowMonsterModeInfo reply)
    {
        if (reply.user is not { } user)
            return;
        Hunter.MMLevel.Value = user.monster_level;
        Hunter.MMExp.Value = user.monster_exp;
        Hunter.MMUser.Value = user;
        Hunter.LastTicketRefreshTsFromServer.Value = user.golden_key_refresh_ts;
        Hunter.CurrentChapter.Value = user.current_chapter;
        Hunter.CurrentStage.Value = user.current_stage;
        Hunter.MMVirir.Value = user.red_virir;
        (Hunter.MaxChapter.Value, Hunter.MaxStage.Value) = (user.max_chapter, user.max_stage);
        Hunter.CurrentCharacterId.Value = user.current_character;
        Hunter.StageClearRewardHistory.Value = user.first_clear_history;
        // Diamonds belong to the general user model, while red_virir above is kept in Hunter.
        DataManager.User.ServerData.Diamond.Value = user.diamond;
        Gear.ServerData.Init.Value = user;
    }

    /// <summary>
    /// Merges the reply into the held user. A skill with a known id is swapped for its new entry,
    /// and an unknown one is appended: with skills 3 and 5 held, a reply with 5 and 8 replaces 5
    /// and adds 8.
    /// </summary>
    private static void UpgradePassiveSkills(SCUpgradePassiveSkill reply)
    {
        var user = Hunter.MMUser.Value;
        foreach (var skill in reply.updated_skills)
        {
            if (!user.passive_skills.ReplaceFirst(held => held.skill_id == skill.skill_id, skill))
                user.passive_skills.Add(skill);
        }
        if (reply.ShouldSerializepassive_skill_depth())
            user.passive_skill_depth = reply.passive_skill_depth;
        // The skills and the depth were changed inside the held object, which assigns nothing to
        // MMUser, so the change has to be announced. This comes after both edits so that listeners
        // see them together.
        Hunter.MMUser.Announce();
        // A balance is passed on only if the reply carries it, or else a missing field would be
        // taken for a real amount.
        if (reply.ShouldSerializediamond())
            DataManager.MMUser.UpdateMoney(EMoneyType.kDiamond, reply.diamond);
        if (reply.ShouldSerializered_virir())
            DataManager.MMUser.UpdateMoney(EMoneyType.kRedVirir, reply.red_virir);
    }
}
