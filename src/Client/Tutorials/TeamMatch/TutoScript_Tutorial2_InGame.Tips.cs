using System.Collections;
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Simulation.Board;
using Kiv.Simulation.World;
using R3;
using static Kiv.Client.Tutorials.GameTipEvent.EType;
using static Kiv.Client.Tutorials.TutoScript_Tutorial2_MatchingData;

namespace Kiv.Client.Tutorials;

// Pauses the match and shows a tip when something happens for the first time.
internal sealed partial class TutoScript_Tutorial2_InGame
{
    private const float SafeZone = 0.9f;

    /// <summary>Gives the voice its normal volume, because all sounds are muffled to a quarter while the player is trapped.</summary>
    private const float VolumeInBubble = 4;

    /// <summary>After the press that a tip asks for, nothing can trap or pop the player for so long. Until then, the skill has begun to act.</summary>
    private const float SafeSeconds = 0.15f;

    private const string NeedleTip = "TUTORIAL_02:MSG_GAMETIP_EVENT_04";

    private static readonly Vector2 BountyUIOffset = new(0, 1.4f);
    private static readonly FocusOptions Spoken = new() { WithSound = false, IsSpoken = true };

    private readonly Queue<GameTipEvent> _tips = [];
    private readonly HashSet<GameTipEvent.EType> _playedTips = [];
    private bool _isTipShown;

    private IDisposable StartTips()
    {
        var provider = GameCon.TipEvents;
        provider.OnGameTipEvent += OnGameTipEvent;
        return Disposable.Combine(Meanwhile(Forever(PlayNextTip)), Disposable.Create(() => provider.OnGameTipEvent -= OnGameTipEvent));
    }

    private void OnGameTipEvent(GameTipEvent tip)
    {
        // The other events are for real matches. Some come in each frame, for example in a bush, and would hold up the tips.
        if (tip.Type <= kTuMyPlayerBurstEndangered)
            _tips.Enqueue(tip);
    }

    private IEnumerator PlayNextTip()
    {
        if (IsGameDone || !_tips.TryDequeue(out var tip) || _playedTips.Contains(tip.Type))
            yield break;
        yield return Wait.Frames(2);
        if (ChooseTip(tip) is not var (logType, steps))
            yield break;
        KivGameServerManager.Instance.SendCSTutorialEventLog(new() { tutorial_id = (int)ETutorialType.kTutorial2, tutorial_type = logType });
        _isTipShown = true;
        yield return steps;
        _isTipShown = false;
        _playedTips.Add(tip.Type);
    }

    /// <summary>Returns null if the tip doesn't fit the situation any more. It can still be shown after a later event.</summary>
    private (int LogType, IEnumerator Steps)? ChooseTip(GameTipEvent tip)
    {
        var camera = GameCon.SpriteView.Camera;
        return tip.Type switch
        {
            kTuGameStart => (0, OnGameStart()),
            kTuItemUnboxed when Core.GetTileObject<ItemObject>(tip.Coord) != null && camera.ContainsPoint(tip.Coord.Center, SafeZone) =>
                (1, Standing(Point(Wait.RealSeconds(0.35f), () => tip.Coord.Center, "TUTORIAL_02:MSG_GAMETIP_EVENT_03"))),
            kTuMyPlayerInBubble when IsTrapped(Me) && CanUse(Needle) => (2, Standing(OnMyPlayerInBubble())),
            kTuEnemyInBubble when IsTrapped(tip.Player!) && camera.ContainsPoint(tip.Player!.Position + BountyUIOffset) => (4, InTurn(Seconds(0.1f),
                Standing(Point(Wait.Seconds(0.35f), () => tip.Player!.Position + BountyUIOffset / 2, "TUTORIAL_02:MSG_GAMETIP_EVENT_08", 1.7f)))),
            kTuSavedCompanion =>
                (5, Point(Wait.RealSeconds(0.75f), () => tip.Player!.Position + new Vector2(0, 0.25f), "TUTORIAL_02:MSG_GAMETIP_EVENT_07", 1.5f)),
            kTuKilledEnemy => (6, Point(Wait.Seconds(0.75f), () => Me.Position + BountyUIOffset / 2, "TUTORIAL_02:MSG_GAMETIP_EVENT_16", 1.7f, WorthOf(Me))),
            kTuMyPlayerRespawned => (7, Point(Wait.RealSeconds(0.25f), () => Me.Position + new Vector2(0, 0.5f), "TUTORIAL_02:MSG_GAMETIP_EVENT_10", 1.2f)),
            kTuEatStatItem => (8, Standing(OnEatStatItem())),
            // Another tip may have held this one up until the water was there.
            kTuMyPlayerBurstEndangered when IsFree(Me) && CanUse(Shield) && Core.AICommonDataProvider?.GetWarningRemainTime(Me.TargetCoord) > 0 =>
                (13, Standing(OnGuideUseShield())),
            _ => null,
        };
    }

