using System.Collections;
using System.Numerics;
using Command = Kiv.Client.Ui.ProxyData.JOVRectTransformField.ERectTransformCommand;

namespace Kiv.Client.Match;

/// <summary>Single steps of a match's start and end, which lessons and minigames also use.</summary>
public static class GameViewServant
{
    public const string EM_SHOWMAP = "ShowMap", EM_SHOWCHARACTERS = "ShowCharacters", EM_SHOWMESHES = "ShowMeshes";
    public const string EM_COUNT3 = "Count_3", EM_COUNT2 = "Count_2", EM_COUNT1 = "Count_1", EM_GAMESTART = "Game_Start", EM_END = "End";

    private const float SlowMotion = 0.2f, SlowSeconds = 2, Magnification = 2.5f, ZoomSeconds = 0.3f;

    /// <summary>Plays the board effects and sounds of one step of the start sequence.</summary>
    public static void ShowGameStartEffect(string condition, MatchView view)
    {
        var sounds = SoundClipController.Instance;
        switch (condition)
        {
            case EM_SHOWMAP:
                view.HidePlayers();
                break;
            case EM_SHOWCHARACTERS:
                view.ShowPlayers(withEffect: true);
                sounds.PlayFXClip("respawn");
                break;
            case EM_SHOWMESHES:
                view.ShowPlayers(withEffect: false);
                break;
            case EM_COUNT3 or EM_COUNT2 or EM_COUNT1:
                sounds.PlayFXClip(condition.ToLowerInvariant());
                break;
            case EM_GAMESTART:
                sounds.PlayFXClip("game_start", isMustAlive: true);
                break;
        }
    }

    public static void SpotLightMoveTo(MatchView view, Vector2 position, ProxyData.JOVRectTransformField light) =>
        light.SetValue(Command.kPosition, view.ToCanvas(position + new Vector2(0, 0.2f)));

    /// <summary>
    /// Zooms in on one player in slow motion. Does nothing if that player is no longer visible. A caller that stops the routine early must
    /// restore the speed of the clock.
    /// </summary>
    public static IEnumerator PlayResultZoomIn(MatchView view, uint uid)
    {
        view.Camera.ClearAllEvent();
        if (view.Players.Find(uid) is not { IsVisible: true } player)
            yield break;
        view.Sight.IsOver = true;
        // The durations are shorter because the camera is slowed down as well.
        view.Camera.MoveTo(player.Motion.Position + new Vector2(0, 0.5f), ZoomSeconds * SlowMotion, EJOVEasingType.kExponentalOut);
        view.Camera.Zoom(Magnification, ZoomSeconds * SlowMotion, EJOVEasingType.kBackOut);
        SoundClipController.Instance.PlayFXClip("character_die_slow");
        view.Host.Clock.Scale = SlowMotion;
        yield return Wait.RealSeconds(SlowSeconds);
        view.Host.Clock.Scale = 1;
        if (!player.IsDead)
            yield break;
        // A popped player has disappeared by now, so the camera goes back to the user instead of showing an empty floor.
        var user = view.Players.Find(view.Focus?.UID ?? uid) ?? player;
        view.Camera.MoveTo(user.Motion.Position + new Vector2(0, 0.5f), ZoomSeconds, EJOVEasingType.kSinusoidalInOut);
        view.Camera.Zoom(1, ZoomSeconds, EJOVEasingType.kSinusoidalInOut);
    }
}
