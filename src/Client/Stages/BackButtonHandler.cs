using Kiv.Client.Match;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using static Kiv.Client.Stages.UISceneManager;

namespace Kiv.Client.Stages;

/// <summary>
/// Defines what the back key does in each stage. The back key is Escape, when it is released, or the right button of a game pad.
/// </summary>
public static class BackButtonHandler
{
    public static void OnClickedDefault()
    {
        UiSound.Play(UiSound.Negative);
        if (GoBack() is EMoveBackResult.kCannotClosePopup or EMoveBackResult.kCannotGoBackFurther or EMoveBackResult.kTemporarilyDisabledBackFeature)
            GameStageContainer.Instance.CurrentStageComponent?.TakeBackKey();
    }

    public static void OnClickedLobby()
    {
        if (IsTutorialRunning())
        {
            // During a guide there is no way back, but the player can still quit the game.
            UiSound.Play(UiSound.Negative);
            new PopupImplQuitApplication().Open<ProxyData>();
            return;
        }
        var result = GoBack();
        if (result is EMoveBackResult.kSucceeded or EMoveBackResult.kInBackwardPreMove or EMoveBackResult.kClosedPopup or EMoveBackResult.kCannotGoBackFurther)
            UiSound.Play(UiSound.Negative);
        if (result == EMoveBackResult.kCannotGoBackFurther && GameStageContainer.Instance.CurrentStageComponent?.TakeBackKey() != true)
            new PopupImplQuitApplication().Open<ProxyData>();
    }

    internal static void Update(StageEnum stage)
    {
        // In matches, the menus of the match handle the back key.
        var isMatch = stage is StageEnum.kGamePlay or StageEnum.kTestYRVO or StageEnum.kTutorial or StageEnum.kMinigame;
        EventSystem.Current?.UsesCancelButtons = isMatch;
        var input = Host.Current.Input;
        if (isMatch || !WasUsed(input) && !(stage == StageEnum.kTrainingGround && input.WasPressed(PadButton.Start)))
            return;
        // The player can't see yet what the launch asks behind the splash.
        if (KivUIs.Instance.GetSlotStatus(UISlotType.kLauncher_Splash) != UISlotStatus.kUnloaded)
            return;
        // A change to another stage is waiting. A step back would already apply to the next stage.
        if (IsChangingStage && !HasOpenPopup)
            return;
        if (FindPopupsWayBack() is ISubmit button)
            button.OnSubmit();
        else if (stage == StageEnum.kLobby)
            OnClickedLobby();
        // Players can't leave the waiting room, so the key only closes windows there.
        else if (stage != StageEnum.kScoringMatchingRoom || HasOpenPopup)
            OnClickedDefault();
    }

    private static EMoveBackResult GoBack()
    {
        var result = MoveBack();
        // In a slow frame, the key is pressed and released at once. Without this, the press would also open a menu behind the popup.
        if (result == EMoveBackResult.kClosedPopup)
            EventSystem.Current?.TakeCancel();
        return result;
    }

    /// <summary>The close button of a popup that isn't in the list of open popups, for example during a guide.</summary>
    private static Selectable? FindPopupsWayBack()
    {
        if (HasOpenPopup && !IsTutorialRunning())
            return null;
        if (IsTutorialRunning() || EventSystem.Current is not { IsBrieflyCovered: true })
            return EventSystem.FindCancelButton() is { } button && button.Object.FindAbove<UISlot>() is { IsPopup: true } ? button : null;
        // While the client waits for the server, all buttons are covered, but the player can still close the popup in front.
        var front = KivUIs.Instance.ActivatedSlots.Select(static slot => slot.Value).Where(static slot => slot.IsPopup)
            .MaxBy(static slot => slot.Row.StartSortingOrder);
        return front?.Object.FindAll<Selectable>().Find(static control => control is { IsCancel: true, Answers: true });
    }

    private static bool WasUsed(InputState input)
    {
        if (EventSystem.Current is { WasCancelTaken: true })
            return false;
        // Ignore the key if the window has no focus, because all keys count as released when it loses the focus.
        if (input.WasReleased(Key.Escape))
            return input.HasFocus;
        for (var i = 0; i < input.Pads.Count; i++)
            if (input.Pads[i].WasPressed(PadButton.East))
                return EventSystem.Current is not { UsesKeys: false };
        return false;
    }
}
