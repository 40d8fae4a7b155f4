using Kiv.Engine.Content;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Lab;

if (args is ["list"])
{
    foreach (var name in LabScenes.All.Keys)
        Console.WriteLine(name);
    return 0;
}
if (args is ["scaffold", var model])
{
    Console.Write(Kiv.Client.Ui.Framework.Templates.Scaffold.Write(model));
    return 0;
}
if (LabOptions.Parse(args) is not { } options)
{
    Console.Error.WriteLine("""
        dotnet run --project tools/Lab -- list
        dotnet run --project tools/Lab -- NAME                                   opens the scene in a window
        dotnet run --project tools/Lab -- NAME --shot FILE.png --after SECONDS   draws it without a window; --size 1280x720
        """);
    return 1;
}
if (!LabScenes.All.TryGetValue(options.Scene, out var build))
{
    Console.Error.WriteLine($"There is no scene '{options.Scene}'. 'list' names them all.");
    return 1;
}

var window = new GameWindow(new WindowOptions
{
    Title = options.Scene, Width = options.Width, Height = options.Height, Offscreen = options.Shot != null, SmoothEdges = options.Shot != null ? true : null,
});
var time = new SteppedTime();
var hostOptions = new HostOptions(window, Resources.OfProgram(), new Preferences());
using var host = new Host(options.Shot == null ? hostOptions : hostOptions with { Time = time });
var errors = 0;
host.ErrorReported += _ => errors++;
build(host);
if (options.Shot == null)
{
    host.Run();
    return 0;
}

// The picture is the same each time: every frame counts for a sixtieth of a second, however long it takes.
for (var frames = Math.Max(1, (int)Math.Round(options.After * 60)); frames > 0; frames--)
{
    host.Graphics.IsDrawing = frames == 1;
    if (frames == 1)
        host.On(FramePhase.End, () => File.WriteAllBytes(options.Shot, host.Graphics.Capture().ToPng()));
    time.Advance(TimeSpan.FromSeconds(1 / 60.0));
    host.RunFrame();
}
return errors == 0 ? 0 : 1;
