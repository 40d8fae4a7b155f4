using Kiv.Client.Ui;
using Kiv.Engine.Content;
using Kiv.Engine.Drawing;
using Kiv.Journeys.Driving;
using Kiv.Journeys.Tutorials;

namespace Kiv.Lab;

/// <summary>
/// Plays journeys and draws pictures of all screens that they open. The pictures and a contact sheet are saved in artifacts/tour/FEATURE.
/// </summary>
internal static class Tour
{
    /// <param name="filter">A feature, or a word from a journey's name. Null plays all journeys.</param>
    /// <returns>Whether all journeys reached their end.</returns>
    public static bool Run(string? filter, DriverOptions options)
    {
        var journeys = Journey.Matching(filter);
        if (journeys.Count == 0)
        {
            Console.Error.WriteLine($"There is no such journey. Features: {string.Join(", ", Journey.All.Select(one => one.Mark.Feature).Distinct())}");
            return false;
        }
        var failed = journeys.GroupBy(journey => journey.Mark.Feature).Sum(feature => DrawFeature(feature.Key, [.. feature], options));
        if (filter == null)
            NameUnopenedSlots();
        Console.WriteLine($"{journeys.Count - failed} of {journeys.Count} journeys came to their end.");
        return failed == 0;
    }

    private static int DrawFeature(string feature, List<Journey> journeys, DriverOptions options)
    {
        var folder = Path.Combine("artifacts", "tour", feature);
        if (Directory.Exists(folder))
            Directory.Delete(folder, recursive: true);
        Directory.CreateDirectory(folder);
        var (sheet, flaws, seen) = (new ContactSheet(), new SortedSet<string>(), new HashSet<string>());
        Dictionary<string, Picture> outcomes = [];
        var failed = journeys.Count(journey => !Play(journey, options with
        {
            OnFlaw = flaw => flaws.Add(flaw),
            // Most journeys pass the same screens, so each screen gets only one picture.
            WantsPicture = name => !Enum.IsDefined(typeof(UISlotType), "k" + name) || !seen.Contains(name),
            OnOutOfReach = flaw => flaws.Add(flaw),
            OnPicture = (name, picture) =>
            {
                seen.Add(name);
                var file = $"{sheet.Count + 1:00}-{string.Concat(name.Select(letter => char.IsLetterOrDigit(letter) ? letter : '-'))}";
                File.WriteAllBytes(Path.Combine(folder, file + ".png"), picture.ToPng());
                sheet.Add(file, picture);
                if (name == PlayerBot.Outcome)
                    outcomes[journey.Name] = picture;
            },
        }));
        foreach (var flaw in flaws)
            Console.WriteLine($"  looks wrong: {flaw}");
        sheet.Save(Path.Combine(folder, "sheet.png"));
        DrawOutcomes(outcomes, folder);
        Console.WriteLine($"{sheet.Count} pictures and sheet.png in {folder}");
        return failed;
    }

    /// <summary>
    /// Draws one picture for each lesson that the bot has played. It is the last one of those that were taken after a task.
    /// </summary>
    private static void DrawOutcomes(Dictionary<string, Picture> outcomes, string folder)
    {
        if (outcomes.Count < 2)
            return;
        var sheet = new ContactSheet();
        foreach (var (journey, picture) in outcomes)
            sheet.Add(journey, picture);
        sheet.Save(Path.Combine(folder, "outcomes.png"));
    }

    private static bool Play(Journey journey, DriverOptions options)
    {
        try
        {
            journey.Play(options);
            Console.WriteLine(journey.Path);
            return true;
        }
        catch (Exception error)
        {
            Console.WriteLine($"FAILED {journey.Path}: {error}");
            return false;
        }
    }

    private static void NameUnopenedSlots()
    {
        var unopened = SlotTable.Read(Resources.OfProgram()).Select(row => row.Type).Except(Driver.EverOpened).ToList();
        if (unopened.Count > 0)
            Console.WriteLine($"No journey opens {string.Join(", ", unopened)}.");
    }
}
