using System.Collections;
using Kiv.Simulation.Players;
using static Kiv.Client.Match.GamepadComponentType;

namespace Kiv.Client.Tutorials;

internal sealed partial class TutoScript_Tutorial1_InGame
{
    /// <summary>Time to see the super skill, and the rival whom it traps.</summary>
    private const float SecondsOfTriumph = 3;

    /// <summary>A player who stops for less than this is still following the trail.</summary>
    private const float SecondsToStandSafe = 0.7f;

    /// <summary>After the last burst, until its water has trapped whom it reaches.</summary>
    private const float SecondsOfWater = 0.5f;

    /// <summary>No walk of the story takes as long, even on a slow machine.</summary>
    private const float LongestScene = 25;

    private static readonly StCellCoord BeforeTheBox = (23, 5);

    /// <summary>Plays a scene. If somebody's way is barred for long, all are put where it ends, so that the story goes on.</summary>
    private IEnumerator Staged(IEnumerator scene, params (Player Who, StCellCoord Cell)[] ends)
    {
        var (play, latest) = (StartRoutine(scene), Host.Clock.Time + LongestScene);
        yield return Until(() => play.IsDone || Host.Clock.Time >= latest);
        if (play.IsDone)
            yield break;
        play.Stop();
        foreach (var (who, cell) in ends)
            Place(who, cell);
    }

    /// <summary>The others are at play, and the camera finds the hero.</summary>
    private IEnumerator Chapter1()
    {
        using var scene = AutoPlay();
        yield return Seconds(2.5f);
        yield return FlyTo(Me, 2.5f);
    }

    private IEnumerator Chapter1VopBehavior() => InTurn(Bomb(_vop, (15, 3)), Walk(_vop, (13, 5)), Seconds(3), Walk(_vop, (20, 7)));

    private IEnumerator Chapter1ZevizBehavior() =>
        InTurn(Bomb(_zeviz, (19, 5)), Walk(_zeviz, (19, 1)), Seconds(3), Patrol(_zeviz, (15, 4), (19, 4), (19, 1)));

    private IEnumerator Chapter1LumiBehavior() => InTurn(Bomb(_lumi, (21, 3)), Walk(_lumi, (17, 2)), Seconds(3), Patrol(_lumi, (18, 7), (13, 4), (17, 2)));

    /// <summary>Walking.</summary>
    private IEnumerator Chapter2()
    {
        using (AutoPlay())
            yield return Say(Me, "TUTORIAL_1:SCRIPT1_NEW", isTrace: true);
        yield return Pages(new StGuidePopupContents("TUTORIAL_1:POPUP_1_TITLE", "TUTORIAL_1:POPUP_1_DESC", "Move"));
        yield return Ask("TUTORIAL:MISSION_MOVE",
            Guided(Reach((10, 1)), (1, 3), (2, 3), (2, 6), (4, 6), (4, 7), (6, 7), (6, 6), (8, 6), (8, 2), (7, 2), (7, 1), (10, 1)));
    }

    /// <summary>Getting out of the water's way.</summary>
    private IEnumerator Chapter3()
    {
        var danger = GameCon.SpriteView.Danger;
        // They may have trapped and popped each other at play: how that goes depends on the length of the frames.
        Restore(_vop, _zeviz, _lumi);
        KeepTrapped(_vop, _zeviz, _lumi);
        danger.WarningTilePaintingSpeed = 0.5f;
        using (HoldBursts())
        {
            using (AutoPlay())
            {
                yield return Staged(Together(Walk(Me, (19, 1)), Chapter3VopBehavior(), Walk(_zeviz, (17, 4)), Walk(_lumi, (18, 3))),
                    (Me, (19, 1)), (_vop, (22, 5)), (_zeviz, (17, 4)), (_lumi, (18, 3)));
                yield return Say(Me, "TUTORIAL_1:SCRIPT2_NEW");
            }
            yield return Ask("TUTORIAL:MISSION_AVOID", Guided(Shelter((22, 2)), (19, 1), (20, 1), (20, 2), (22, 2)));
        }
        yield return Until(() => IsTrapped(_lumi) && IsTrapped(_zeviz) || !GameCon.CheckAnyBubbleExist());
        if (!IsTrapped(_lumi) || !IsTrapped(_zeviz))
            yield return Seconds(SecondsOfWater);
        foreach (var player in (Player[])[_lumi, _zeviz])
        {
            if (IsTrapped(player))
                player.HoldCaptureTimeLeft();
            else
                ForceIntoBubble(player);
        }
        Restore(_vop);
        danger.ResetWarningTileSpeed();
    }

    /// <summary>The marked cell, or any other that no water will reach while the hero stays on it.</summary>
    private Goal Shelter(StCellCoord marked)
    {
        var staysDry = new Goal(_ =>
        {
            var (place, rest) = (Me.Position, 0f);
            return () =>
            {
                (place, rest) = (Me.Position, Me.Position == place && IsDry(Me.TargetCoord) ? rest + Host.Clock.Delta : 0);
                return rest >= SecondsToStandSafe;
            };
        });
        return (Reach(marked) | staysDry) with { Finish = () => Settle(Me.TargetCoord, EDirectionType.kNone) };
    }

    private bool IsDry(StCellCoord cell) => !GameCon.SpriteView.Fuses.All.Any(fuse => fuse.Water.Any(water => water.Coordinate == cell));

