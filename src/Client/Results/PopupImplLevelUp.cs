using System.Collections;
using Kiv.Client.Figures;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Rewards;

namespace Kiv.Client.Results;

/// <summary>Celebrates a new level, and lists the features that it unlocks.</summary>
public sealed class PopupImplLevelUp() : PopupImpl(UISlotType.kScoreResult_LevelUp)
{
    /// <summary>There is room for this many features. A longer list scrolls.</summary>
    private const int VisibleFeatures = 3;

    private const float FeatureDelay = 1, SecondsBack = 1.5f, NoticeSeconds = 2;

    /// <summary>False for levels that unlock nothing, such as those of the Monster Mode.</summary>
    public bool ShowsUnlockedFeatures { get; init; } = true;

    /// <summary>Shows the popup. The routine ends when the player has pressed OK.</summary>
    /// <param name="isPaid">True if a match or a lesson raised the level. The player then also gets coins and gems for it.</param>
    public IEnumerator Present(int prevLevel, int curLevel, StSlotCharacter figure, Sprite? backdrop = null, bool isPaid = false)
    {
        var view = Open<ProxyData_LevelupUI>();
        SoundClipController.Instance.PlayFXClip("level_up");
        view.PrevLevel.Value = I18N.Format("COMMON:WORD_LV", prevLevel);
        view.LevelTextInStarImage.Value = $"{curLevel}";
        view.OnConfirm.Value = Unload;
        view.Place.ShowFigure(figure, JOVMeshCharacter.EState.kLevelUp, JOVMeshPet.EState.kHappy, teamColor: TeamColorHelper.GetOwnerColorIndex(figure));
        view.Background.Value = backdrop ?? FinishedMatch.LoadBackdrop("sea");
        if (isPaid && LevelRewards.Between(prevLevel, curLevel) is [var coins, var gems])
        {
            view.HasRewards.Value = true;
            view.Coins.Value = $"+{coins.Count}";
            view.Gems.Value = $"+{gems.Count}";
        }
        var rows = ShowsUnlockedFeatures ? Unlock(prevLevel, curLevel) : [];
        view.HasUnlockedFeatures.Value = rows.Count > 0;
        view.Features.SetPreferredHeight(66 + 92 * Math.Min(rows.Count, VisibleFeatures));
        view.ActiveToNextMessage.Value = rows.Count == 0;
        if (rows.Count > 0)
        {
            yield return WaitWhileOpen(FeatureDelay);
            if (AlreadyUnloaded)
                yield break;
            view.UnlockedFeatureList.Value = rows;
            // The rows come in one after another. The most useful ones are at the top, so the list then goes back there.
            view.UnlockedFeatureList.ScrollContainer(3, 0.5f, ETweenType.kLinear, () =>
            {
                view.UnlockedFeatureList.JumpDataIndex(0, tweenType: ETweenType.kLinear, tweenTime: SecondsBack);
                view.ActiveToNextMessage.Value = true;
            });
            view.ActiveUnlockedFeaturesNotice.Value = true;
            yield return WaitWhileOpen(NoticeSeconds);
            view.ActiveUnlockedFeaturesNotice.Value = false;
        }
        // Don't wait for another frame, because nothing would be on the screen in it.
        if (!AlreadyUnloaded)
            yield return Wait.Until(() => AlreadyUnloaded);
    }

    /// <summary>Marks the new skills as new, and stores the feature that the lobby will announce. Returns the rows, with the most useful first.</summary>
    private static List<JOVScrollItemData> Unlock(int prevLevel, int curLevel)
    {
        var table = ContentsUnlockTable.GetDefault();
        var opened = Enumerable.Range(prevLevel + 1, Math.Max(0, curLevel - prevLevel))
            .SelectMany(level => table.GetContentsByContents(ContentsUnlockTable.EConditionType.kLevel, level)).ToList();
        if (opened.FindLast(static content => content.UnlockNotifyInLobby && content.Category == (int)ContentsUnlockTable.EContentType.kContents) is { } last)
            DataManager.User.CustomData.UnlockContentsIDToNotify.Value = last.DataId;
        var rows = opened.Where(static content => content.UnlockNotify).Select(UnlockedFeatureScrollItemData.Of).ToList();
        DataManager.Inventory.OnUnlockedSkills(
            rows.Where(static row => row.CategoryType == ContentsUnlockTable.EContentType.kSkill).Select(static row => row.DataId));
        return [.. rows.OrderBy(static row => row.VisualPriority)];
    }

    private Wait WaitWhileOpen(float seconds)
    {
        var until = Host.Current.Clock.UnscaledTime + seconds;
        return Wait.Until(() => AlreadyUnloaded || Host.Current.Clock.UnscaledTime >= until);
    }
}

public sealed class ProxyData_LevelupUI : ProxyData
{
    public readonly StringField PrevLevel = new(), LevelTextInStarImage = new(), Coins = new(), Gems = new();
    public readonly SpriteField Background = new();
    public readonly BoolField HasRewards = new(), HasUnlockedFeatures = new(), ActiveToNextMessage = new(), ActiveUnlockedFeaturesNotice = new();
    public readonly ButtonField OnConfirm = new();
    public readonly ItemDataListField UnlockedFeatureList = new();
    public readonly LayoutElementField Features = new();
    public readonly ResultPlace Place = new();
}
