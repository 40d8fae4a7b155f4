using System.Collections;
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using R3;
using static Kiv.Client.Tutorials.GameTipEvent.EType;
using static Kiv.Client.Tutorials.TutoScript_Tutorial2_MatchingData;

namespace Kiv.Client.Tutorials;

// Pauses the match and shows a tip when something happens for the first time.
internal sealed partial class TutoScript_Tutorial2_InGame
{
    private const float SafeZone = 0.9f;

    /// <summary>A player this near to a trapped rival can get there before the rival is free.</summary>
    private const float TouchableRange = 5;

    /// <summary>Makes the voice louder, because all sounds are muffled while the player is trapped.</summary>
    private const float VolumeInBubble = 6;

    /// <summary>After a tip, the player can play for this long before another one stops the match, unless the player needs it at once.</summary>
    private const float SecondsBetween = 8;

    /// <summary>The line about the rule is shown for so long.</summary>
    private const float RuleSeconds = 5;

    /// <summary>From this second on, no tip begins, because it may stop the match up to two seconds later, and none stops the last phase.</summary>
    private const float TipsEnd = FeverTime - 2;

    /// <summary>A careful player may never get near water, so the tips about the two skills come by these seconds of the match anyway.</summary>
    private const float ShieldSeconds = 20, NeedleSeconds = 40;

    /// <summary>The bubble that shows what the umbrella is for bursts after so many seconds, while the umbrella is still open.</summary>
    private const float FuseSeconds = 1;

    /// <summary>After the press that a tip asks for, nothing can trap or pop the player for so long. Until then, the skill has begun to act.</summary>
    private const float SafeSeconds = 0.15f;

    private const string NeedleTip = "TUTORIAL_02:MSG_GAMETIP_EVENT_04";

    private static readonly Vector2 BountyUIOffset = new(0, 1.4f);
    private static readonly FocusOptions Spoken = new() { WithSound = false, IsSpoken = true };

    private readonly Queue<GameTipEvent> _tips = [];
    private readonly HashSet<GameTipEvent.EType> _playedTips = [];
    private bool _isTipShown;
    private float _lastTipAt;

    private bool IsUnboxTipDone => _playedTips.Contains(kTuItemUnboxed);

    private IDisposable StartTips()
    {
        // A player who has collected items, popped rivals or come back in earlier matches needs no tip about it.
        if (BeginnerTipsUISystem.HasMet(kGameEatBalloon, kGameEatPower, kGameEatSpeed))
            _playedTips.Add(kTuItemUnboxed);
        if (BeginnerTipsUISystem.HasMet(kGameKilledEnemy))
            _playedTips.Add(kTuEnemyInBubble);
        if (BeginnerTipsUISystem.HasMet(kGameMyPlayerRespawned))
            _playedTips.Add(kTuMyPlayerRespawned);
        var provider = GameCon.TipEvents;
        provider.OnGameTipEvent += OnGameTipEvent;
        return Disposable.Combine(Meanwhile(Forever(PlayNextTip)), Disposable.Create(() => provider.OnGameTipEvent -= OnGameTipEvent));
    }

    private void OnGameTipEvent(GameTipEvent tip)
    {
        // The other events are for real matches. Some come in each frame, for example in a bush, and would hold up the tips.
        if (tip.Type <= kTuMyPlayerBurstEndangered)
            _tips.Enqueue(tip);
        // A player who has done something without the tip about it needs no tip.
        if (tip.Type is kTuEatStatItem or kTuKilledEnemy)
            _playedTips.Add(tip.Type == kTuEatStatItem ? kTuItemUnboxed : kTuEnemyInBubble);
    }

