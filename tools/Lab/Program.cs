using Kiv.Lab;

if (args is ["list"])
{
    foreach (var name in LabScenes.All.Keys)
        Console.WriteLine(name);
    return 0;
}
Console.Error.WriteLine("""
    dotnet run --project tools/Lab -- list
    dotnet run --project tools/Lab -- NAME                                   opens the scene in a window
    dotnet run --project tools/Lab -- NAME --shot FILE.png --after SECONDS   draws it without a window; --size 1280x720
    """);
return 1;
