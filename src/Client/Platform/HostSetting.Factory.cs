using System.Collections;
using System.Text.Json;
using Kiv.Engine.Content;

namespace Kiv.Client.Platform;

public sealed partial record HostSetting
{
    /// <summary>Reads the list of hosts from the player's own file, or else from the one that comes with the game.</summary>
    public static class Factory
    {
        public const string RUNTIME_HOST_FILENAME = "host_runtime";
        private const int LargestList = 1 << 20;

        private static readonly JsonSerializerOptions Lenient = new()
        {
            AllowTrailingCommas = true,
            ReadCommentHandling = JsonCommentHandling.Skip,
        };

        /// <summary>The id of the host entry to use. At 0, the region decides.</summary>
        public static int CustomSelectedHostId
        {
            get => HostMemory.Instance.SelectedHostId;
            set => HostMemory.Instance.SelectedHostId = value;
        }

        public static string RuntimeJsonPath => PathIn(Host.Current.UserFolder);

        /// <summary>Why the player's own file can't be read; null if it can be, or if there is none.</summary>
        public static string? Fault => GetAllHostSettings().Count == 0 ? HostMemory.Instance.Fault : null;

        /// <summary>All host entries. They are read only once. The list is empty if the file has a fault.</summary>
        public static IReadOnlyList<HostSetting> GetAllHostSettings() => GetAllHostSettings(Host.Current.Resources, Host.Current.UserFolder);

        /// <inheritdoc cref="GetAllHostSettings()"/>
        public static IReadOnlyList<HostSetting> GetAllHostSettings(Resources resources, string userFolder) =>
            HostMemory.Instance.Hosts ??= ReadOwnFile(userFolder) ?? ReadBuiltInFile(resources);

        /// <summary>Reads the player's own file again when the list is next needed.</summary>
        public static void ReadAgain() => HostMemory.Instance.Hosts = null;

        /// <summary>Takes the list that comes with the game, until the program ends.</summary>
        public static void PassOverOwnFile() => HostMemory.Instance.Hosts = ReadBuiltInFile(Host.Current.Resources);

        /// <summary>The entry with the selected id, or else the first one for the region, or else the first one of all.</summary>
        /// <exception cref="HostListException">The list has no entry.</exception>
        public static HostSetting Choose(ERegionType region)
        {
            var (hosts, id) = (GetAllHostSettings(), CustomSelectedHostId);
            return hosts.FirstOrDefault(host => id > 0 && host.ID == id || region != ERegionType.kNotSupported && host.RegionType == region)
                ?? (hosts.Count > 0 ? hosts[0] : throw new HostListException($"{id} not found host settings from streaming."));
        }

        /// <summary>Creates a list with only the chosen entry. If that entry points to a remote list, loads the remote list.
        /// If that fails, the first error is the reason, and the second one names the entry.</summary>
        public static IEnumerator CreateHostSettingsFromAllRoutine(ERegionType region, Action<List<HostSetting>> onComplete, Action<string> onError)
        {
            HostSetting host;
            try
            {
                host = Choose(region);
            }
            catch (HostListException error)
            {
                onError.SafeInvoke(error.Message);
                yield break;
            }
            var hosts = FetchAsync(host);
            while (!hosts.IsCompleted)
                yield return null;
            if (hosts.IsCompletedSuccessfully)
            {
                onComplete(hosts.Result);
                yield break;
            }
            onError.SafeInvoke(hosts.Exception?.GetBaseException().Message ?? "Timed out");
            onError.SafeInvoke($"{host.ID} {host.Address} invalid remote host setting.");
        }

        /// <summary>
        /// Creates the entry of the game server to which the version server sends the player. It takes over the version server's key and
        /// settings.
        /// </summary>
        public static HostSetting CreateFromSCRedirectMessage(SCRedirect? redirect, HostSetting? last) =>
            redirect?.address is { } address
                ? (last ?? new HostSetting()) with
                {
                    Alias = last == null ? "AnonymousGameServer" : $"{last.Alias} (GameServer)",
                    Address = address.host,
                    Port = (ushort)address.port,
                }
                : new HostSetting { RegionKey = last?.RegionKey };

        private static async Task<List<HostSetting>> FetchAsync(HostSetting host)
        {
            if (!host.IsReqHostServer)
                return [host];
            var body = await Web.Instance.GetAsync(host.Address, LargestList).ConfigureAwait(false);
            return Parse(System.Text.Encoding.UTF8.GetString(body)) ?? throw new HostListException("Invalid Json Data");
        }

        /// <summary>Returns null if the player has no such file, and an empty list if it has a fault.</summary>
        private static List<HostSetting>? ReadOwnFile(string userFolder)
        {
            // Some editors on Windows add ".txt", and Windows doesn't show it.
            if (new[] { PathIn(userFolder), PathIn(userFolder) + ".txt" }.FirstOrDefault(File.Exists) is not { } path)
                return null;
            try
            {
                return Parse(File.ReadAllText(path)) ?? throw new JsonException("There is no entry.");
            }
            catch (Exception error) when (error is JsonException or IOException or UnauthorizedAccessException)
            {
                // What follows names the place in terms of the parser.
                HostMemory.Instance.Fault = $"{Path.GetFileName(path)}: {error.Message.Split(" Path: ")[0]}";
                Debug.LogWarning($"{path} can't be read: {error.Message}");
                return [];
            }
        }

        private static string PathIn(string userFolder) => Path.Combine(userFolder, RUNTIME_HOST_FILENAME + ".json");

        private static List<HostSetting> ReadBuiltInFile(Resources resources) =>
            Parse(resources.Load<TextResource>("host/" + RUNTIME_HOST_FILENAME)?.Text ?? "[]") ?? [];

        /// <summary>Reads a list. The file may also contain a single entry without a list around it.</summary>
        private static List<HostSetting>? Parse(string text) =>
            JsonSerializer.Deserialize<List<HostSetting?>>(text.TrimStart().StartsWith('{') ? $"[{text}]" : text, Lenient)?.OfType<HostSetting>().ToList()
                is { Count: > 0 } hosts ? hosts : null;
    }
}
