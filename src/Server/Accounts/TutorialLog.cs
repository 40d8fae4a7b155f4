using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Economy.Rewards;
using Kiv.Tables.Menus;

namespace Kiv.Server;

/// <summary>
/// Records which tutorials an account has completed. Each pays its reward once, but a skipped tutorial pays no experience.
/// </summary>
internal static class TutorialLog
{
    private const int BitsInWord = 64;

    /// <summary>
    /// Needs no login, because players do the first tutorial before they log in. The reply contains all flags, because the client replaces
    /// its own flags with them.
    /// </summary>
    [Handler(IsOpen = true)]
    private static SCTutorialLog Report(Call call, CSTutorialLog request)
    {
        var reply = new SCTutorialLog();
        if (call.Find(call.Client.OpenId) is not { } account)
            return reply;
        if (request.state == TutorialState.TUTORIAL_START)
            SoloActivity.Begin(account, request.is_trial ? PlayerStatus.PS_ON_TRIAL : PlayerStatus.PS_ON_TUTORIAL);
        else
            SoloActivity.End(account);
        var isNew = request.state is TutorialState.TUTORIAL_FINISH or TutorialState.TUTORIAL_SKIP
            && TryClear(account.Profile.TutorialFlags, request.tutorial_id);
        if (isNew && TutorialTable.GetTableRow(request.tutorial_id) is { RewardAmount: > 0 } row
            && (request.state == TutorialState.TUTORIAL_FINISH || row.RewardItemID != EMoneyType.kExp.ToItemID()))
            reply.reward = Pay(account, row);
        if (request.state == TutorialState.TUTORIAL_FINISH && TrainingMenuTable.Get()!.Rows.Any(training => training.TutorialID == request.tutorial_id))
            account.Report(EQuestType.kTraining, subject: request.tutorial_id);
        reply.tutorial_flags.AddRange(account.Profile.TutorialFlags);
        return reply;
    }

    /// <summary>
    /// If the reward brings a new level, the gifts for that level are granted too. The reply only has room for the tutorial's own reward.
    /// </summary>
    private static PbAddedItem Pay(Account account, TutorialTable.TutorialData row)
    {
        var level = account.Profile.Level;
        var reward = account.Inventory.Grant(row.RewardItemID, row.RewardAmount);
        account.Give(LevelRewards.Between(level, account.Profile.Level));
        return reward;
    }

    /// <summary>Returns false if the tutorial was completed before or has no bit.</summary>
    private static bool TryClear(List<long> flags, int tutorial)
    {
        if (tutorial < 1 || tutorial > flags.Count * BitsInWord)
            return false;
        var (word, bit) = Math.DivRem(tutorial - 1, BitsInWord);
        var before = flags[word];
        flags[word] |= 1L << bit;
        return flags[word] != before;
    }
}
