using System.Text.Json;
using Seasons = System.Collections.Generic.Dictionary<int, Kiv.Protocol.SCPrevTopLadder>;

namespace Kiv.Client.Models;

/// <summary>
/// The best players of past seasons. Past seasons never change, so the client fetches them once and stores them in an encrypted file.
/// </summary>
internal sealed class HallOfFame
{
    public HallOfFame(string path)
    {
        Path = path;
        try
        {
            if (!File.Exists(path))
                return;
            var stored = JsonSerializer.Deserialize<Dictionary<int, Dictionary<int, byte[]>>>(SodiumStreamEncryption.DecryptBox(File.ReadAllBytes(path)));
            ByMode = Convert(stored ?? [], body => MessageFormat.Read<SCPrevTopLadder>(body));
        }
        catch (Exception error)
        {
            Debug.Log($"{path} can't be read, and its seasons are fetched again: {error.Message}");
        }
    }

    public string Path { get; }

    public Dictionary<int, Seasons> ByMode { get; } = [];

    public void Save()
    {
        var text = JsonSerializer.Serialize(Convert(ByMode, season => MessageFormat.Write(season)));
        try
        {
            Directory.CreateDirectory(System.IO.Path.GetDirectoryName(Path)!);
            // Writes to a new file and renames it, so that a crash never leaves half a file.
            File.WriteAllBytes(Path + ".new", SodiumStreamEncryption.EncryptBox(text));
            File.Move(Path + ".new", Path, overwrite: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Debug.LogWarning($"{Path} can't be written: {error.Message}");
        }
    }

    private static Dictionary<int, Dictionary<int, TTo>> Convert<TFrom, TTo>(Dictionary<int, Dictionary<int, TFrom>> modes, Func<TFrom, TTo> convert) =>
        modes.ToDictionary(mode => mode.Key, mode => mode.Value.ToDictionary(season => season.Key, season => convert(season.Value)));
}
