using System.Collections;
using Kiv.Client.Match;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables.Paths;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>How a script talks to the player: speech, guide text, pages, rewards; targets and the spotlight. Texts are given by their keys.</summary>
public sealed partial class TutorialController_UI : IDisposable
{
    private const float MINIMUM_TIME_TO_SHOW_GUIDE_POPUP = 1;

    private readonly GuideLayer _layer = GuideLayer.Create();
    private readonly CompositeDisposable _disposables = [];
    private readonly SerialDisposable _textBoxVoice = new(), _skip = new();
    private ProxyData_GuideTextbox? _textBox;

    /// <summary>Whether the screen behind a speech is darkened.</summary>
    public bool DimsBehindSpeech { get; set; } = true;

    /// <summary>Asked before each speech: whether its window would hide something at the bottom.</summary>
    public Func<bool> SpeaksAtTop { get; set; } = static () => false;

    private ProxyData_GuideTextbox TextBox => _textBox ??= KivUIs.Instance.Open<ProxyData_GuideTextbox>(UISlotType.kGuide_GuideTextbox);

    /// <summary>Ends when the last line is confirmed. Each needs a row in the speech table, which names its speaker.</summary>
    public IEnumerator Speak(params string[] keys) => SpeechWindow.Speak(keys, DimsBehindSpeech, SpeaksAtTop);

    /// <summary>Pages stay for a second at least, unless they say otherwise. Escape closes them all.</summary>
    public IEnumerator ShowGuidePopup(params StGuidePopupContents[] pages) => GuidePages.Show(pages, MINIMUM_TIME_TO_SHOW_GUIDE_POPUP, canLeave: true);

    /// <summary>Shows a template that was made for a single lesson. Without such a template nothing happens.</summary>
    /// <param name="seconds">0 shows it until the guide ends.</param>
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

    /// <summary>One line at the top, or in the middle of a locked screen, until it is hidden or the result disposed.</summary>
    /// <param name="blockTouch">Darkens and locks the screen below it.</param>
    /// <param name="isSpoken">Whether a voice goes with it.</param>
    public IDisposable ShowGuideTextbox(string messageKey, bool blockTouch = false, bool isSpoken = false, object[]? args = null)
    {
        TextBox.GuideText.Value = TutorialKeys.Text(messageKey, args ?? []);
        TextBox.LiesInMiddle.Value = blockTouch;
        TextBox.EnableTextBoxRoot.Value = true;
        _textBoxVoice.Disposable = isSpoken ? TutorialVoice.Speak(messageKey) : null;
        if (blockTouch)
        {
            Lock(DefaultBlockerAlpha);
            PromptAfter(PromptOnScreen);
        }
        return Disposable.Create(HideGuideTextbox);
    }

    public void HideGuideTextbox()
    {
        _textBoxVoice.Disposable = null;
        _textBox?.EnableTextBoxRoot.Value = false;
        if (_textBox is { LiesInMiddle.Value: true })
            PromptAfter(double.PositiveInfinity);
        UnlockAllUIs();
    }

    /// <summary>The bars above and below a scene that plays by itself.</summary>
    public void SetBlackBoxActivation(bool isShown)
    {
        if (TextBox.EnableBlackBox.Value != isShown)
            TextBox.Animator.SendTriggerCondition(isShown ? "show" : "hide");
        TextBox.EnableBlackBox.Value = isShown;
    }

    /// <summary>Shows the skip button. It and the back key ask for confirmation, with the clock paused.</summary>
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

    /// <summary>Reports the tutorial cleared behind the blocker, and shows what it has paid.</summary>
    public IEnumerator ClearWithReward(ETutorialType type)
    {
        var reply = new SCTutorialLog { result = ErrorCode.EC_SERVER_ERROR };
        BlockTouch();
        yield return TutorialManager.Instance.ReportCleared(type, received => reply = received);
        UnblockTouch();
        yield return ShowRewardPopup(reply);
    }

    /// <summary>The window of a found match, until it is disposed.</summary>
    public ConfirmView OpenConfirm()
    {
        var view = new ConfirmView();
        _disposables.Add(view);
        return view;
    }

    /// <summary>Ends when the player has closed it. Without a reward it says why.</summary>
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
            // The key that went on with the speech goes on here, too.
            do
                yield return null;
            while (IsShowing && !TutorialKeys.WasGameKeyPressed);
        }
    }
}

public sealed class ProxyData_GuideTextbox : ProxyData
{
    public readonly BoolField EnableTextBoxRoot = new(), LiesInMiddle = new(), EnableBlackBox = new(), BoolButtonSkip = new();
    public readonly StringField GuideText = new();
    public readonly AnimatorField Animator = new();
    public readonly ButtonField ButtonSkip = new();
}
