using System.Collections;
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Engine.Ui;
using R3;
using static Kiv.Client.Stages.StageEnum;

namespace Kiv.Client.Launch;

/// <summary>The bar in which the operator's notices scroll past, one after the other. It comes and goes with its stage; nobody opens it.</summary>
[ScreenOf(kLogin), ScreenOf(kLobby), ScreenOf(kPlaza), ScreenOf(kScoringMatchingRoom), ScreenOf(kCustomMatchingRoom), ScreenOf(kGuideMatchingRoom)]
[ScreenOf(kGamePlay), ScreenOf(kGameScoreResult), ScreenOf(kTrainingGround), ScreenOf(kTutorial), ScreenOf(kGuideResult)]
public sealed class StageImplRollingNotice : StageImpl
{
    private const UISlotType Slot = UISlotType.kNotice_RollingUI;
    private const ENoticeSceneType Board = ENoticeSceneType.kRollingBoard;

    /// <summary>What the lobby may leave free to the right of the bar, by the number of shops that have opened there.</summary>
    private static readonly float[] FreeWidths = [176, 88, 0];

    private const float EdgeWidth = 460, EdgeHeight = 26;

    /// <summary>In the middle of the lower edge, or else at its ends.</summary>
    private static readonly float[] EdgePlaces = [0.5f, 0, 1];

    private IDisposable? _changes;
    private Routine? _rolling;

    /// <summary>The bar was clicked: with the link of its notice. Where nobody listens, clicks go through the bar.</summary>
    public event Action<string>? OnHyperlinkEvent;

    private static NoticeViewContext Context => NoticeViewContext.Instance;

    public override void EnterStage()
    {
        _changes = NoticeManager.Instance.ObserveNoticeChanged(Board).Subscribe(_ => ShowNotice());
        ShowNotice();
    }

    public override void ExitStage(StageEnum targetStage)
    {
        base.ExitStage(targetStage);
        DisposableHelper.Emptify(ref _changes);
        Stop();
    }

    /// <summary>Goes on where the stage before has stopped. What has been shown comes again at its time only, even after the notices were renewed.</summary>
    public void ShowNotice()
    {
        Stop();
        Context.Renew();
        if (Context.Next != null)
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
        // The stage is still putting up its controls, and the bar must find a free place between them.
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
            while (!MayShow(notice) || !FindPlace(model.Place, home, out isAside))
                yield return null;
            (model.ViewActivation.Value, model.Message.Value) = (true, notice.MessageContent.Trim());
            // The scroll distance depends on the text's width, which is known only a frame later. Keep it invisible until then.
            model.Message.ColorValue = Color.White with { A = 0 };
            yield return null;
            model.Tweener.StartTween(Context.LastProgressRatio);
            model.Tweener.SetAmplifySpeed(Math.Max(1, notice.TweenSpeed));
            yield return null;
            model.Message.ColorValue = Color.White;
            while ((Context.LastProgressRatio = model.Tweener.GetProgressRatio()) < 1
                && MayShow(notice) && IsHomeTaken() == isAside && !(isAside ? FocusStop.IsAnyBehind(model.Place) : Selectable.IsAnyIn(model.Place)))
                yield return null;
            model.ViewActivation.Value = false;
            home.Restore(model.Place);
        }
        while (Context.LastProgressRatio < 1);
    }

    /// <summary>A player in a match or a tutorial is told only what can't wait.</summary>
    private bool MayShow(NoticeToken notice) => Stage switch
    {
        GameStageGamePlay match => match.IsWatched || (notice.IsUrgent && match.Match?.Core.HasStarted == true),
        _ => Stage.MyStage != kTutorial || notice.IsUrgent,
    };

    /// <summary>Pages, windows and results have their titles or pictures where the bar usually is. There it goes to the lower edge.</summary>
    private bool IsHomeTaken() => Stage.MyStage is kGameScoreResult or kGuideResult
        || UISceneManager.GetLastScene() is StageImpl
        || KivUIs.Instance.ActivatedSlots.Any(static slot => slot.Value.IsPopup)
        || KivUIs.Instance.FindProxyBySlotType<ProxyData>(UISlotType.kGlobal_TopMatchTimeInfo) is { IsActive: true };

    /// <summary>A bar that would cover a control waits.</summary>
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

    /// <summary>Where the template has put the bar.</summary>
    private readonly struct BarPlace(UiRect bar)
    {
        private readonly Vector2 _anchorMin = bar.AnchorMin, _anchorMax = bar.AnchorMax, _min = bar.OffsetMin, _max = bar.OffsetMax;

        public void Restore(UiRect bar)
        {
            (bar.AnchorMin, bar.AnchorMax) = (_anchorMin, _anchorMax);
            bar.SetOffsets(_min, _max);
        }
    }

    /// <summary>Shared by the bars of all stages.</summary>
    private sealed class NoticeViewContext : Singleton<NoticeViewContext>
    {
        private const double Never = double.PositiveInfinity;

        /// <summary>All that show now, by their next time on the unscaled clock: 0 for those never shown, none for those that don't repeat.</summary>
        private List<(double Time, NoticeToken Notice)> _schedule = [];

        public float LastProgressRatio { get; set; }

        public (double Time, NoticeToken Notice)? Next => _schedule is [{ Time: < Never } first, ..] ? first : null;

        public void Renew()
        {
            var before = Next?.Notice;
            _schedule = [.. NoticeManager.Instance.GetNoticeData(Board)
                .Select(notice => (_schedule.Find(known => IsSame(known.Notice, notice)).Time, notice)).OrderBy(static known => known.Time)];
            if (!IsSame(Next?.Notice, before))
                LastProgressRatio = 0;
        }

        /// <summary>Its link is known only once the events have come.</summary>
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
