using Kiv.Client.Events;
using Kiv.Client.Lobby;
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy;

namespace Kiv.Client.Results;

/// <summary>Announces a feature that has just been unlocked.</summary>
public sealed class PopupImplNotifyUnlockedContents() : PopupImpl<AllowBackBtn>(UISlotType.kUnlockedContents_Popup)
{
    private Action? _onClosed;

    /// <param name="onClosed">Runs when the player has closed the popup, but not when the lobby does.</param>
    /// <param name="follow">Opens the feature; null hides the button for it.</param>
    public void Show(ContentsUnlockTable.ContentsUnlockData content, Action onClosed, Action? follow = null)
    {
        var view = Open<ProxyData_UnlockedContentsPopup>();
        view.Name.Value = I18N.Get(content.Name);
        view.Desc.Value = I18N.Get(content.ContentsDescrption);
        view.Image.Value = JOVResources.Load<Sprite>(content.Spritepath);
        view.ActiveShortCutButton.Value = follow != null;
        view.OkButton.Value = () => ClosePopup();
        view.ShortCutButton.Value = () =>
        {
            Unload();
            Forget();
            follow?.Invoke();
            onClosed();
        };
        _onClosed = onClosed;
    }

    public override bool ClosePopup()
    {
        Unload();
        Forget();
        _onClosed?.Invoke();
        return true;
    }

    private static void Forget() => DataManager.User.CustomData.UnlockContentsIDToNotify.Value = 0;
}

/// <summary>Shows the popup once, on the first visit to the lobby after the new level.</summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplUnlockedContents : StageImpl, IEntryPopup
{
    private const string StoredKey = "UnlockedContents";

    private readonly PopupImplNotifyUnlockedContents _popup = new();

    public IEnumerable<UISlotType> EntrySlots => Waiting == null ? [] : [UISlotType.kUnlockedContents_Popup];

    private static DataField<int> WaitingId => DataManager.User.CustomData.UnlockContentsIDToNotify;

    private static ContentsUnlockTable.ContentsUnlockData? Waiting =>
        ContentsUnlockTable.GetDefault().GetContentsUnlock(ContentsUnlockTable.EContentType.kContents, WaitingId);

    /// <summary>The announcement is also stored on the device, because the player may close the game before the next visit to the lobby.</summary>
    public override void InitializeOnce() => WaitingId.OnChanged += static id => PlayerPreferences.Set(StoredKey, id);

    public override void EnterStage()
    {
        if (WaitingId == 0 && PlayerPreferences.GetInt(StoredKey) is > 0 and var stored)
            WaitingId.Value = stored;
    }

    public void ShowAtEntry(UISlotType slot, Action next)
    {
        if (Waiting is not { } content)
            next();
        else
            _popup.Show(content, next, QuestScreens.Shortcut(content));
    }

    public override void ExitStage(StageEnum targetStage)
    {
        if (_popup.IsShowing)
            _popup.Unload();
        base.ExitStage(targetStage);
    }
}

public sealed class ProxyData_UnlockedContentsPopup : ProxyData
{
    public readonly StringField Name = new(), Desc = new();
    public readonly SpriteField Image = new();
    public readonly BoolField ActiveShortCutButton = new();
    public readonly ButtonField OkButton = new(), ShortCutButton = new();
}
