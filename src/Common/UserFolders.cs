namespace Kiv.Common;

public static class UserFolders
{
    /// <summary>
    /// The folder for the user's files, of the game as well as the server. It is KIV_HOME, or else "kiv" in the
    /// settings folder. It may not exist yet.
    /// </summary>
    public static string Home => Environment.GetEnvironmentVariable("KIV_HOME") is { Length: > 0 } own
        ? own
        : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.ApplicationData, Environment.SpecialFolderOption.Create), "kiv");
}
