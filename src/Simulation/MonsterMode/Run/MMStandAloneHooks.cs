/*
 * Answers a run's requests on the spot, from the tables and the run's own random numbers, so each
 * reply arrives before the request method returns. StartNewStage calls PrepareStage before it
 * loads the map, and DrawOffers once the level exists, since the offers depend on the hero's
 * add-ons. Each draw advances run.Random, so a changed order gives other results for the same
 * seed.
 */
using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>Takes the server's place in a run without one. The player's account doesn't change.</summary>
internal sealed class MMStandAloneHooks(MMRun run) : IMMRunHooks
{
    private const int TraderOdds = 99;

    private MMGameContext Context => run.Context;

    /// <summary>
    /// Throws until a stage has been started, so PrepareStage can't rely on it.
    /// </summary>
    private MMPlayer Player => run.Level.Player;

    /// <summary>Chooses the map, and whether the gold monster comes.</summary>
    public void PrepareStage(MMStagesTable.MMStagesData stage)
    {
        run.Status.map_id = run.Random.Pick([.. stage.GetMaps().DefaultIfEmpty("")]);
        // The rate is in thousandths: 50 means 5%. No number is drawn unless both conditions
        // before it hold.
        run.Status.has_crumb = !Context.IsPlayerDamagedLastStage && !Context.HasGoldGgomulAppeared
            && run.Random.Next(1000) < MMConfigGeneralTable.GetInt("MMGoldGgomul:AppearRate");
    }

    public void InGameLevelUpRequest(int addOnID, Action<SCMMInGameLevelUp> onReply)
    {
        Player.Health.RestoreHPForLevelUp();
        DrawOffers(run.Status);
        onReply(new() { result = ErrorCode.EC_OK });
    }

    /// <summary>
    /// Leaves the count in the context as it is: with 1 left the reply says 0, and with 0 it
    /// refuses.
    /// </summary>
    public void ReviveRequest(Action<SCMMRevive> onReply) => onReply(Context.CashRevivalLeft < 1
        ? new() { result = ErrorCode.EC_MM_REVIVE_CANNOT_REVIVE_ANYMORE }
        : new() { result = ErrorCode.EC_OK, revive_left = Context.CashRevivalLeft - 1 });

    public void ClearStageRequest(CSMMClearStage request, Action<SCMMClearStage> onReply)
    {
        var isUnhurt = request.hit_count == 0;
        // Filled apart from run.Status. The map and the gold monster are left out, because
        // PrepareStage draws them.
        var status = new PbMMInGameStatus
        {
            earned_red_virir = Context.RedVirir,
            angel_spawn = true,
            devil_spawn = MMEncounters.DetermineDevilAppearance(isPlayerDamaged: !isUnhurt, run.Random),
            roulette_spawn = true,
            roulette_reward_index = run.Random.Next(MMOffers.RouletteSlots),
            black_market_spawn = isUnhurt && !Context.HasBlackMarketAppeared && run.Random.Next(TraderOdds) == 0,
        };
        DrawOffers(status);
        onReply(new() { result = ErrorCode.EC_OK, in_game_status = status });
    }

    public void ExitStageRequest(CSMMExitGame request, Action<SCMMExitGame> onReply) =>
        onReply(new() { result = ErrorCode.EC_OK, exp_delta = 1000, exp = 2000 });

    public void EncounterNPCRequest(MMObjectType objectType, int index, Action<SCMMEncounterNPC> onReply) => onReply(new() { result = ErrorCode.EC_OK });

    /// <summary>
    /// Draws the offers. This is done again after each choice, because the hero may now have the highest possible number of an add-on.
    /// </summary>
    public void DrawOffers(PbMMInGameStatus status)
    {
        int CountOf(int addOnID) => Player.PlayerAddOns.Count(addOn => addOn.AddOnID == addOnID);
        var offers = new MMOffers(Context.CurrentChapter, Player.CharacterID, CountOf, run.Random);
        // Refills the existing lists, so whoever holds one sees the new offers.
        MMRun.Replace(status.level_up_addons, offers.DrawLevelUp());
        MMRun.Replace(status.angel_addons, offers.DrawAngel());
        MMRun.Replace(status.roulette_infos, offers.DrawRoulette(Context.CurrentStageIndex == 0));
        status.devil_addon = offers.DrawDevil();
    }
}