    /// <summary>The rival's first bubble lies in the hero's way, so she lets the hero pass.</summary>
    private IEnumerator Chapter3VopBehavior() =>
        InTurn(Until(() => Me.Position.X > 15), Walk(_vop, (17, 1)), Until(() => Me.Position.X > 18.5f), PutBubble(_vop),
            Bomb(_vop, (18, 2)), Bomb(_vop, (19, 3)), Walk(_vop, (19, 5), (22, 5)));

    /// <summary>Freeing a friend and popping a rival.</summary>
    private IEnumerator Chapter4()
    {
        using (AutoPlay())
        {
            yield return Staged(InTurn(Walk(_vop, BeforeTheBox, EDirectionType.kRight), Use(_vop, Spring), Seconds(1), Walk(_vop, (27, 5))), (_vop, (27, 5)));
            yield return Say(Me, "TUTORIAL_1:SCRIPT3_NEW");
        }
        yield return Pages(
            new("TUTORIAL_1:POPUP_7_TITLE", "TUTORIAL_1:POPUP_7_DESC", "Bubble_help"),
            new("TUTORIAL_1:POPUP_6_TITLE", "TUTORIAL_1:POPUP_6_DESC", "Bubble_pop"));
        yield return Ask("TUTORIAL:MISSION_SAVE_AND_KILL", Guided(Free(_lumi) & Pop(_zeviz), (22, 2), (18, 2), (18, 4), (17, 4)));
    }

    /// <summary>Placing a bubble.</summary>
    private IEnumerator Chapter5()
    {
        using (AutoPlay())
        {
            yield return Seconds(0.5f);
            yield return Staged(InTurn(Walk(Me, (Me.TargetCoord.X, 5)), Walk(Me, BeforeTheBox, EDirectionType.kRight)), (Me, BeforeTheBox));
            yield return Say(Me, "TUTORIAL_1:SCRIPT4_NEW", SpeechType.kStart, isTrace: true);
            Turn(_vop, EDirectionType.kLeft);
            yield return Say(_vop, "TUTORIAL_1:SCRIPT5_NEW", SpeechType.kMiddle, isTrace: true);
            yield return Say(Me, "TUTORIAL_1:SCRIPT6_NEW", SpeechType.kEnd, isTrace: true);
        }
        yield return Pages(
            new("TUTORIAL_1:POPUP_2_TITLE", "TUTORIAL_1:POPUP_2_DESC", "Bubble_put"),
            new("TUTORIAL_1:POPUP_3_TITLE", "TUTORIAL_1:POPUP_3_DESC", "Bubble_flow"));
        var placed = When(() => GameCon.GetBubble(BeforeTheBox) != null).Opening(kJoyStick).Marked(() => Meanwhile(Forever(OfferBubbleAtTheBox)));
        yield return Ask("TUTORIAL:MISSION_INSTALL_AND_DESTROY", placed.By(new Deed.Go(BeforeTheBox), new Deed.Press(kLaunchBubble)));
        using var held = HoldBursts();
        using (Open(kJoyStick))
            yield return InTurn(Seconds(0.5f), Ask("TUTORIAL:MISSION_AVOID", Guided(Shelter((21, 5)), BeforeTheBox, (21, 5))));
        yield return Seconds(1);
    }

    /// <summary>The button works on that cell only; elsewhere an arrow leads back to it.</summary>
    private IEnumerator OfferBubbleAtTheBox()
    {
        using (GameCon.SummonArrow(BeforeTheBox))
        using (Meanwhile(HandMoveGuide()))
            yield return Until(() => Me.TargetCoord == BeforeTheBox);
        using (Open(kLaunchBubble))
        using (GameCon.ShowGuidePoint(kLaunchBubble))
            yield return Until(() => Me.TargetCoord != BeforeTheBox);
    }

    /// <summary>The chase, and the super skill.</summary>
    private IEnumerator Chapter6()
    {
        yield return Seconds(1);
        var flight = StartRoutine(Staged(Walk(_vop, (33, 5)), (_vop, (33, 5))));
        yield return Seconds(1);
        yield return Ask("TUTORIAL:MISSION_CHASE", Guided(Reach((24, 5)).Unmarked(), (21, 5), (28, 5)));
        using (AutoPlay())
        {
            yield return Staged(Together(Walk(Me, (28, 5), EDirectionType.kRight), InTurn(Until(() => flight.IsDone), Walk(_gentleman, (37, 5)))),
                (Me, (28, 5)), (_gentleman, (37, 5)));
            yield return Say(_gentleman, "TUTORIAL_1:SCRIPT7_NEW", SpeechType.kStart, isTrace: true);
            Lasting(_gentleman);
            // The friend steps aside afterwards: the beam would soak him too.
            yield return InTurn(Use(_gentleman, Shockwave), Seconds(1), Walk(_gentleman, (37, 6), EDirectionType.kLeft));
            yield return Say(Me, "TUTORIAL_1:SCRIPT8_NEW", SpeechType.kEnd, isTrace: true);
        }
        yield return Ask("TUTORIAL:MISSION_SUPER_SKILL", Cast(WaterBeam));
        TrackFirstStep(LastStep);
        TutoScript_Tutorial1_Outro.MarkTutorialCleared();
        UICon.HideSkipButton();
        yield return Together(SoundClipController.Instance.FadeoutBGM(), Seconds(SecondsOfTriumph));
        SoundClipController.Instance.PlayFXClip("tutorial01_end");
    }
}
