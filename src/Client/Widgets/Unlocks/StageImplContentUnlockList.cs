/*
 * Builds the preview of the next unlock level when the stage opens, and takes it down when the
 * stage closes. Open finds that level from the player's own, turns its unlocks into rows and hands
 * them to the popup's fields. The close button, ClosePopup and ExitStage all lead to Close, so
 * telling the popup manager and unloading the view happen in one place.
 */
using Kiv.Tables.Economy;

namespace Kiv.Client.Widgets;

/// <summary>Shows what the player will unlock next, and at which level.</summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplContentUnlockList : StageImpl, IClosePopup
{
    private ProxyData_ContentUnlockPreviewListPopup? _view;

    public override void Open(StageContext? context)
    {
        var table = ContentsUnlockTable.GetDefault();
        var level = table.GetNextUnlockLevelByCurrentLevel(DataManager.User.ServerData.Level.Value);
        List<JOVScrollItemData> rows = [.. table.GetUnlockContentsByLevel(level).Select(UnlockedFeatureScrollItemData.Of)];
        _view = KivUIs.Instance.Open<ProxyData_ContentUnlockPreviewListPopup>(UISlotType.kGlobal_ContentUnlockPreviewPopup);
        // No row or one row uses the single list, two or more the multiple one. The sheet's height
        // follows the same split: two rows give 182 + 92 * 2 = 366, four would give 550 and are
        // cut to 540, and the single list gets 486.
        _view.ContentListForMultipleActivation.Value = rows.Count > 1;
        _view.ContentListForSingleActivation.Value = rows.Count <= 1;
        (rows.Count > 1 ? _view.ContentListForMultiple : _view.ContentListForSingle).Value = rows;
        _view.MessageLabel.Value = I18N.Format("OPEN:MSG_NOT_ENOUGH_LEVEL", level);
        // The window is as high as its rows. A longer list scrolls.
        _view.Sheet.SetPreferredHeight(Math.Min(540, rows.Count > 1 ? 182 + 92 * rows.Count : 486));
        _view.CloseButton.Value = () => Close();
        base.Open(context);
        UISceneManager.OnPopupOpened(this);
    }

    public override bool Close()
    {
        UISceneManager.OnPopupClosed(this);
        _view.Unload();
        _view = null;
        return base.Close();
    }

    public override void ExitStage(StageEnum targetStage)
    {
        Close();
        base.ExitStage(targetStage);
    }

    public bool CanClosePopup() => true;

    public bool ClosePopup() => Close();
}

public sealed class ProxyData_ContentUnlockPreviewListPopup : ProxyData
{
    public readonly ButtonField CloseButton = new();
    public readonly StringField TitleLabel = new(), MessageLabel = new();
    public readonly BoolField ContentListForMultipleActivation = new(), ContentListForSingleActivation = new();
    public readonly ItemDataListField ContentListForMultiple = new(), ContentListForSingle = new();
    public readonly LayoutElementField Sheet = new();
}
