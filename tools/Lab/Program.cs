/*
 * Picks one job from the command line words and ends the process with 0 on success or 1 on
 * failure. The forms are tried from top to bottom and the first match returns, so the words are
 * read as a scene name with options after the fixed forms have not matched. Scenes come from
 * LabScenes.All by name. SceneShot draws them to a file, or a Host builds them in a window and
 * runs until it ends.
 */
using Kiv.Engine.Content;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Journeys.Driving;
using Kiv.Lab;

if (args is ["list"])
{
    foreach (var name in LabScenes.All.Keys)
        Console.WriteLine(name);
    return 0;
}
if (args is ["features"])
{
    // The features with the most journeys come first, so that the processes which share the work end at about the same time.
    foreach (var (feature, _) in Journey.All.CountBy(journey => journey.Mark.Feature).OrderByDescending(feature => feature.Value))
        Console.WriteLine(feature);
    return 0;
}
if (args is ["scaffold", var model])
{
    if (Kiv.Client.Ui.Scaffold.Write(model) is not { } template)
    {
        Console.Error.WriteLine($"There is no view model '{model}'.");
        return 1;
    }
    Console.Write(template);
    return 0;
}
// Parse takes a scene first and then options in pairs, so an even number of words means that no
// feature was given. Then an empty name is put in front, which becomes null below and plays all
// journeys.
if (args is ["tour", .. var words] && LabOptions.Parse(words.Length % 2 == 1 ? words : ["", .. words]) is { } tour)
{
    var view = new DriverOptions { Width = tour.Width, Height = tour.Height, Language = LabOptions.Language };
    return Tour.Run(tour.Scene == "" ? null : tour.Scene, view) ? 0 : 1;
}
if (args is ["shots", var folder, .. var filter])
{
    var failed = 0;
    Directory.CreateDirectory(folder);
    // A scene must contain all the words, in any case. Without words All is true, so every scene
    // is drawn.
    foreach (var (name, scene) in LabScenes.All.Where(scene => filter.All(word => scene.Key.Contains(word, StringComparison.OrdinalIgnoreCase))))
    {
        // Two seconds are 120 frames in SceneShot. The slash is replaced so that "Ui/Kit" becomes
        // ui-kit.png and not a file in a subfolder.
        var errors = SceneShot.Draw(new LabOptions(name) { After = 2 }, scene, Path.Combine(folder, name.Replace('/', '-').ToLowerInvariant() + ".png"));
        Console.WriteLine(errors == 0 ? name : $"{name}: {errors} errors");
        failed += errors;
    }
    return failed == 0 ? 0 : 1;
}
if (LabOptions.Parse(args) is not { } options)
{
    Console.Error.WriteLine("""
        ./lab list                                   names the scenes; ./lab features those that have journeys
        ./lab NAME                                   opens the scene in a window
        ./lab NAME --shot FILE.png --after SECONDS   draws it without a window; --size 1280x720, --language th
        ./lab shots FOLDER [WORD]                    draws every scene, or those with the word in their name
        ./lab tour [FEATURE]                         draws journeys into artifacts/tour, with the same options
        ./lab scaffold CLASS                         writes a first template for a view model
        """);
    return 1;
}
if (!LabScenes.All.TryGetValue(options.Scene, out var build))
{
    Console.Error.WriteLine($"There is no scene '{options.Scene}'. 'list' names them all.");
    return 1;
}

if (options.Shot != null)
    return SceneShot.Draw(options, build, options.Shot) == 0 ? 0 : 1;

var window = new GameWindow(new WindowOptions { Title = options.Scene, Width = options.Width, Height = options.Height });
using var host = new Host(new HostOptions(window, Resources.OfProgram(), new Preferences()));
build(host);
host.Run();
return 0;
