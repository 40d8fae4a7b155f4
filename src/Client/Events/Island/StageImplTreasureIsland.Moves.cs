/*
 * Animates the player's token over the island with coroutines. IntroRoutine takes the server's
 * reply into _state and places the token; later, MovePlayerTokenAlong stores the new position and
 * starts MovePlayerTokenRoutine, which walks land by land while FollowToken moves the camera. Both
 * routines call UpdateUI after due prizes have been shown. They share _state, _world and
 * DueRewards, so the order of their steps matters.
 */
using System.Collections;
using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Client.Results;
using Kiv.Client.Widgets;

namespace Kiv.Client.Events;

// How the token and the camera move.
public sealed partial class StageImplTreasureIsland
{
    private const float FAST_FORWARD_RATIO = 2, ZOOM_INITIAL = 0.4f, ZOOM_NORMAL = 0.6f, ZOOM_MOVING = 0.8f, StepTime = 0.5f;

    private AudioPlayInfo? _steps;
    private bool _isFastForwarding;

    /// <summary>
    /// Unscaled time ignores the game's time scale. Fast forward doubles it, so a step of 0.5
    /// seconds takes 0.25.
    /// </summary>
    private float TimeStep => Host.Clock.UnscaledDelta * (_isFastForwarding ? FAST_FORWARD_RATIO : 1);

    private Vector2 TokenFocus() => _world.TokenPosition + new Vector2(0, 50);

    private IEnumerator IntroRoutine(ProxyData_TreasureIsland_UI view, SCTreasureIslandEnter reply)
    {
        _state = reply;
        ShowLaps(view);
        view.ProgressSlider.Value = _world.GetProgress(reply.current_land);
        _world.TokenPosition = _world.Map[reply.current_land].LocalPosition;
        _world.Token.ActiveSelf = true;
        if (DataManager.Characters.GetCurrentCharacter() is { } character)
            _token.Show(character.Characterid, character.PartIDs, character.BalloonIDs, DataManager.Pet.CustomData.EquipedPetId,
                character.GetColorIndex());
        yield return Wait.Frames(10);
        yield return Wait.Seconds(0.5f);
        yield return Glide(0.6f, TokenFocus, ZOOM_NORMAL);
        if (DueRewards.Count > 0)
            yield return ShowPrize();
        // The focus returns to the next step after the popup, so that button comes first.
        UpdateUI();
        yield return null;
        yield return ShowNewLevel();
    }

    /// <summary>A battle on the island has no result screen, which would show the new level.</summary>
    private IEnumerator ShowNewLevel()
    {
        // The old level is taken and reset to 0 at once, so one battle gives one popup at most. 0
        // means that there is no battle to report; from 7 to 7 nothing is shown, from 7 to 8 the
        // popup is.
        var (last, now) = (DataManager.User.CustomData.LevelBeforeIslandBattle, DataManager.User.ServerData.Level.Value);
        var before = last.Value;
        last.Value = 0;
        if (before == 0 || now <= before || DataManager.Characters.GetCurrentCharacter() is not { } character)
            yield break;
        yield return Own(new PopupImplLevelUp()).Present(before, now, new StSlotCharacter
        {
            Id = character.Characterid, ColorID = character.ColorID, Parts = character.PartIDs, Balloons = [.. character.BalloonIDs],
        }, isPaid: true);
    }

    private void ShowLaps(ProxyData_TreasureIsland_UI view) =>
        view.AccumulatedLapsLabel.Value = I18N.Format("TREASURE:WORD_ACCUMULATED_COURSE", _state.accum_clear_count);

    private IEnumerator ShowPrize()
    {
        var popup = new PopupImplCommonReward(DueRewards, canPlaySound: false);
        DueRewards.Clear();
        popup.Show();
        SoundClipController.Instance.PlayFXClip("treasure_07");
        yield return Wait.Until(() => !popup.IsShowing);
        Lobby.IsPausedUpdatingTopUserInfo = false;
    }

