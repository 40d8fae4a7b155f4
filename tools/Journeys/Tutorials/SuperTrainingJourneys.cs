using Kiv.Client.Tutorials;
using static Kiv.Client.Tutorials.ETutorialType;

namespace Kiv.Journeys.Tutorials;

internal static class SuperTrainingJourneys
{
    [Journeys]
    private static IEnumerable<Journey> Aimed_trainings_are_cleared_by_the_pointer_too() =>
        from type in new[] { kTrainingSkyfall, kTrainingBombing, kTrainingWarp }
        select new Journey(new("Trainings"), $"Points_through_{$"{type}"[1..]}", game => game.PlayAlone(type, new(game) { AimsByPointer = true }));
}
