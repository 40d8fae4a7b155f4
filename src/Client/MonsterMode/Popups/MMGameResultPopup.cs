/*
 * Shows the outcome of a run and lets the account's experience grow from its value before the run
 * to the one after it. The caller sets the properties and then steps through Present, which fills
 * the fixed parts once and redraws the experience through ShowExp on each step. The routine lasts
 * as long as the popup, so a caller can wait for it before going on.
 */
using System.Collections;
using System.Numerics;
using Kiv.Client.Widgets;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>Shows how far the player got in a run, and the rewards.</summary>
public sealed class MMGameResultPopup() : FrozenPopup(UISlotType.kMMResult_Popup)
{
    private const float FillSeconds = 2;

    public required int Chapter { get; init; }

    /// <summary>The number of rooms that the player has won.</summary>
    public required int Rooms { get; init; }
    public bool IsCleared { get; init; }
    public bool IsNewRecord { get; init; }

    /// <summary>The account's experience after the run.</summary>
    public long AccountExp { get; init; }
    /// <summary>
    /// What the run added. The animation starts at AccountExp minus this value.
    /// </summary>
    public long AccountExpDelta { get; init; }
    public IEnumerable<PbItem> RewardItems { get; init; } = [];

    /// <summary>Shows the result. The routine ends when the player has closed the popup.</summary>
    public IEnumerator Present()
    {
        var view = Open<ProxyData_MMResultPopup>();
        SoundClipController.Instance.PlayFXClip("level_up");
        view.ChapterLabel.Value = $"{Chapter}";
        view.StageLevelLabel.Value = $"{Rooms}";
        view.Title.Value = I18N.Get(IsCleared ? "MM_POPUP:WORD_CLEARED" : "MM_POPUP:WORD_FAILED");
        view.NewRecordGroup.Value = IsNewRecord;
        view.PlayerLevelGroup.Value = true;
        view.OkayButton.Value = Unload;
        // Has to be filled before the sheet is sized, as the width depends on the count: 3 rewards
        // give 488, raised to 1080; 7 give 1096; 9 give 1400, cut to 1256.
        view.ResultItemList.Value = [.. RewardItems.OrderBy(item => item.item_id).Select(MailRewardSlotScrollItemData.Create)];
        // Make the popup wide enough to show up to eight rewards without scrolling.
        view.Sheet.SetValue(ProxyData.JOVRectTransformField.ERectTransformCommand.kSizeDelta,
            new Vector2(Math.Clamp(view.ResultItemList.Value.Count * 152 + 32, 1080, 1256), 620));
        // Uses unscaled time because this popup pauses the run's clock. The loop goes on after the
        // bar is filled, since only unloading ends it.
        for (var age = 0f; !AlreadyUnloaded; age += Host.Current.Clock.UnscaledDelta)
        {
            // With 500 after the run and a gain of 100, the display starts at 400 and reaches 500
            // after FillSeconds, slowing down towards the end.
            ShowExp(view, AccountExp - AccountExpDelta * (1 - JOVEasing.Filter01(EJOVEasingType.kQuadraticOut, MathF.Min(1, age / FillSeconds))));
            yield return null;
        }
    }

    /// <summary>
    /// Derives the level from the experience, so the label rises when the animation passes a
    /// threshold. This needs rows in ascending order of AccrueExp. With thresholds 0, 100 and 300,
    /// an experience of 150 and 200 needed for the next level, it shows 50/200 and a quarter. Below
    /// the first row or at the last one, the text is empty and the slider full.
    /// </summary>
    private static void ShowExp(ProxyData_MMResultPopup view, float exp)
    {
        var rows = MMUserExpTable.Get()?.Rows ?? [];
        var reached = rows.LastOrDefault(row => row.AccrueExp <= exp);
        var next = rows.FirstOrDefault(row => row.AccrueExp > exp);
        view.PlayerLevelLabel.Value = $"{reached?.Level ?? 1}";
        (view.PlayerExpLabel.Value, view.PlayerLevelSlider.Value) = reached == null || next == null
            ? ("", 1)
            : ($"{MathF.Round(exp - reached.AccrueExp)}/{next.NeedExp}", next.NeedExp < 1 ? 1 : (exp - reached.AccrueExp) / next.NeedExp);
    }
}

public sealed class ProxyData_MMResultPopup : ProxyData
{
    public readonly StringField Title = new(), StageLevelLabel = new(), ChapterLabel = new(), PlayerLevelLabel = new(), PlayerExpLabel = new();
    public readonly BoolField NewRecordGroup = new(), PlayerLevelGroup = new();
    public readonly SliderField PlayerLevelSlider = new();
    public readonly ButtonField OkayButton = new();
    public readonly ItemDataListField ResultItemList = new();
    public readonly JOVRectTransformField Sheet = new();
}