    private IEnumerator PlayNextTip()
    {
        if (Core.PlayTime > TipsEnd || IsGameDone
            || (_tips.TryDequeue(out var next) ? next : FindOverdueTip()) is not { } tip || _playedTips.Contains(tip.Type))
            yield break;
        // The match goes on for a moment, so that a trapped player who uses the pin at once needs no tip, and nobody is sent into the water that
        // has trapped a rival.
        yield return tip.Type switch
        {
            kTuMyPlayerInBubble => Seconds(0.5f),
            kTuEnemyInBubble => Seconds(Core.InGame.BubbleBurstDurationInSec()),
            _ => Wait.Frames(2),
        };
        if (ChooseTip(tip) is not var (logType, steps))
            yield break;
        KivGameServerManager.Instance.SendCSTutorialEventLog(new() { tutorial_id = (int)ETutorialType.kTutorial2, tutorial_type = logType });
        _isTipShown = true;
        yield return steps;
        (_isTipShown, _lastTipAt) = (false, Core.PlayTime);
        _playedTips.Add(tip.Type);
    }

    /// <summary>Returns the tip about a skill that the match hasn't led to in time, or about the number over a rival.</summary>
    private GameTipEvent? FindOverdueTip() => Core.PlayTime < _lastTipAt + SecondsBetween ? null
        : IsOverdue(kTuMyPlayerBurstEndangered, Shield, ShieldSeconds) ? TryThreaten() ? new(kTuMyPlayerBurstEndangered) : null
        : IsOverdue(kTuMyPlayerInBubble, Needle, NeedleSeconds) ? new(kTuMyPlayerInBubble)
        : !_playedTips.Contains(kGameBountyRaised) && IsFree(Me) && Players.Find(ShowsPrize) is { } rival ? new(kGameBountyRaised, rival) : null;

    /// <summary>Lets a rival's bubble appear beside the player, because the tip about the umbrella would say little without one.</summary>
    private bool TryThreaten()
    {
        if (!IsFree(Me) || !CanLearn(Shield) || Players.Find(static player => player.Team == ENEMY_TEAM && IsFree(player)) is not { } rival)
            return false;
        foreach (var way in DirectionExtension.FourDirections)
        {
            var cell = Me.TargetCoord.Offset(way);
            if (Core.CanPlaceBubbleAt(cell) != PlayerResultType.kSuccess)
                continue;
            var placedAt = Core.CurrentTimestamp - (uint)((Core.GetBubbleExplodeTime() - FuseSeconds) * 1000);
            Core.Events.SendEvent(new PlacedBubbleEventData(rival.UID, UIDHolder.NewLocalUID(Core, UIDBase.Bubble), Bubble.PlainBubble, ShadowId: 0,
                cell, rival.Power, DelayMs: 0, placedAt, EDirectionType.kNone));
            // If the player leaves before the tip, the next bubble doesn't follow at once.
            _lastTipAt = Core.PlayTime;
            return true;
        }
        return false;
    }

    /// <summary>
    /// Whether the player can see the number of points over this rival. In a crowd it is smaller, and may be hidden. Over a bubble, the tip would
    /// seem to be about the bubble.
    /// </summary>
    private bool ShowsPrize(Player rival) => IsFree(rival) && rival.Team == ENEMY_TEAM
        && GameCon.GetPlayerView(rival).Sign is { IsShown: true, Opacity: > 0.9f }
        && IsInView(rival, SafeZone) && !GameCon.SpriteView.Camera.IsUnderClock(rival.Position + BountyUIOffset);

    /// <summary>Whether the picture shows the player from the feet to the number over their head.</summary>
    private bool IsInView(Player player, float part = 1) => GameCon.SpriteView.Camera is var camera
        && camera.ContainsPoint(player.Position + BountyUIOffset, part) && camera.ContainsPoint(player.Position - new Vector2(0, 0.5f));

    private bool IsOverdue(GameTipEvent.EType tip, int skill, float seconds) => Core.PlayTime > seconds && !_playedTips.Contains(tip) && !HasUsed(skill);

