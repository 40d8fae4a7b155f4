/*
 * Handles a client's requests during a run of the monster mode and pays for it at the end. Enter
 * begins a run or resumes the open one, which is kept in the account's Hunter. Clear, LevelUp,
 * Meet, Buy and Revive fetch it from there through RunOf, and are refused when there is none. Exit
 * hands over to PayOut, which grants the loot and sets Hunter.Run to null. A failed check usually
 * throws a Refusal, so the checks stand before the step that takes a payment or changes the run.
 */
using Kiv.Tables.Economy;
using Kiv.Tables.Monster;

namespace Kiv.Server;

/// <summary>The requests of a run, from its start to the payment.</summary>
internal static class RunHandlers
{
    /// <summary>In milliseconds. Nobody can clear a room in less time: heroes with the best equipment need at least four seconds.</summary>
    private const int ShortestFight = 2000;

    /// <summary>Ends the open run, if there is one, and pays for the stages that were cleared.</summary>
    public static SCMMExitGame PayOut(Account account)
    {
        var (hunter, reply) = (Hunter.Of(account), new SCMMExitGame());
        // Without an open run nothing is granted, and the reply only carries the current values.
        // The run is set to null below, so a second call can't pay for it again.
        if (hunter.Run is { } run)
        {
            var pieces = run.Loot.FindAll(item => Gear.IsPiece(item.ItemID));
            var counted = run.Loot.FindAll(item => !Gear.IsPiece(item.ItemID));
            counted.Add(new(EMoneyType.kRedVirir.ToItemID(), run.RedVirir));
            // Counts of the same item are added up first, so red virir from the loot and from
            // run.RedVirir become one reward. Items with a sum of 0 are left out.
            reply.rewards.AddRange(counted.GroupBy(item => item.ItemID, item => item.Count).Where(same => same.Sum() > 0)
                .Select(same => account.Inventory.Grant(same.Key, same.Sum())));
            // Pieces of gear beyond the free room are dropped, since the run that held them ends
            // here.
            reply.rewards.AddRange(account.Inventory.Grant(pieces.Take(account.Get<Gear>().Room)));
            // Experience stops at the last row of the table. If that row is at 1000 and the hunter
            // has 950, a run worth 120 adds only 50; a hunter at or above the end gains 0.
            var gained = Math.Clamp(MMUserExpTable.Get()!.Rows[^1].AccrueExp - hunter.Exp, 0, run.AccountExp);
            (reply.exp_delta, hunter.Exp, hunter.Run) = (gained, hunter.Exp + gained, null);
            hunter.NoteCleared(run.Chapter, run.Cleared);
        }
        reply.exp = hunter.Exp;
        reply.monster_level = hunter.Level;
        reply.monster_chapter = hunter.MaxChapter;
        reply.max_stage = hunter.MaxStage;
        return reply;
    }

    [Handler]
    private static SCMMEnterGame Enter(Call call, CSMMEnterGame request)
    {
        var (hunter, reply) = (Hunter.Of(call.Me), new SCMMEnterGame { chapter = request.chapter });
        reply.golden_key_refresh_ts = GoldenKeys.Refill(call.Me).CountedFrom;
        if (request.ShouldSerializestage_id())
        {
            // Without an open run the left side is null, which equals no chapter, so the next line
            // can rely on a run.
            Refusal.Unless(hunter.Run?.Chapter == request.chapter, EC_MM_RESUME_CHAPTER_MISMATCH);
            Refusal.Unless(hunter.Run.ResumeStage == request.stage_id && hunter.Run.Waiting != null, EC_MM_RESUME_STAGE_MISMATCH);
        }
        else
        {
            var chapter = MMChaptersTable.GetTableRow(request.chapter);
            Refusal.If(hunter.Run != null, EC_MM_ALREADY_IN_STAGE);
            Refusal.Unless(call.Me.HasUnlocked(ContentsUnlockTable.EContentType.kContents, (int)EUnlockIdForContents.kMonsterMode),
                EC_MM_CHAPTER_UNABLE_TO_ENTER);
            Refusal.If(chapter == null || request.chapter > hunter.MaxChapter, EC_MM_CHAPTER_UNABLE_TO_ENTER);
            // The keys are taken before the run begins, so a player who lacks them gets no run.
            // The refill at the top comes first, so that new keys count here.
            reply.remove_items.Add(call.Me.Inventory.Take(GoldenKeys.Item, chapter.RequiredKey, EC_MM_INSUFFICIENT_TICKET));
            hunter.Run = Run.Begin(call.Me, request.chapter);
            // The time for the first room counts from here; resuming a run leaves it alone.
            hunter.Run.ReadyAt = call.Server.WallclockInMs;
        }
        (reply.stage_id, reply.in_game_status) = (hunter.Run.ResumeStage, hunter.Run.Describe());
        TellFriends(call);
        return reply;
    }

