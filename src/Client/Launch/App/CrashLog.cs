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

    private static readonly string Rule = new('=', 78);

    private readonly string _file;
    private readonly Lock _writing = new();
    private int _entries;
    private string _graphics = "";

    public CrashLog(string userFolder)
    {
        _file = Path.Combine(userFolder, "errors.log");
        Debug.Written += Write;
        AppDomain.CurrentDomain.UnhandledException += OnCrash;
    }

    /// <param name="graphics">The lines about the build and the graphics; empty before the window has opened.</param>
    public static string SummerizeEnvironment(string graphics = "") =>
        $"""
        Summarizing runtime environment info...
        {Rule}
        # Runtime environment summarization
        {Rule}
        Logging started time:        {DateTimeOffset.Now:yyyy/MM dd HH:mm:ss.ffffffzzz}
        Engine Version:              {RuntimeInformation.FrameworkDescription}
        Application Version:         {VersionControlInfo.ApplicationVersion}
        Device Model:                {AuthProperty.DeviceModel}
        {graphics}OS:                          {AuthProperty.OperatingSystem}
        Processor Count:             {Environment.ProcessorCount}
        Processor Type:              {AuthProperty.Processor}
        System Memory Size:          {GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20}
        {Rule}

        """;

    /// <summary>Adds facts that are known only after the window has opened. If the file already exists, they are added to it.</summary>
    public void Describe(GraphicsFacts graphics)
    {
        var build = VersionControlInfo.Instance;
        lock (_writing)
        {
            _graphics = $"""
                Build Version:               {build.buildNumber}, {build.scmCommit}, {build.workingDiffs}
                Symbolic Define              {build.defines}
                Graphics Device Name:        {graphics.Name}
                Graphics Device Vendor:      {graphics.Vendor}
                Graphics Device Version:     {graphics.Version}
                Max Texture Size:            {graphics.MaxTextureSize}

                """;
            if (_entries > 0)
                File.AppendAllText(_file, _graphics);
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
                File.WriteAllText(_file, SummerizeEnvironment(_graphics));
            if (_entries <= MostEntries)
                File.AppendAllText(_file, $"\n{DateTime.Now:HH:mm:ss} {message}\n");
        }
    }
}
