using Kiv.Simulation.MonsterMode;

namespace Kiv.Server.Tests.MonsterMode;

/// <summary>A computer player that plays a whole run against the server. If the server refuses anything, the test fails.</summary>
/// <param name="fight">Lets the time of a fight pass on the server.</param>
internal sealed class ServedBot(ProtocolClient player, Func<Run> served, Action fight) : IMMRunHooks
{
    private const int MostSteps = 50 * 60 * 5;

    /// <summary>Plays until the end of the run. At each flight of stairs, it compares the hero with the server's copy.</summary>
    public (MMRun Run, SCMMExitGame Result) Play(int chapter, ulong seed)
    {
        var request = new CSMMEnterGame { chapter = chapter };
        var reply = player.Succeed<SCMMEnterGame>(request);
        var context = MMGameContext.Create(chapter, 1, reply.in_game_status.current_character)!.Patch(request, reply);
        var run = new MMRun(context, this, reply.in_game_status, DataTableLoader.Instance.Texts, seed);
        var bot = new MMBot(run);
        for (run.StartNewStage(0); ; run.StartNextStage())
        {
            for (var step = 0; run.Level.Result == null; step++, run.Records.Clear())
            {
                Assert.True(step < MostSteps, $"stage {context.CurrentStageIndex + 1} has no end");
                if (run.Prompt is { } prompt)
                    run.Answer(bot.Choose(prompt));
                run.Step(bot.Think());
            }
            if (run.Level.Result == EGameLevelResult.kCleared)
                Compare(run.Level.Player, served());
            if (run.IsOver)
                return (run, player.Succeed<SCMMExitGame>(new CSMMExitGame()));
        }
    }

    public void InGameLevelUpRequest(int addOnID, Action<SCMMInGameLevelUp> onReply) => Ask(new CSMMInGameLevelUp { level_up_addon = addOnID }, onReply);

    public void ReviveRequest(Action<SCMMRevive> onReply) => Ask(new CSMMRevive(), onReply);

    public void ClearStageRequest(CSMMClearStage request, Action<SCMMClearStage> onReply)
    {
        fight();
        Ask(request, onReply);
    }

    public void ExitStageRequest(CSMMExitGame request, Action<SCMMExitGame> onReply) => Ask(request, onReply);

    public void EncounterNPCRequest(MMObjectType objectType, int index, Action<SCMMEncounterNPC> onReply) =>
        Ask(new CSMMEncounterNPC { object_type = objectType, index = index }, onReply);

    private static void Compare(MMPlayer hero, Run run)
    {
        Assert.Equal((hero.Level, hero.MaxHP), (run.Level, run.MaxHP));
        Assert.Equal(hero.PlayerAddOns.Select(addOn => addOn.AddOnID).Order(), run.AddOns.Order());
    }

    private void Ask<T>(object request, Action<T> onReply) where T : class => onReply(player.Succeed<T>(request));
}
