using System.Collections;
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables.Paths;
using R3;
using static Kiv.Client.Ui.ProxyData.JOVRectTransformField;

namespace Kiv.Client.Tutorials;

/// <summary>
/// Everything with which a script guides the player: speech, texts, pages, rewards, highlighted controls and the spotlight. All texts are
/// passed as keys.
/// </summary>
public sealed partial class TutorialController_UI : IDisposable
{
    private const float MINIMUM_TIME_TO_SHOW_GUIDE_POPUP = 1;

    private readonly GuideLayer _layer = GuideLayer.Create();
    private readonly CompositeDisposable _disposables = [];
    private readonly SerialDisposable _textBoxWords = new(), _textBoxVoice = new(), _skip = new();
    private ProxyData_GuideTextbox? _textBox;

    /// <summary>Whether the screen behind a speech is darkened.</summary>
    public bool DimsBehindSpeech { get; set; } = true;

    /// <summary>Whether the text box is at the very edge of the screen, where it covers less of a board. Otherwise it is below the top bar.</summary>
    public bool ShowsTextAtEdge { get; set; }

    /// <summary>
    /// Called before each speech. Returns true to show the speech at the top of the screen, because it would cover something at the bottom.
    /// </summary>
    public Func<bool> SpeaksAtTop { get; set; } = static () => false;

    private ProxyData_GuideTextbox TextBox => _textBox ??= KivUIs.Instance.Open<ProxyData_GuideTextbox>(UISlotType.kGuide_GuideTextbox);

    /// <summary>
    /// Lets a character speak these lines, and ends after the last one. Each line needs a row in the speech table,
    /// which names the speaker.
    /// </summary>
    public IEnumerator Speak(params string[] keys) => SpeechWindow.Speak(keys, DimsBehindSpeech, SpeaksAtTop);

    /// <summary>
    /// Shows pages of explanations. Each page stays for at least one second unless it sets another time. Escape closes all of them.
    /// </summary>
    public IEnumerator ShowGuidePopup(params StGuidePopupContents[] pages) => GuidePages.Show(pages, MINIMUM_TIME_TO_SHOW_GUIDE_POPUP, canLeave: true);

    /// <summary>Shows a template that was made for a single lesson. Does nothing if the template doesn't exist.</summary>
    /// <param name="seconds">How long the template is shown. 0 shows it until the guide ends.</param>
    public void ShowExceptionalUI(string name, float seconds)
    {
        if (GuideSlot.AddFrom(ResourcePathUIsTable.GetPath("guide_exceptionals") + name) is not { } added)
            return;
        var removal = Disposable.Create(() => GuideSlot.Remove(added));
        _disposables.Add(removal);
        if (seconds > 0)
            _layer.Host.StartRoutine(RemoveLater());

        IEnumerator RemoveLater()
        {
            yield return Wait.Seconds(seconds);
            removal.Dispose();
        }
    }

    /// <summary>
    /// Shows one line of text at the top of the screen, or in the middle of a locked screen. It stays until it is hidden or the returned
    /// object is disposed.
    /// </summary>
    /// <param name="blockTouch">True to darken and lock the screen behind the text.</param>
    /// <param name="isSpoken">Whether a voice reads the text.</param>
    public IDisposable ShowGuideTextbox(string messageKey, bool blockTouch = false, bool isSpoken = false, object[]? args = null, float shift = 0)
    {
        _textBoxWords.Disposable = TutorialKeys.OnEachDevice(() => TextBox.GuideText.Value = TutorialKeys.Text(messageKey, args ?? []));
        TextBox.LiesInMiddle.Value = blockTouch;
        TextBox.Place.SetValue(ERectTransformCommand.kAnchorPosition, !ShowsTextAtEdge ? new(shift, -62)
            // To the right of a training's name, or to the left of the button that skips the first tutorial.
            : new Vector2(TutorialManager.Instance.IsTraining ? 130 : -80, -8));
        TextBox.EnableTextBoxRoot.Value = true;
        _textBoxVoice.Disposable = isSpoken ? TutorialVoice.Speak(messageKey) : null;
        if (blockTouch)
            Lock(DefaultBlockerAlpha);
        return Disposable.Create(HideGuideTextbox);
    }

    public void HideGuideTextbox()
    {
        _textBoxWords.Disposable = _textBoxVoice.Disposable = null;
        _textBox?.EnableTextBoxRoot.Value = false;
        UnlockAllUIs();
    }

    /// <summary>Says what to press. The press counts while the line is still there.</summary>
    /// <param name="shift">How far the line is to the right of the middle, so that it covers no other texts or buttons.</param>
    public IEnumerator Prompt(string messageKey, IEnumerator press, float shift = 0)
    {
        using (ShowGuideTextbox(messageKey, isSpoken: true, shift: shift))
            yield return press;
    }

    /// <summary>Shows or hides the black bars above and below a scene that plays without the user.</summary>
    public void SetBlackBoxActivation(bool isShown)
    {
        if (TextBox.EnableBlackBox.Value != isShown)
            TextBox.Animator.SendTriggerCondition(isShown ? "show" : "hide");
        TextBox.EnableBlackBox.Value = isShown;
    }

