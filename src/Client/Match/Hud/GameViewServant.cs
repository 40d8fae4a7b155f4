using System.Collections;
using System.Numerics;
using Kiv.Simulation.Movement;
using Kiv.Tables.Characters;
using Command = Kiv.Client.Ui.ProxyData.JOVRectTransformField.ERectTransformCommand;

namespace Kiv.Client.Match;

/// <summary>Single steps of a match's start and end, which lessons and minigames also use.</summary>
public static class GameViewServant
{
    public const string EM_SHOWMAP = "ShowMap", EM_SHOWCHARACTERS = "ShowCharacters", EM_SHOWMESHES = "ShowMeshes";
    public const string EM_COUNT3 = "Count_3", EM_COUNT2 = "Count_2", EM_COUNT1 = "Count_1", EM_GAMESTART = "Game_Start", EM_END = "End";

    private const float SlowMotion = 0.2f, SlowSeconds = 2, Magnification = 2.5f, ZoomSeconds = 0.3f;

    /// <summary>In cells: how far apart the players of a team stand at the end.</summary>
    private const float Apart = 1.3f;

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
    /// Zooms in on one player in slow motion while the music fades out. Does nothing if that player is no longer visible. A caller that
    /// stops the routine early must restore the speed of the clock.
    /// </summary>
    public static IEnumerator PlayResultZoomIn(MatchView view, uint uid)
    {
        view.Camera.ClearAllEvent();
        view.Camera.StopShake();
        if (view.Players.Find(uid) is not { IsVisible: true } player)
            yield break;
        view.Sight.IsOver = true;
        // A popped player has no name any more, and would seem to have that of a rival on the same cell.
        foreach (var other in view.Players.All)
            other.Sign.IsHidden |= other != player;
        // The durations are shorter because the camera is slowed down as well.
        view.Camera.MoveTo(player.Motion.Position + new Vector2(0, 0.5f), ZoomSeconds * SlowMotion, EJOVEasingType.kExponentalOut, leavesBoard: true);
        view.Camera.Zoom(Magnification, ZoomSeconds * SlowMotion, EJOVEasingType.kBackOut);
        SoundClipController.Instance.StopBGM(fadeSeconds: SlowSeconds);
        SoundClipController.Instance.PlayFXClip("character_die_slow");
        view.Host.Clock.Scale = SlowMotion;
        yield return Wait.RealSeconds(SlowSeconds);
        view.Host.Clock.Scale = 1;
    }

    /// <summary>
    /// Shows the user's player and their mates in a row beside the result, wherever they were. A spectator sees the team of the
    /// player whom they have watched.
    /// </summary>
    /// <param name="winner">The player to show with their team instead of the user's player.</param>
    public static void CloseInOnUser(MatchView view, PlayerView? winner = null)
    {
        // The camera is so close now that the players' names would cover the result.
        view.Players.ShowsSigns = false;
        view.Sight.IsOver = true;
        // Users who have watched others see the mark of their own player on their own player again.
        view.Focus = view.Core.MyPlayer ?? view.Focus;
        if ((winner ?? view.Players.Find(view.Focus?.UID ?? uint.MaxValue)) is not { } user)
            return;
        var room = (int)(view.Camera.FinalWidth / Apart);
        // In tag, a caught player joins the hunters but doesn't win with them.
        List<PlayerView> row = [.. view.Players.All.Where(mate => mate != user && mate.Player.Team == user.Player.Team
            && mate.Pose is EPlayerAnimState.kWin == user.Pose is EPlayerAnimState.kWin).Take(room - 1)];
        row.Insert(row.Count / 2, user);
        var half = Apart * (row.Count - 1) / 2;
        // The whole row stands on the board, also if the user was at its edge.
        var feet = user.Motion.Position;
        var middle = view.Camera.CloseInOn(feet with { X = MathF.Max(half + 0.5f, MathF.Min(feet.X, view.Core.Width - half - 0.5f)) });
        for (var i = 0; i < row.Count; i++)
        {
            var place = middle with { X = middle.X - half + Apart * i };
            row[i].StandUp(place);
            view.Pets.Find(row[i].Player.UID)?.Jump(place, StFacingAngle.Down);
        }
        foreach (var other in view.Players.All)
            other.IsHidden |= !row.Contains(other);
        // The row stands in front of everything, and would seem to stand on the blocks and bubbles just below, or stuck in those behind.
        view.Objects.IsHidden = block => MathF.Abs(block.X - middle.X) < half + 1.1f && block.Y - middle.Y is < 1.9f and > -1.2f;
    }
}