    /// <summary>
    /// The state gets the destination before the animation begins, so it already holds the result
    /// if the animation is stopped halfway. StopRoutines ends an earlier move, which would
    /// otherwise push the token at the same time.
    /// </summary>
    private void MovePlayerTokenAlong(List<TreasureIslandLand> path, int destination, TreasureActionType next)
    {
        (_state.current_land, _state.next_action) = (destination, next);
        StopRoutines();
        StartRoutine(MovePlayerTokenRoutine(View!, path));
    }

    private IEnumerator MovePlayerTokenRoutine(ProxyData_TreasureIsland_UI view, List<TreasureIslandLand> path)
    {
        (view.MovingUIActive.Value, view.LapsUIActive.Value) = (true, true);
        var camera = StartRoutine(FollowToken());
        SetWalking(true);
        foreach (var land in path)
        {
            yield return StepTo(view, land);
            // Reaching the goal interrupts the walk if rewards are due. ShowPrize empties
            // DueRewards, so the box opens once even if the path crosses the goal again.
            if (land.LandType != TreasureLandType.TILT_GOAL || DueRewards.Count == 0)
                continue;
            SetWalking(false);
            var box = Own(new PopupImplTreasureIslandEvent());
            box.ShowTreasureBox();
            yield return Wait.Until(() => !box.IsShowing);
            yield return ShowPrize();
            _state.accum_clear_count++;
            ShowLaps(view);
            SetWalking(true);
        }
        SetWalking(false);
        // The camera routine has to stop before the last Glide, or both would set the focus in the
        // same frames.
        camera.Stop();
        view.MovingUIActive.Value = _isFastForwarding = false;
        yield return Glide(0.5f, TokenFocus, ZOOM_NORMAL);
        UpdateUI();
        if (_world.Map[_state.current_land].LandType == TreasureLandType.TILT_FORK)
            Tell.Line("TREASURE:MSG_ARRIVED_SHORTCUT", isModal: false);
    }

    private void SetWalking(bool isWalking)
    {
        // The looping steps are stopped first, so that two calls with true don't leave two loops
        // playing.
        _steps?.Stop();
        _steps = isWalking ? SoundClipController.Instance.PlayFXClipForever("treasure_03") : null;
        _token.PlayAnimation(isWalking ? JOVMeshCharacter.EState.kWalk : JOVMeshCharacter.EState.kStand);
    }

    private IEnumerator StepTo(ProxyData_TreasureIsland_UI view, TreasureIslandLand land)
    {
        var from = _world.TokenPosition;
        var before = view.ProgressSlider.Value;
        var after = _world.GetProgress(land.ID);
        _world.Facing.Transform.Scale = new Vector3(from.X < land.LocalPosition.X ? 1 : -1, 1, 1);
        for (var time = TimeStep; time < StepTime; time += TimeStep)
        {
            _world.TokenPosition = Vector2.Lerp(from, land.LocalPosition, time / StepTime);
            // When progress falls back to 0 from the second half, the slider runs on to 1 and
            // jumps to 0 at the end: from 0.9 it goes up, not back through the whole lap.
            view.ProgressSlider.Value = float.Lerp(before, after > 0 || before < 0.5f ? after : 1, time / StepTime);
            yield return null;
        }
        (_world.TokenPosition, view.ProgressSlider.Value) = (land.LocalPosition, after);
    }

    /// <summary>
    /// Has no end of its own; MovePlayerTokenRoutine stops it.
    /// </summary>
    private IEnumerator FollowToken()
    {
        yield return Glide(0.5f, TokenFocus, ZOOM_MOVING);
        while (true)
        {
            _world.Focus = TokenFocus();
            yield return null;
        }
    }

    /// <summary>
    /// Asks for the target in each frame, so it can follow a moving token. The loop stops short of
    /// the duration, and the last line then sets the exact end values.
    /// </summary>
    private IEnumerator Glide(float duration, Func<Vector2> target, float zoom)
    {
        var (focus, initialZoom) = (_world.Focus, _world.Zoom);
        for (var time = TimeStep; time < duration; time += TimeStep)
        {
            _world.Focus = Vector2.Lerp(focus, target(), time / duration);
            _world.Zoom = float.Lerp(initialZoom, zoom, time / duration);
            yield return null;
        }
        (_world.Focus, _world.Zoom) = (target(), zoom);
    }
}
