/*
 * Builds the quest window from its template without a server, fills its bound values by hand, and
 * checks that a click on a row reaches that row's delegate.
 */
using Kiv.Client.Events;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;

namespace Kiv.Journeys.Events;

/// <summary>Shows views that no screen uses, with invented content.</summary>
internal static class SpareViewJourneys
{
    [Journey("Events")]
    private static void Shows_the_quest_window_with_brief_rows(Driver game)
    {
        game.Prepare();
        var root = UiTemplates.Current.Create("UI/Quests/points", KivUIs.Instance.UICamera.Object.Children[0])!.Get<JOVProxyRoot>()!;
        root.Init();
        root.UpdateBindingProxy();
        // Starts at -1, which no row stands for, so the final check can tell a missing click from
        // a click on row 0.
        var (view, opened) = ((ProxyData_Quest)root.ProxyData!, -1);
        view.QuestScrollData.Value =
        [
            .. new[] { "Win 3 matches", "Reach level 3", "Pop 3 opponents" }.Select((text, done) => new LobbyQuestScrollItemData
            {
                QuestType = (LobbyQuestScrollItemData.EQuestType)(done % 2), Description = text, ProgressLabelText = $"{done} / 3",
                ProgressRatio = done / 3f, OpenViewDelegate = () => opened = done,
            }),
        ];
        (view.TextDailyPoint.Value, view.TextWeelypoint.Value, view.SilderDailyActivePoint.Value) = ("40", "40", 0.4f);
        // The index runs on through the daily and the weekly sets, so the labels read 20, 40, 60
        // and so on. The first set is complete, the second can be claimed, and the rest are
        // disabled.
        foreach (var (place, set) in view.DailyPointRewardSets.Concat(view.WeeklyPointRewardSets).Index())
        {
            set.Label.Value = $"{20 * (place + 1)}";
            (set.ActiveCompleteGroup.Value, set.ActiveEnabledButton.Value, set.ActiveDisabledButton.Value) = (place == 0, place == 1, place > 1);
        }

        var (tooltip, line) = (view.DailyPointRewardTooltip[2], view.DailyPointRewardTooltip[2].RewardLayouts[0]);
        tooltip.Activation.Value = line.Activation.Value = true;
        (line.RewardSprite.Value, line.RewardNameLabel.Value, line.RewardQuantityLabel.Value) = (UIResourceWrapper.LoadItemSprite(1001), "Coins", "300");
        game.Look("points");
        game.Row(1).Click("Quest");
        // Each delegate stores the index of its own row, so the second row gives 1.
        game.Equal(1, opened);
    }
}
