namespace Kiv.Common;

public static class UserFolders
{
    /// <summary>Where the game and the server keep the user's files: KIV_HOME, or else "kiv" in the settings folder. It may not exist yet.</summary>
    public static string Home => Environment.GetEnvironmentVariable("KIV_HOME") is { Length: > 0 } own
        ? own
        : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.ApplicationData, Environment.SpecialFolderOption.Create), "kiv");
}
