using Kiv.Client.Match;
using Kiv.Client.Stages;
using Kiv.Common;

namespace Kiv.Client.Lobby;

/// <summary>Matches against the computer on this machine, until the player goes back to the lobby.</summary>
[Stage(StageEnum.kTestYRVO)]
public sealed class GameStageLocalMatch : GameStage
{
    public LocalGame? Game { get; private set; }

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        Game = new LocalGame(Host, MatchOptions.Read(Host.Resources, static fault => Debug.LogWarning(fault))) { Leave = static () =>
            UISceneManager.Rewind(StageEnum.kLobby) };
        Game.Start();
    }

    public override void ExitStage()
    {
        base.ExitStage();
        Game?.Stage?.Dispose();
        Game = null;
    }
}