    /// <summary>Returns null if the tip doesn't fit the situation any more. It can still be shown after a later event.</summary>
    private (int LogType, IEnumerator Steps)? ChooseTip(GameTipEvent tip)
    {
        var camera = GameCon.SpriteView.Camera;
        return tip.Type switch
        {
            kTuGameStart => (0, OnGameStart()),
            kTuMyPlayerInBubble when IsTrapped(Me) && CanLearn(Needle) => (2, Standing(OnMyPlayerInBubble())),
            // Another tip may have held this one up until the water was there.
            kTuMyPlayerBurstEndangered when IsFree(Me) && CanLearn(Shield) && Core.AICommonDataProvider?.GetWarningRemainTime(Me.TargetCoord) > 0 =>
                (13, Standing(OnGuideUseShield())),
            kTuEnemyInBubble when IsTrapped(tip.Player!) && CanReach(tip.Player!) && IsInView(tip.Player!) =>
                (4, Standing(Point(Wait.Seconds(0.35f), () => tip.Player!.Position + BountyUIOffset / 2, "TUTORIAL_02:MSG_GAMETIP_EVENT_08", 1.7f))),
            _ when Core.PlayTime < _lastTipAt + SecondsBetween => null,
            kTuMyPlayerInBubble when IsFree(Me) && IsOverdue(tip.Type, Needle, NeedleSeconds) =>
                (2, Standing(Read(UICon.FocusToUI("PAD_SKILL2/WithKey", NeedleTip, BesideButton with { WithTouchMsg = true })))),
            kTuItemUnboxed when IsFree(Me) && Core.GetTileObject<ItemObject>(tip.Coord) != null && camera.ContainsPoint(tip.Coord.Center, SafeZone) =>
                (1, Standing(Point(Wait.RealSeconds(0.35f), () => tip.Coord.Center, "TUTORIAL_02:MSG_GAMETIP_EVENT_03"))),
            kTuSavedCompanion =>
                (5, Point(Wait.RealSeconds(0.75f), () => tip.Player!.Position + new Vector2(0, 0.25f), "TUTORIAL_02:MSG_GAMETIP_EVENT_07", 1.5f)),
            kTuKilledEnemy => (6, Point(Wait.Seconds(0.75f), () => Me.Position + BountyUIOffset / 2, "TUTORIAL_02:MSG_GAMETIP_EVENT_16", 1.7f, WorthOf(Me))),
            kGameBountyRaised when ShowsPrize(tip.Player!) =>
                (0, Standing(Point(Wait.RealSeconds(0.35f), () => tip.Player!.Position + BountyUIOffset / 2, "TUTORIAL_02:MSG_GAMETIP_EVENT_13", 1.7f))),
            kTuMyPlayerRespawned => (7, Point(Wait.RealSeconds(0.8f), () => Me.Position + new Vector2(0, 0.5f), "TUTORIAL_02:MSG_GAMETIP_EVENT_10", 1.2f)),
            kTuEatStatItem => (8, Standing(OnEatStatItem())),
            _ => null,
        };
    }

    /// <summary>Whether the skill can be used now, and the player hasn't found out about it without the tip.</summary>
    private bool CanLearn(int skill) => Me.CanUseSkill(skill) == PlayerResultType.kSuccess && !HasUsed(skill);

    private bool HasUsed(int skill) => Me.PlayerSkillStatusInfos.GetValueOrDefault(skill) is { UseCount: > 0 };

    private bool CanReach(Player trapped) => IsFree(Me) && Vector2.Distance(Me.Position, trapped.Position) <= TouchableRange;

    private IEnumerator OnGameStart()
    {
        GameCon.MyScoreReset(MY_TEAM);
        // The match goes on meanwhile, because most players have just played one with the same rule.
        using (Objective("TUTORIAL_02:MSG_GAMETIP_EVENT_01"))
            yield return Seconds(RuleSeconds);
    }

    private IEnumerator OnEatStatItem()
    {
        yield return Wait.RealSeconds(0.4f);
        yield return Read(UICon.FocusToUI("StatsView", "TUTORIAL_02:MSG_GAMETIP_EVENT_12", Spoken));
    }

    private IEnumerator OnMyPlayerInBubble()
    {
        var sounds = SoundClipController.Instance;
        using var louder = Disposable.Create(sounds.AddEffectVolumeMultiplier(VolumeInBubble), sounds.RemoveEffectVolumeMultiplier);
        using (LightFigure())
        using (UICon.FocusToUI("PAD_SKILL2/WithKey", NeedleTip, BesideButton))
            yield return OfferSkill(Needle, UICon.Click("skill2", Pressed(EGameKeyType.kSkill1)));
    }

    private IEnumerator OnGuideUseShield()
    {
        yield return Wait.RealSeconds(0.35f);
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
