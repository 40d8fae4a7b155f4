using System.Runtime.InteropServices;
using Kiv.Client.Platform;

namespace Kiv.Client.Launch;

/// <summary>
/// Writes the errors of a run into a file in the user's folder, for bug reports. Only the last run with errors is kept, and nothing is
/// sent.
/// </summary>
public sealed class CrashLog : IDisposable
{
    private const int MostEntries = 200;

    private readonly string _file;
    private readonly Lock _writing = new();
    private int _entries;
    private string _window = "";

    public CrashLog(string userFolder)
    {
        _file = Path.Combine(userFolder, "errors.log");
        Debug.Written += Write;
        AppDomain.CurrentDomain.UnhandledException += OnCrash;
    }

    public static string SummerizeEnvironment() =>
        $"""
        Logging started time:        {DateTimeOffset.Now:yyyy/MM dd HH:mm:ss.ffffffzzz}
        Application Version:         {VersionControlInfo.ApplicationVersion}
        Runtime:                     {RuntimeInformation.FrameworkDescription}
        Device Model:                {AuthProperty.DeviceModel}
        OS:                          {AuthProperty.OperatingSystem}
        Processor Count:             {Environment.ProcessorCount}
        Processor Type:              {AuthProperty.Processor}
        System Memory Size:          {GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20}

        """;

    /// <summary>Adds facts that are known only after the window has opened. If the file already exists, they are added to it.</summary>
    public void Describe(GraphicsFacts graphics)
    {
        var build = VersionControlInfo.Instance;
        lock (_writing)
        {
            _window = $"""
                Build Version:               {build.buildNumber}, {build.scmCommit}, {build.workingDiffs}
                Graphics Device Name:        {graphics.Name}
                Graphics Device Vendor:      {graphics.Vendor}
                Graphics Device Version:     {graphics.Version}

                """;
            if (_entries > 0)
                File.AppendAllText(_file, _window);
        }
    }

    public void Dispose()
    {
        Debug.Written -= Write;
        AppDomain.CurrentDomain.UnhandledException -= OnCrash;
    }

    private void OnCrash(object sender, UnhandledExceptionEventArgs crash) => Write(LogKind.Exception, $"{crash.ExceptionObject}");

    private void Write(LogKind kind, string message)
    {
        if (kind < LogKind.Error)
            return;
        lock (_writing)
        {
            if (_entries++ == 0)
                File.WriteAllText(_file, SummerizeEnvironment() + _window);
            if (_entries <= MostEntries)
                File.AppendAllText(_file, $"\n{DateTime.Now:HH:mm:ss} {message}\n");
        }
    }
}
