using Kiv.Tables;

namespace Kiv.Client.MonsterMode;

/// <summary>A shop in <see cref="StageEnum.kMMInGame"/> that sells money during a run.</summary>
public interface IInGameShop
{
    void OpenInGame(EMoneyType wanted);
}

/// <summary>The stage for a run that the server has allowed, either a new one or a saved one.</summary>
[Stage(StageEnum.kMMInGame)]
public sealed class GameStageMMInGame : GameStageMMRun
{
    /// <summary>Opens the stage. Call this after the server has accepted the request to enter.</summary>
    public static void Enter() => Host.Current.StartRoutine(MoveBehindTransition(StageEnum.kMMInGame, new RunArgs()));

    public void OpenShop(EMoneyType wanted)
    {
        foreach (var screen in StageImpls.Where(screen => screen.IsVisible))
            screen.Close();
        StageImpls.OfType<IInGameShop>().FirstOrDefault()?.OpenInGame(wanted);
    }

    protected override MMGameLauncher.StConfig Configure(StageContext? context)
    {
        var user = DataManager.MMUser.ServerData;
        return OwnHero with
        {
            UserID = DataManager.User.ServerData.LoginID.Value, ChapterID = user.CurrentChapter, StageID = user.CurrentStage,
            IsContinued = user.IsContinuedGame, EnterInfo = DataManager.MMIngame.ServerData.MMEnterInfo.Value, OpenShop = OpenShop,
        };
    }
}
