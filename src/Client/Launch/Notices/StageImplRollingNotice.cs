using System.Collections;
using System.Numerics;
using Kiv.Engine.Ui;
using R3;
using static Kiv.Client.Stages.StageEnum;

namespace Kiv.Client.Launch;

/// <summary>The bar in which the operator's notices scroll past, one after another. It appears and disappears with its stage.</summary>
[ScreenOf(kLogin), ScreenOf(kLobby), ScreenOf(kPlaza), ScreenOf(kMatchingRoom), ScreenOf(kScoringMatchingRoom), ScreenOf(kCustomMatchingRoom)]
[ScreenOf(kSurvivalMatchingRoom), ScreenOf(kGuideMatchingRoom), ScreenOf(kGamePlay), ScreenOf(kGameScoreResult), ScreenOf(kTrainingGround)]
[ScreenOf(kTutorial), ScreenOf(kGuideResult)]
public sealed class StageImplRollingNotice : StageImpl
{
    private const UISlotType Slot = UISlotType.kNotice_RollingUI;
    private const ENoticeSceneType Board = ENoticeSceneType.kRollingBoard;

    /// <summary>The free width to the right of the bar in the lobby. The index is the number of shops that are unlocked there.</summary>
    private static readonly float[] FreeWidths = [176, 88, 0];

    private const float EdgeWidth = 460, EdgeHeight = 26;

    /// <summary>The places to try at the lower edge: the middle, the left end, the right end.</summary>
    private static readonly float[] EdgePlaces = [0.5f, 0, 1];

    /// <summary>PERF: the bar doesn't look in every frame whether it covers a control, because this takes long on screens with many of them.</summary>
    private const int FramesToLook = 6;

    private IDisposable? _changes;
    private Routine? _rolling;

    /// <summary>Raised with the notice's link when the player clicks the bar. Without a listener, clicks go through the bar.</summary>
    public event Action<string>? OnHyperlinkEvent;

    private static NoticeViewContext Context => NoticeViewContext.Instance;

    public override void EnterStage()
    {
        _changes = NoticeManager.Instance.ObserveNoticeChanged(Board).Subscribe(_ => ShowNotice(isNew: true));
        ShowNotice();
    }

    public override void ExitStage(StageEnum targetStage)
    {
        base.ExitStage(targetStage);
        DisposableHelper.Emptify(ref _changes);
        Stop();
    }

    /// <summary>
    /// Continues the notices where the previous stage stopped. Once all have been shown, none is repeated in the next stages until the
    /// notices begin again.
    /// </summary>
    /// <param name="isNew">Whether all notices begin again with the first.</param>
    public void ShowNotice(bool isNew = false)
    {
        Stop();
        if (isNew)
            Context.Clear();
        Context.Renew();
        if (Context.HasNew)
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
        var isOverBoard = Stage.MyStage is kGamePlay or kTrainingGround or kTutorial;
        var model = KivUIs.Instance.Open<ProxyData_NoticeRollingUI>(Slot, isOverBoard ? "Match" : null);
        // Wait until the stage has shown its controls, because the bar needs a free place between them.
        yield return Wait.Seconds(0.2f);
        while (Context.Next is var (time, notice))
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
        model.HasLink.Value = notice.MessageUrl != "" && OnHyperlinkEvent != null;
        model.ViewButton.Value = () => OnHyperlinkEvent.SafeInvoke(notice.MessageUrl);
        var home = new BarPlace(model.Place);
        do
        {
            var isAside = false;
            while (!FindPlace(model.Place, home, out isAside))
                yield return Wait.Frames(FramesToLook);
            (model.ViewActivation.Value, model.Message.Value) = (true, notice.MessageContent.Trim());
            // The scroll distance depends on the text's width, which is known a frame later. Hide the text until then.
            model.Message.ColorValue = Color.White with { A = 0 };
            yield return null;
            model.Tweener.StartTween(Context.LastProgressRatio);
            model.Tweener.SetAmplifySpeed(Math.Max(1, notice.TweenSpeed));
            yield return null;
            model.Message.ColorValue = Color.White;
            while ((Context.LastProgressRatio = model.Tweener.GetProgressRatio()) < 1
                && IsHomeTaken() == isAside && !(isAside ? FocusStop.IsAnyBehind(model.Place) : Selectable.IsAnyIn(model.Place)))
                yield return Wait.Frames(FramesToLook);
            model.ViewActivation.Value = false;
            home.Restore(model.Place);
        }
        while (Context.LastProgressRatio < 1);
    }

