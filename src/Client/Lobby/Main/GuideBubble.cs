using System.Collections;
using Kiv.Client.Models;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Tables.Config;
using Kiv.Tables.Guides;

namespace Kiv.Client.Lobby;

/// <summary>The speech bubble below the quests' button: open quests, with a tip now and then.</summary>
internal static class GuideBubble
{
    public static IEnumerator Run(ProxyData_Lobby view)
    {
        yield return Pause("LobbyTipInitialDelayInMs", 0);
        while (true)
        {
            foreach (var message in Messages())
            {
                (view.GrowthGuideTipText.Value, view.ActiveGrowthGuideSpeechBubble.Value) = (message, true);
                yield return Pause("LobbyTipVisibleTimeInMs", 3000);
                view.ActiveGrowthGuideSpeechBubble.Value = false;
                yield return Pause("LobbyTipInvisibleTimeInMs", 1000);
            }
            yield return null;
        }
    }

    private static IEnumerable<string> Messages()
    {
        var tipEvery = Setting("LobbyTipInsertMultiplier", 4);
        foreach (var (index, quest) in OpenQuests().Take(Setting("LobbyQuestPreviewCount", 5)).ToList().Index())
        {
            if (tipEvery > 0 && index % tipEvery == 0 && GrowthGuideTipsTable.Get().GetTip() is { Length: > 0 } tip)
                yield return tip;
            if (QuestModelHelper.GetQuestProgressLabel(quest) is { } progress)
                yield return progress;
        }
    }

    private static IEnumerable<PbQuestEntry> OpenQuests()
    {
        var quests = DataManager.Quest.CustomData;
        return quests.DailyQuestContext.Value.DailyQuests.Concat(quests.MainQuestContext.Value.MainQuests).Where(static quest => !quest.rewarded);
    }

    private static Wait Pause(string key, int fallback) => Wait.Seconds(Setting(key, fallback) / 1000f);

    private static int Setting(string key, int fallback) => ConfigGlobalTable.GetInt($"GrowthGuide:{key}", fallback);
}
