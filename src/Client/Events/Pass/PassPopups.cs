/*
 * Contains four popups of the pass: the start of a season, the hint about premium quests, the
 * rewards of an opened box and the preview of a reward. In each one, Show must call Load before it
 * reads ProxyRef, and the buttons then lead to Unload or ClosePopup. Only the season popup keeps a
 * state beyond its own life: it stores the number of the last season shown, and
 * CanShowSeasonStartPopup reads it back.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Items;

namespace Kiv.Client.Events;

/// <param name="onClose">Runs when the player closes the window, but not when the lobby does.</param>
public sealed class PopupImplBubblePassSeasonStart(Action onClose) : PopupImpl<AllowBackBtn>(UISlotType.kBubblePass_SeasonStartPopup)
{
    /// <summary>
    /// Seasons are compared by number. With 4 stored and season 5 running, the popup is due. Once
    /// MarkAsShown has stored 5, it isn't due again until the record reaches 6.
    /// </summary>
    public static bool CanShowSeasonStartPopup => DataManager.BubblePass.IsInSeason && LastShownSeason < StageImplBubblePass.Record.season;

    public static int LastShownSeason
    {
        get => Host.Current.Preferences.GetInt(Key);
        set => QuestScreens.Remember(Key, value);
    }

    /// <summary>
    /// Gives accounts with different hash beginnings their own key. The first eight characters are
    /// read as a hexadecimal number, so "0000001A" gives 26. PadRight keeps the range valid for a
    /// shorter hash, but a character that isn't a hexadecimal digit makes ToInt32 throw.
    /// </summary>
    private static string Key => $"LastBubblePassSeason{Convert.ToInt32(DataManager.User.LoginIDHash.PadRight(8, '0')[..8], 16)}";

    public static void MarkAsShown() => LastShownSeason = StageImplBubblePass.Record.season;

    public override void Show()
    {
        Load();
        var view = (ProxyData_BubblePass_SeasonStartPopup)ProxyRef!;
        var season = StageImplBubblePass.Record.season;
        var pass = DataManager.BubblePass;
        view.LabelSeasonNumber.Value = $"{season}";
        view.LabelSeason.Value = I18N.Format("BPASS:WORD_SEASON_COUNT", season);
        view.LabelTerm.Value = DateTimeUtility.PeriodWithTimeToString(pass.SeasonStart, pass.SeasonEnd);
        view.ButtonConfirm.Value = () => ClosePopup();
        base.Show();
    }

    /// <summary>
    /// The season is marked and the popup unloaded before onClose runs, so the callback already
    /// finds the season shown.
    /// </summary>
    public override bool ClosePopup()
    {
        MarkAsShown();
        Unload();
        onClose();
        return true;
    }
}

public sealed class ProxyData_BubblePass_SeasonStartPopup : ProxyData
{
    public readonly StringField LabelSeason = new(), LabelSeasonNumber = new(), LabelTerm = new();
    public readonly ButtonField ButtonConfirm = new();
}

public sealed class PopupImplBubblePassPremiumQuestInfo(Action onPurchase)
    : PopupImpl<AllowBackBtn>(UISlotType.kBubblePass_PremiumQuestInfoPopup)
{
    /// <summary>
    /// Both buttons close the popup. Combined delegates run in order, so onPurchase starts only
    /// after Unload.
    /// </summary>
    public override void Show()
    {
        Load();
        var view = (ProxyData_BubblePass_PremiumQuestInfoPopup)ProxyRef!;
        (view.ButtonConfirm.Value, view.ButtonPurchase.Value) = (Unload, Unload + onPurchase);
        base.Show();
    }
}

public sealed class ProxyData_BubblePass_PremiumQuestInfoPopup : ProxyData
{
    public readonly ButtonField ButtonPurchase = new(), ButtonConfirm = new();
}

/// <summary>Shows the rewards of an opened box. The template plays the sounds.</summary>
public sealed class PopupImplBubblePassRewardBoxOpen(List<PbAddedItem> rewards) : PopupImpl(UISlotType.kBubblePass_RewardBoxOpenPopup)
{
    public override void Show()
    {
        Load();
        var view = (ProxyData_BubblePass_RewardBoxOpenPopup)ProxyRef!;
        view.ConfirmButton.Value = Unload;
        view.RewardItemDataList.Value = [.. rewards.Select(added => MailRewardSlotScrollItemData.Create(added.item))];
        base.Show();
    }
}

public sealed class ProxyData_BubblePass_RewardBoxOpenPopup : ProxyData
{
    public readonly ButtonField ConfirmButton = new();
    public readonly ItemDataListField RewardItemDataList = new();
}

/// <summary>Shows a reward on a character, together with the rest of its set.</summary>
public sealed class PopupImplBubblePassRewardPreview(ItemCount clicked, List<ItemCount> set)
    : PopupImpl<AllowBackBtn>(UISlotType.kBubblePass_RewardPreviewPopup)
{
    public override void Show()
    {
        Load();
        base.Show();
        var view = (ProxyData_BubblePass_RewardPreviewPopup)ProxyRef!;
        // For a balloon only the clicked item is listed, for other rewards the whole set.
        view.PreviewItems.Show(FittingStand.IsBalloon(clicked.ItemID) ? [clicked] : set);
        // The notice appears exactly when TryOn returns false.
        view.ActiveCharacterNotAcquired.Value = !new FittingStand(view.HolderPlayer).TryOn(clicked, set);
        view.ButtonClose.Value = Unload;
    }
}

public sealed class ProxyData_BubblePass_RewardPreviewPopup : ProxyData
{
    public readonly BoolField ActiveCharacterNotAcquired = new();
    public readonly ButtonField ButtonClose = new();
    public readonly GameControlHolderField HolderPlayer = new();
    public RewardIcons PreviewItems = null!;
}