    /// <summary>True if a title or a picture is where the bar usually is. The bar then moves to the lower edge.</summary>
    private bool IsHomeTaken() => Stage.MyStage is kGameScoreResult or kGuideResult
        || UISceneManager.GetLastScene() is StageImpl
        || KivUIs.Instance.ActivatedSlots.Any(static slot => slot.Value.IsPopup)
        || KivUIs.Instance.FindProxyBySlotType<ProxyData>(UISlotType.kGlobal_TopMatchTimeInfo) is { IsActive: true };

    /// <summary>Moves the bar to a place where it covers no control. Returns false if there is none; the notice then waits.</summary>
    private bool FindPlace(UiRect bar, BarPlace home, out bool isAside)
    {
        isAside = IsHomeTaken();
        home.Restore(bar);
        if (isAside)
        {
            foreach (var across in EdgePlaces)
            {
                bar.AnchorMin = bar.AnchorMax = new Vector2(across, 0);
                bar.SetOffsets(new Vector2(-EdgeWidth * across, 2), new Vector2(EdgeWidth * (1 - across), 2 + EdgeHeight));
                if (!FocusStop.IsAnyBehind(bar))
                    return true;
            }
            return false;
        }
        var corner = bar.OffsetMax;
        foreach (var free in Stage.MyStage == kLobby ? FreeWidths : [0])
        {
            bar.OffsetMax = corner with { X = corner.X + free };
            if (!Selectable.IsAnyIn(bar))
                return true;
        }
        return false;
    }

    /// <summary>The bar's place in the template.</summary>
    private readonly struct BarPlace(UiRect bar)
    {
        private readonly Vector2 _anchorMin = bar.AnchorMin, _anchorMax = bar.AnchorMax, _min = bar.OffsetMin, _max = bar.OffsetMax;

        public void Restore(UiRect bar)
        {
            (bar.AnchorMin, bar.AnchorMax) = (_anchorMin, _anchorMax);
            bar.SetOffsets(_min, _max);
        }
    }

    /// <summary>The state that the bars of all stages share.</summary>
    private sealed class NoticeViewContext : Singleton<NoticeViewContext>
    {
        private const double Never = double.PositiveInfinity;

        /// <summary>
        /// The current notices with the time at which each is shown next, on the unscaled clock. 0 if it hasn't been shown yet, and
        /// <c>Never</c> if it isn't repeated.
        /// </summary>
        private List<(double Time, NoticeToken Notice)> _schedule = [];

        public float LastProgressRatio { get; set; }

        public (double Time, NoticeToken Notice)? Next => _schedule is [{ Time: < Never } first, ..] ? first : null;

        /// <summary>Whether a notice hasn't been shown yet.</summary>
        public bool HasNew => Next is { Time: 0 };

        public void Clear()
        {
            _schedule.Clear();
            LastProgressRatio = 0;
        }

        public void Renew()
        {
            var before = Next?.Notice;
            _schedule = [.. NoticeManager.Instance.GetNoticeData(Board)
                .Select(notice => (_schedule.Find(known => IsSame(known.Notice, notice)).Time, notice)).OrderBy(static known => known.Time)];
            if (!IsSame(Next?.Notice, before))
                LastProgressRatio = 0;
        }

        /// <summary>Compares two notices without their links, because the links arrive later with the data of the events.</summary>
        private static bool IsSame(NoticeToken? notice, NoticeToken? other) =>
            notice == null || other == null ? notice == other : notice == other with { MessageUrl = notice.MessageUrl };

        public void FinishFirst(double now)
        {
            var notice = _schedule[0].Notice;
            _schedule.RemoveAt(0);
            LastProgressRatio = 0;
            var next = notice.RepeatInterval > TimeSpan.Zero ? now + notice.RepeatInterval.TotalSeconds : Never;
            _schedule.Insert(_schedule.FindLastIndex(other => other.Time <= next) + 1, (next, notice));
        }
    }
}