    private bool CanUse(int skill) => Me.CanUseSkill(skill) == PlayerResultType.kSuccess;

    private IEnumerator OnGameStart()
    {
        yield return Read(UICon.FocusToUI("SCOREBOARD_LEFT", "TUTORIAL_02:MSG_GAMETIP_EVENT_01", Spoken));
        GameCon.MyScoreReset(MY_TEAM);
        yield return Read(UICon.FocusToUI("InGameTime", "TUTORIAL_02:MSG_GAMETIP_EVENT_02", Spoken));
        yield return Read(UICon.ShowHelpText("TUTORIAL_02:MSG_GAMETIP_EVENT_13", Spoken));
    }

    private IEnumerator OnEatStatItem()
    {
        yield return Wait.RealSeconds(0.4f);
        yield return Read(UICon.FocusToUI("StatsView", "TUTORIAL_02:MSG_GAMETIP_EVENT_12", Spoken with { WithTouchMsg = false }));
    }

    private IEnumerator OnMyPlayerInBubble()
    {
        var sounds = SoundClipController.Instance;
        using var louder = Disposable.Create(sounds.AddEffectVolumeMultiplier(VolumeInBubble), sounds.RemoveEffectVolumeMultiplier);
        yield return Seconds(0.5f);
        using (LightFigure())
        using (UICon.FocusToUI("PAD_SKILL2/WithKey", NeedleTip, BesideButton))
            yield return OfferSkill(Needle, Click());

        // The needle frees the player at once, and nothing is muffled then.
        IEnumerator Click()
        {
            yield return UICon.Click("skill2", Pressed(EGameKeyType.kSkill1));
            louder.Dispose();
        }
    }

    private IEnumerator OnGuideUseShield()
    {
        using (LightFigure())
        using (UICon.FocusToUI("PAD_SKILL3/WithKey", "TIP:MSG_COMMON_15", BesideButton with { IsSpoken = false }))
            yield return OfferSkill(Shield, UICon.Click("skill3", Pressed(EGameKeyType.kSkill2)));
    }

    private FocusOptions BesideButton => Spoken with
    {
        Shape = EFocusingShape.kCircle, BoxPosition = EHelpBoxPosition.kLeft, WithTouchMsg = false,
        KeepsFree = Rect.Around(GameCon.SpriteView.ToCanvas(Me.Position + BountyUIOffset / 2), new Vector2(90, 130)),
    };

    private IDisposable LightFigure() => UICon.FocusToGameView(GameCon.SpriteView, Me.Position + new Vector2(0, 0.25f), null,
        new() { Shape = EFocusingShape.kCircleNoHighlighted, WithSound = false, WithTouchMsg = false });

    private static TargetOptions Pressed(EGameKeyType key) =>
        new() { AllowOriginalLogic = false, WithBlocker = false, IsFramed = false, ShowArrowAfter = null, KeyToResolve = key };

    /// <summary>
    /// Lets the player click a skill's button. All buttons are locked while the match is paused, so the script uses the skill afterwards.
    /// </summary>
    private IEnumerator OfferSkill(int skill, IEnumerator click)
    {
        using (Freeze())
            yield return click;
        using var held = HoldBursts();
        Me.TryCastSkill(skill);
        GameCon.GameCoreUpdate = true;
        yield return Seconds(SafeSeconds);
    }

    private IEnumerator Point(Wait before, Func<Vector2> place, string key, float scale = 1, int number = 0)
    {
        yield return before;
        yield return Read(UICon.FocusToGameView(GameCon.SpriteView, place(), key, Spoken with { Scale = scale, Number = number }));
    }

    private IEnumerator Read(IDisposable page)
    {
        using (Freeze())
            yield return UICon.Explain(page);
    }

    /// <summary>Pauses the match until the steps have ended. The visible effects continue.</summary>
    private IEnumerator Standing(IEnumerator steps)
    {
        GameCon.GameCoreUpdate = false;
        yield return steps;
        GameCon.GameCoreUpdate = true;
    }

    /// <summary>Pauses the clock and locks the buttons. Otherwise the key that closes a tip would also place a bubble.</summary>
    private IDisposable Freeze()
    {
        GameCon.HideNews();
        return Disposable.Combine(Host.Clock.Pause(), GameCon.LockControlView());
    }
}
