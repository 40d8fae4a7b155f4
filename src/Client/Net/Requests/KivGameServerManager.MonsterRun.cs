/*
 * Sends the requests of a run and keeps the models in step with the replies: Run holds the state
 * inside the run, Hunter the position and the records. SendCSSCMMEnterGame sets the position,
 * backs up the level and stores the entry request with its reply. During the run, cleared stages,
 * level-ups and encounters update Run. SendCSSCMMExitGame then adds the rewards, calls the caller
 * back and lets EndRun write the records and reset the position.
 */
namespace Kiv.Client.Net;

// One run of the Monster Mode, from entering to leaving. A run can't continue without the server's replies, so callers must handle a
// refusal.
public sealed partial class KivGameServerManager
{
    private static MMIngameData.ServerDataDef Run => DataManager.MMIngame.ServerData;

    /// <param name="stage">The stage at which an interrupted run continues, or null for a new run.</param>
    public IDisposable SendCSSCMMEnterGame(int chapter, int? stage, Action<SCMMEnterGame> onReply)
    {
        var request = new CSMMEnterGame { chapter = chapter };
        // stage_id is left unset for a new run, so the request itself differs between a new run
        // and a continued one.
        if (stage != null)
            request.stage_id = stage.Value;
        return Ask(request, onReply, reply =>
        {
            if (reply.ShouldSerializegolden_key_refresh_ts())
                Hunter.LastTicketRefreshTsFromServer.Value = reply.golden_key_refresh_ts;
            Hunter.CurrentChapter.Value = chapter;
            // A null stage gives stage 1 and IsContinuedGame false, while stage 7 gives 7 and
            // true.
            Hunter.CurrentStage.Value = stage ?? 1;
            Hunter.IsContinuedGame.Value = stage != null;
            // EndRun may overwrite MMLevel when the run is over. The backup still has the level
            // from the start.
            DataManager.MMUser.CustomData.BackupMMLevel.Value = Hunter.MMLevel;
            SetRunStatus(reply.in_game_status);
            Run.MMEnterInfo.Value = (request, reply);
            OnReceiveReward(reply.remove_items);
        });
    }

    /// <param name="onSucceed">Runs before the models are updated, so it can still read the level and records from before the run.</param>
    public IDisposable SendCSSCMMExitGame(CSMMExitGame request, Action<SCMMExitGame>? onSucceed, Action<ErrorCode> onFailed) =>
        Attempt<SCMMExitGame>(request, reply =>
        {
            // The rewards are in the inventory before the callback runs, but EndRun follows it.
            // With EndRun first, the callback could no longer compare the reply with the old level
            // and records.
            OnReceiveReward(reply.rewards);
            onSucceed.SafeInvoke(reply);
            EndRun(reply);
        }, onFailed);

    public IDisposable SendCSSCMMClearStage(CSMMClearStage request, Action<SCMMClearStage> onReply) =>
        Ask(request, onReply, reply => SetRunStatus(reply.in_game_status));

    public IDisposable SendCSSCMMInGameLevelUp(int selectAddOn, Action<SCMMInGameLevelUp> onReply) =>
        Ask(new CSMMInGameLevelUp { level_up_addon = selectAddOn }, onReply, HandleCSSCMMInGameLevelUp);

    /// <summary>
    /// Updates just the money and writes nothing to Run, so the caller has to act on the revival in
    /// onReply.
    /// </summary>
    public IDisposable SendCSSCMMRevive(Action<SCMMRevive> onReply) =>
        Ask(new CSMMRevive(), onReply, reply => DataManager.MMUser.UpdateMoney(reply.money_info));

    /// <summary>
    /// The type is assigned before the value, so code that reacts to the value finds the matching
    /// type.
    /// </summary>
    public IDisposable SendCSSCMMEncounterNPC(MMObjectType objectType, int index, Action<SCMMEncounterNPC>? onSucceed, Action<ErrorCode> onFailed) =>
        Attempt(new CSMMEncounterNPC { object_type = objectType, index = index }, onSucceed, onFailed,
            reply => (Run.MMObjectRewardType.Value, Run.MMObjectRewardValue.Value) = ((MMObjectType)reply.reward_type, reply.reward_value));

    public IDisposable SendCSSCMMEncounterBlackMarket(int index, Action<SCMMEncounterBlackMarket> onReply) =>
        Ask(new CSMMEncounterBlackMarket { product_index = index }, onReply, reply =>
        {
            // A repeated field can't tell "absent" from "empty", so an empty list counts as no
            // change and the held products stay.
            if (reply.black_market_products.Count > 0)
                Run.MMBlackMarketProduct.Value = reply.black_market_products;
            OnReceiveReward([.. reply.get_items, .. reply.remove_items]);
        });

    /// <summary>
    /// A reply may come without a status. The one already held then stays.
    /// </summary>
    private static void SetRunStatus(PbMMInGameStatus? status)
    {
        if (status != null)
            DataManager.MMIngame.SetMMInGameStatus(status);
    }

    /// <summary>
    /// Copies just what the reply contains, so a reply that carries only exp leaves the level, the
    /// health and the add-ons as they are.
    /// </summary>
    private static void HandleCSSCMMInGameLevelUp(SCMMInGameLevelUp reply)
    {
        if (reply.level_up_addons.Count > 0)
            Run.MMLevelUpAddOns.Value = reply.level_up_addons;
        if (reply.ShouldSerializeexp())
            Run.MMInGameExp.Value = reply.exp;
        if (reply.ShouldSerializelevel())
            Run.MMInGameLevel.Value = reply.level;
        if (reply.ShouldSerializecurrent_hp())
            Run.MMCurrentHP.Value = reply.current_hp;
        // Here a separate change field decides, not the content. If it is present, the add-ons are
        // copied as they are, even when empty, which lets the server clear them. The next two work
        // the same way.
        if (reply.ShouldSerializeangel_change())
            Run.MMAngelAddOns.Value = reply.angel_addons;
        if (reply.ShouldSerializedevil_change())
            Run.MMDevilAddOn.Value = reply.devil_addon;
        if (reply.ShouldSerializeroulette_change())
            Run.MMRouletteInfo.Value = reply.roulette_infos;
    }

    /// <summary>
    /// Stores the outcome and then sets the current chapter and stage to 0, whatever fields the
    /// reply had. A new run starts at stage 1, so 0 can't be mistaken for one.
    /// </summary>
    private static void EndRun(SCMMExitGame reply)
    {
        // Has to come before MaxChapter is assigned below, because it compares the old record with
        // the reply: 3 against 4 sets the flag, 4 against 4 doesn't.
        if (Hunter.MaxChapter < reply.monster_chapter)
            DataManager.MMUser.CustomData.IsNewChapterOpen.Value = true;
        if (reply.ShouldSerializemax_stage())
            Hunter.MaxStage.Value = reply.max_stage;
        if (reply.ShouldSerializemonster_chapter())
            Hunter.MaxChapter.Value = reply.monster_chapter;
        if (reply.ShouldSerializemonster_level())
            Hunter.MMLevel.Value = reply.monster_level;
        if (reply.ShouldSerializeexp())
            Hunter.MMExp.Value = reply.exp;
        (Hunter.CurrentChapter.Value, Hunter.CurrentStage.Value) = (0, 0);
    }
}
