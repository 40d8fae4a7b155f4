using System.Collections;
using Kiv.Client.Stages;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Common;
using Kiv.Engine.Scene;
using R3;
using static Kiv.Client.Stages.StageEnum;

namespace Kiv.Client.Notices;

/// <summary>The bar in which the operator's notices scroll past, one after the other. It comes and goes with its stage; nobody opens it.</summary>
[ScreenOf(kLogin), ScreenOf(kLobby), ScreenOf(kPlaza), ScreenOf(kScoringMatchingRoom), ScreenOf(kCustomMatchingRoom), ScreenOf(kGuideMatchingRoom)]
[ScreenOf(kGamePlay), ScreenOf(kGameScoreResult), ScreenOf(kTrainingGround), ScreenOf(kTutorial), ScreenOf(kGuideResult)]
public sealed class StageImplRollingNotice : StageImpl
{
    private const UISlotType Slot = UISlotType.kNotice_RollingUI;
    private const ENoticeSceneType Board = ENoticeSceneType.kRollingBoard;

    private IDisposable? _changes;
    private Routine? _rolling;

    /// <summary>The bar was clicked: with the link of its notice, which may be empty.</summary>
    public event Action<string>? OnHyperlinkEvent;

    private static NoticeViewContext Context => NoticeViewContext.Instance;

    public override void EnterStage()
    {
        _changes = NoticeManager.Instance.ObserveNoticeChanged(Board).Subscribe(_ => ShowNotice(refresh: true));
        ShowNotice(refresh: false);
    }

    public override void ExitStage(StageEnum targetStage)
    {
        base.ExitStage(targetStage);
        DisposableHelper.Emptify(ref _changes);
        Stop();
    }

    /// <param name="refresh">Begins again with the first notice; else it goes on where the stage before has stopped.</param>
    public void ShowNotice(bool refresh)
    {
        Stop();
        if (refresh)
            Context.Reset();
        if (Context.Due.Count > 0)
            _rolling = StartRoutine(RollAll());
    }

    private void Stop()
    {
        if (_rolling == null)
            return;
        _rolling.Stop();
        _rolling = null;
        KivUIs.Instance.UnloadUI(Slot);
    }

    private IEnumerator RollAll()
    {
        var (model, due) = (KivUIs.Instance.Open<ProxyData_NoticeRollingUI>(Slot), Context.Due);
        while (due is [var (time, notice), ..])
        {
            while (Host.Clock.UnscaledTime < time)
                yield return null;
            if (!string.IsNullOrWhiteSpace(notice.MessageContent))
                yield return Roll(model, notice);
            Context.FinishFirst(Host.Clock.UnscaledTime);
        }
    }

    private IEnumerator Roll(ProxyData_NoticeRollingUI model, NoticeToken notice)
    {
        (model.ViewActivation.Value, model.Message.Value) = (true, notice.MessageContent.Trim());
        model.ViewButton.Value = () => OnHyperlinkEvent.SafeInvoke(notice.MessageUrl);
        // The scroll distance depends on the text's width, which is known only a frame later. Keep it invisible until then.
        model.Message.ColorValue = Color.White with { A = 0 };
        yield return null;
        model.Tweener.StartTween(Context.LastProgressRatio);
        model.Tweener.SetAmplifySpeed(Math.Max(1, notice.TweenSpeed));
        yield return null;
        model.Message.ColorValue = Color.White;
        while ((Context.LastProgressRatio = model.Tweener.GetProgressRatio()) < 1)
            yield return null;
        model.ViewActivation.Value = false;
    }

    /// <summary>Shared by the bars of all stages.</summary>
    private sealed class NoticeViewContext : Singleton<NoticeViewContext>
    {
        public NoticeViewContext() => Reset();

        /// <summary>In their order: those never shown, then the repeats by their time on the unscaled clock.</summary>
        public List<(double Time, NoticeToken Notice)> Due { get; } = [];

        public float LastProgressRatio { get; set; }

        public void Reset()
        {
            Due.Clear();
            Due.AddRange(NoticeManager.Instance.GetNoticeData(Board).Select(static notice => (0.0, notice)));
            LastProgressRatio = 0;
        }

        public void FinishFirst(double now)
        {
            var notice = Due[0].Notice;
            Due.RemoveAt(0);
            LastProgressRatio = 0;
            var next = now + notice.RepeatInterval.TotalSeconds;
            if (next > now)
                Due.Insert(Due.FindLastIndex(other => other.Time <= next) + 1, (next, notice));
        }
    }
}
