using System.Collections;
using Kiv.Simulation.Players;
using static Kiv.Client.Match.GamepadComponentType;

namespace Kiv.Client.Tutorials;

internal sealed partial class TutoScript_Tutorial1_InGame
{
    /// <summary>In seconds. For this time, the water of a bubble traps players.</summary>
    private const float SecondsOfWater = 0.5f;

    /// <summary>In seconds. No scene should take longer than this, even on a slow computer.</summary>
    private const float LongestScene = 25;

    private static readonly StCellCoord BeforeTheBox = (23, 5);

    /// <summary>
    /// Plays a scene. If it takes too long because something blocks a player, all players are moved to their final cells, so that the story
    /// can continue.
    /// </summary>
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

    /// <summary>Chapter 1 shows the other players, and then the camera moves to the user's player.</summary>
    private IEnumerator Chapter1()
    {
        using var scene = AutoPlay();
        yield return Seconds(2.5f);
        yield return FlyTo(Me, 3);
    }

    private IEnumerator Chapter1VopBehavior() => InTurn(Bomb(_vop, (15, 3)), Walk(_vop, (13, 5)), Seconds(3), Walk(_vop, (20, 7)));

    private IEnumerator Chapter1ZevizBehavior() =>
        InTurn(Bomb(_zeviz, (19, 5)), Walk(_zeviz, (19, 1)), Seconds(3), Patrol(_zeviz, (15, 4), (19, 4), (19, 1)));

    private IEnumerator Chapter1LumiBehavior() => InTurn(Bomb(_lumi, (21, 3)), Walk(_lumi, (17, 2)), Seconds(3), Patrol(_lumi, (18, 7), (13, 4), (17, 2)));

    /// <summary>Chapter 2 teaches how to walk.</summary>
    private IEnumerator Chapter2()
    {
        using (AutoPlay())
            yield return Say(Me, "TUTORIAL_1:SCRIPT1_NEW", isTrace: true);
        yield return Pages(new StGuidePopupContents("TUTORIAL_1:POPUP_1_TITLE", "TUTORIAL_1:POPUP_1_DESC", "Move"));
        yield return Ask("TUTORIAL:MISSION_MOVE", Guided(Reach((10, 1)), (10, 1)));
    }

    /// <summary>Chapter 3 teaches how to avoid water.</summary>
    private IEnumerator Chapter3()
    {
        var danger = GameCon.SpriteView.Danger;
        // The computer players may have trapped or popped each other before, which depends on the frame rate. They are needed for this
        // scene, so they are freed or revived.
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
            yield return Ask("TUTORIAL:MISSION_AVOID", Guided(Shelter((22, 2)), (22, 2)));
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

    /// <summary>Vop waits until the user's player has passed, because her first bubble will block the way.</summary>
    private IEnumerator Chapter3VopBehavior() =>
        InTurn(Until(() => Me.Position.X > 15), Walk(_vop, (17, 1)), Until(() => Me.Position.X > 18.5f), PutBubble(_vop),
            Bomb(_vop, (18, 2)), Bomb(_vop, (19, 3)), Walk(_vop, (19, 5), (22, 5)));

    /// <summary>Chapter 4 teaches how to free a friend and how to pop a rival.</summary>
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
        yield return Ask("TUTORIAL:MISSION_SAVE_AND_KILL", Guided(Free(_lumi) & Pop(_zeviz), (16, 4)));
    }

    /// <summary>Chapter 5 teaches how to place a bubble.</summary>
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
            yield return InTurn(Seconds(0.5f), Ask("TUTORIAL:MISSION_AVOID", Shelter((21, 5)).Marked(() => Meanwhile(HandMoveGuide()))));
        yield return Seconds(1);
    }

    /// <summary>
    /// Unlocks the bubble button while the player stands on the right cell. On any other cell an arrow leads the player back.
    /// </summary>
    private IEnumerator OfferBubbleAtTheBox()
    {
        using (GameCon.SummonArrow(BeforeTheBox))
        using (Meanwhile(HandMoveGuide()))
            yield return Until(() => Me.TargetCoord == BeforeTheBox);
        using (Open(kLaunchBubble))
        using (GameCon.ShowGuidePoint(kLaunchBubble))
            yield return Until(() => Me.TargetCoord != BeforeTheBox);
    }

    /// <summary>
    /// Chapter 6 shows the chase and teaches the super skill. The tutorial counts as cleared as soon as the player has used it.
    /// </summary>
    private IEnumerator Chapter6()
    {
        yield return Seconds(1);
        var flight = StartRoutine(Staged(Walk(_vop, (33, 5)), (_vop, (33, 5))));
        yield return Seconds(1);
        yield return Ask("TUTORIAL:MISSION_CHASE", Guided(Reach((24, 5)).Unmarked(), (28, 5)));
        using (AutoPlay())
        {
            yield return Staged(Together(Walk(Me, (28, 5), EDirectionType.kRight), InTurn(Until(() => flight.IsDone), Walk(_gentleman, (37, 5)))),
                (Me, (28, 5)), (_gentleman, (37, 5)));
            yield return Say(_gentleman, "TUTORIAL_1:SCRIPT7_NEW", SpeechType.kStart, isTrace: true);
            Lasting(_gentleman);
            yield return InTurn(Use(_gentleman, Shockwave), Seconds(0.5f));
            yield return Say(Me, "TUTORIAL_1:SCRIPT8_NEW", SpeechType.kEnd, isTrace: true);
        }
        yield return Ask("TUTORIAL:MISSION_SUPER_SKILL", Cast(WaterBeam));
        TrackFirstStep(LastStep);
        TutoScript_Tutorial1_Outro.MarkTutorialCleared();
        StartRoutine(SoundClipController.Instance.FadeoutBGM());
        SoundClipController.Instance.PlayFXClip("tutorial01_end");
    }
}
