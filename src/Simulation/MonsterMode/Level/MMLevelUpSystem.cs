/*
 * Gained levels wait in a queue that one routine works off. It celebrates a level, reports the
 * zoom, makes the offer and then idles step by step until OnReply clears _isChoosing. Only then
 * does it take the next level, whose offer therefore comes from the status that the reply has
 * updated.
 */
namespace Kiv.Simulation.MonsterMode;

/// <summary>
/// For each new level the hero celebrates, the player chooses one of three add-ons, and the server replies. The game goes on during this.
/// </summary>
internal sealed class MMLevelUpSystem(MMGameLevel level)
{
    private const float CelebrationTime = 1;
    private const float Magnification = 2.5f;
    private const float ZoomTime = 1;

    private readonly Queue<int> _owed = [];
    private bool _isChoosing;

    public bool IsRunning { get; private set; }

    public void OnPlayerLevelUp(int oldLevel, int newLevel)
    {
        // Going from level 3 to 5 queues 4 and 5, so each gets its own offer.
        for (var gained = oldLevel + 1; gained <= newLevel; gained++)
            _owed.Enqueue(gained);
        // A routine that is already running finds the new levels in the queue by itself.
        if (!IsRunning && _owed.Count > 0)
            level.Start(MultipleLevelupRoutine());
    }

    private IEnumerable<float> MultipleLevelupRoutine()
    {
        IsRunning = true;
        while (_owed.TryDequeue(out var gained))
        {
            level.Player.Celebrate(gained);
            yield return CelebrationTime;
            level.Report(new MMZoomStarted(Magnification, ZoomTime, IsBoss: false));
            Offer(gained);
            while (_isChoosing)
                yield return MMRoutine.NextStep;
        }
        level.Report(new MMZoomStopped());
        IsRunning = false;
    }

    private void Offer(int gained)
    {
        // A separate array, so that the chosen index still means the same add-on if the status
        // list changes meanwhile.
        int[] offer = [.. level.Run.Status.level_up_addons.Where(MMAddOn.Exists).Take(MMOffers.LevelUpChoices)];
        // With nothing to offer there is no prompt and no reply to wait for, so the routine goes
        // straight on.
        _isChoosing = offer.Length > 0;
        if (_isChoosing)
            level.Ask(new MMLevelUpPrompt(gained, offer), index =>
            {
                level.Player.AddNewAddOn(offer[index]);
                level.Report(new MMAddOnGained(offer[index]));
                level.Run.Hooks.InGameLevelUpRequest(offer[index], OnReply);
            });
    }

    // If the server refuses, the hero keeps the add-on and the game goes on.
    private void OnReply(SCMMInGameLevelUp reply)
    {
        _isChoosing = false;
        if (reply.result != ErrorCode.EC_OK)
            return;
        var status = level.Run.Status;
        // An empty list keeps the old choices, whereas the lists below go by their flags.
        if (reply.level_up_addons.Count > 0)
            MMRun.Replace(status.level_up_addons, reply.level_up_addons);
        if (reply.angel_change)
            MMRun.Replace(status.angel_addons, reply.angel_addons);
        if (reply.roulette_change)
            MMRun.Replace(status.roulette_infos, reply.roulette_infos);
        if (reply.devil_change)
            status.devil_addon = reply.devil_addon;
        if (reply.current_hp > 0)
            level.Player.Health.SetHP(reply.current_hp);
    }
}
