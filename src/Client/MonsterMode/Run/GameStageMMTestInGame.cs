/*
 * Supplies the base stage with a configuration built from Args instead of the account's progress.
 * It sets no EnterInfo, so the launcher creates the run without server hooks.
 */
using Kiv.Simulation.MonsterMode;

namespace Kiv.Client.MonsterMode;

/// <summary>Plays a trial that begins at any stage, without the server. The account and its saved run stay unchanged.</summary>
[Stage(StageEnum.kMMTestInGame)]
public sealed class GameStageMMTestInGame : GameStageMMRun
{
    public static void Enter(Args args) => Host.Current.StartRoutine(MoveBehindTransition(StageEnum.kMMTestInGame, args));

    protected override MMGameLauncher.StConfig Configure(StageContext? context)
    {
        // Without Args the trial starts at chapter 1, stage 1, and the launcher draws a random
        // seed. Math.Max turns a character ID of 0 into 1.
        var (args, hero) = (context as Args ?? new Args(), OwnHero);
        return hero with
        {
            UserID = $"t_{DataManager.User.ServerData.LoginID.Value}", ChapterID = args.ChapterID, StageID = args.StageNo, Seed = args.Seed,
            Map = args.Map, CharacterID = Math.Max(1, hero.CharacterID),
        };
    }

    public sealed class Args : RunArgs
    {
        public int ChapterID { get; init; } = 1;
        public int StageNo { get; init; } = 1;
        public ulong? Seed { get; init; }
        public MMMapFile? Map { get; init; }
    }
}