    /// <summary>
    /// Shows the button that skips the tutorial. The button and the Escape key first ask the player to confirm. The clock is paused
    /// meanwhile.
    /// </summary>
    public void ShowSkipButton(Action skip)
    {
        (TextBox.BoolButtonSkip.Value, TextBox.ButtonSkip.Value) = (true, Ask);
        _skip.Disposable = Observable.EveryUpdate().Where(static _ => !SharedOkCancelMessagebox.Instance.IsShowing)
            .Where(static _ => Host.Current.Input.WasStopPressed() && EventSystem.Current is not { WasCancelTaken: true })
            .Subscribe(_ => Ask());

        void Ask() => _disposables.Add(PausedQuestion.Ask(
            I18N.Get("POPUP:WORD_NOTIFICATION"), I18N.Get("TUTORIAL:MSG_SKIP_TUTORIAL"), skip, I18N.Get("TUTORIAL:MSG_CAN_AGAIN_IN_TRAINING")));
    }

    public void HideSkipButton()
    {
        _skip.Disposable = null;
        _textBox?.BoolButtonSkip.Value = false;
    }

    /// <summary>
    /// Shows the button that skips a guide in the lobby or a room, until the returned object is disposed.
    /// </summary>
    /// <param name="place">Chooses the place at which the button covers nothing of the screen.</param>
    public static IDisposable ShowLeaveButton(Action leave, Func<ProxyData_GuideLeave, ProxyData.BoolField> place)
    {
        var button = KivUIs.Instance.Open<ProxyData_GuideLeave>(UISlotType.kGuide_Leave);
        (button.Leave.Value, place(button).Value) = (leave, true);
        return Disposable.Create(static () => KivUIs.Instance.UnloadUI(UISlotType.kGuide_Leave));
    }

    /// <summary>
    /// Calls this action when the player clicks the arrow for going back while the guide locks it, until the returned object is disposed.
    /// </summary>
    public IDisposable OnLockedBackArrow(Action leave) => _layer.Host.On(FramePhase.Input, () =>
    {
        if (_layer.Locker.Object.IsActive && TutorialKeys.WasClicked && GuideMark.AreaOf(Find("TopUserInfo_BackButton")) is { } arrow
            && arrow.Contains(InputHelper.ToCanvas(_layer.Host.Input.PointerPosition)))
            leave();
    }, order: 1);

    /// <summary>
    /// Reports the tutorial as cleared and then shows the reward. The player can't click anything until the server has answered.
    /// </summary>
    public IEnumerator ClearWithReward(ETutorialType type)
    {
        var reply = new SCTutorialLog { result = ErrorCode.EC_SERVER_ERROR };
        BlockTouch();
        yield return TutorialManager.Instance.ReportCleared(type, received => reply = received);
        UnblockTouch();
        yield return ShowRewardPopup(reply);
    }

    /// <summary>Opens the window of a found match. It stays open until the returned object is disposed.</summary>
    public ConfirmView OpenConfirm()
    {
        var view = new ConfirmView();
        _disposables.Add(view);
        return view;
    }

    /// <summary>Shows the reward and ends when the player has closed the window. If there is no reward, a message explains why.</summary>
    public IEnumerator ShowRewardPopup(SCTutorialLog contents)
    {
        if (contents.reward?.item is { } item)
            return new RewardPopup().Show(item);
        var isOpen = true;
        SharedTitledOkMessageBox.Instance.Add(I18N.Get("COMMON:WORD_RECEIVE_REWARD_FAIL"),
            I18N.Get(contents.result == ErrorCode.EC_OK ? "COMMON:MSG_RECEIVE_REWARD_VIA_MAILBOX" : contents.result.ToString()), () => isOpen = false);
        return While(() => isOpen && SharedTitledOkMessageBox.Instance.IsShowing);
    }

    public void Dispose()
    {
        _textBoxWords.Dispose();
        _textBoxVoice.Dispose();
        _skip.Dispose();
        _targets.Dispose();
        _disposables.Dispose();
        KivUIs.Instance.UnloadUI(_textBox);
        _textBox = null;
        _layer.Dispose();
    }

    private static IEnumerator While(Func<bool> holds)
    {
        while (holds())
            yield return null;
    }

    private sealed class RewardPopup() : PopupImpl<AllowBackBtn>(UISlotType.kGuide_RewardPopup)
    {
        public IEnumerator Show(PbItem reward)
        {
            using var shown = Disposable.Create(Unload);
            var view = Open<ProxyData_ReceiveSuccessPopupUI>();
            view.Set(I18N.Get("COMMON:WORD_REWARD"), [reward], Unload);
            view.ButtonLabel.Value = I18N.Get("TUTORIAL_2:POPUP_BUTTON");
            view.ItemIconSprite.Value = UIResourceWrapper.LoadItemSprite(reward.item_id);
            SoundClipController.Instance.PlayFXClip("tutorial_reward");
            using var request = new TargetRequest("kGuide_RewardPopup/OkButton").Open();
            // The keys that continue a speech also close this window.
            do
                yield return null;
            while (IsShowing && !TutorialKeys.WasGameKeyPressed);
        }
    }
}

public sealed class ProxyData_GuideLeave : ProxyData
{
    public readonly ButtonField Leave = new();
    public readonly BoolField LiesInTopBar = new(), LiesBelowTopBar = new(), LiesAtRight = new();
}

public sealed class ProxyData_GuideTextbox : ProxyData
{
    public readonly BoolField EnableTextBoxRoot = new(), LiesInMiddle = new(), EnableBlackBox = new(), BoolButtonSkip = new();
    public readonly StringField GuideText = new();
    public readonly AnimatorField Animator = new();
    public readonly ButtonField ButtonSkip = new();
    public readonly JOVRectTransformField Place = new();
}