    [Handler]
    private static SCMMClearStage Clear(Call call, CSMMClearStage request)
    {
        var run = RunOf(call);
        TellFriends(call);
        // The reported health can only lower the stored one: at 50, a report of 80 stays 50, and 0
        // becomes 1.
        if (request.stage_id <= run.Cleared)
        {
            // After a restart, the client reports the room that was cleared last once more. The damage from the interrupted fight remains.
            run.HP = Math.Clamp(request.current_hp, 1, run.HP);
            return new() { result = EC_MM_ALREADY_CLEARED_STAGE };
        }
        Refusal.Unless(run.Waiting?.StageNo == request.stage_id, EC_MM_RESUME_STAGE_MISMATCH);
        // A clear 1500 ms after the last one is refused, and one after 2000 ms passes. A negative
        // difference passes too, so a clock that was set back doesn't block the run.
        Refusal.If(call.Server.WallclockInMs - run.ReadyAt is >= 0 and < ShortestFight, EC_MM_RESUME_STAGE_MISMATCH);
        run.ReadyAt = call.Server.WallclockInMs;
        run.Clear(call, request, run.Waiting);
        return new() { in_game_status = run.Describe() };
    }

    [Handler]
    private static SCMMInGameLevelUp LevelUp(Call call, CSMMInGameLevelUp request) => RunOf(call).LevelUp(call.Random, request.level_up_addon);

    [Handler]
    private static SCMMEncounterNPC Meet(Call call, CSMMEncounterNPC request) => RunOf(call).Meet(request.object_type, request.index);

    [Handler]
    private static SCMMEncounterBlackMarket Buy(Call call, CSMMEncounterBlackMarket request)
    {
        var (run, reply) = (RunOf(call), new SCMMEncounterBlackMarket());
        var ware = run.Wares.ElementAtOrDefault(request.product_index);
        Refusal.Unless(ware is { IsSoldOut: false }, EC_MM_ENCOUNTER_OBJECT_INVALID_INDEX);
        reply.remove_items.Add(MonsterShop.Pay(call.Me, ware.Money, ware.Price));
        reply.get_items.AddRange(MonsterShop.Hand(call.Me, [new(ware.Item, ware.Count)]));
        // The ware is marked and not removed, because the client names wares by index and the
        // others must keep theirs.
        run.Wares[request.product_index] = ware with { IsSoldOut = true };
        reply.black_market_products.AddRange(run.DescribeWares());
        return reply;
    }

    [Handler]
    private static SCMMRevive Revive(Call call, CSMMRevive request)
    {
        var (run, cost) = (RunOf(call), MMConfigGeneralTable.GetInt("MMUser:RevivalCost"));
        Refusal.If(run.RevivalsLeft < 1, EC_MM_REVIVE_CANNOT_REVIVE_ANYMORE);
        if (call.Me.Inventory.Diamond < cost)
            return new() { result = EC_MM_REVIVE_NOT_ENOUGH_MONEY, revive_left = run.RevivalsLeft };
        run.HP = run.MaxHP;
        // The count is lowered before it is read, so the reply shows what is left after this
        // revival.
        return new() { revive_left = --run.RevivalsLeft, money_info = call.Me.Inventory.Charge(EMoneyType.kDiamond, cost) };
    }

    [Handler]
    private static SCMMExitGame Exit(Call call, CSMMExitGame request)
    {
        // RunOf isn't used here, so leaving works without an open run as well.
        SoloActivity.End(call.Me);
        return PayOut(call.Me);
    }

    /// <summary>Shows the player as busy, since clients can't show invitations during a run.</summary>
    private static void TellFriends(Call call) => SoloActivity.Begin(call.Me, PlayerStatus.PS_MINI_GAME_PLAY);

    private static Run RunOf(Call call) => call.Me.Get<Hunter>().Run ?? throw new Refusal(EC_MM_REVIVE_NOT_IN_PLAYING);
}
