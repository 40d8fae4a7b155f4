using System.Text.Json.Serialization;

namespace Kiv.Tables.Paths;

/// <summary>All sounds, by their names.</summary>
public sealed class ResourcePathSoundClipsTable()
    : KeyedTable<ResourcePathSoundClipsTable, string,
        ResourcePathSoundClipsTable.ResourcePathSoundClipsData>("ResourcePathSoundClips", "vk_resource_path_sound_clips.json", row => row.ClipName)
{
    public sealed class ResourcePathSoundClipsData
    {
        /// <summary>The name by which the sound is played.</summary>
        [JsonPropertyName("_clipName")]
        public string ClipName { get; init; } = "";
        [JsonPropertyName("_filePath")]
        [ResourcePath] public string FilePath { get; init; } = "";
        /// <summary>A different file for players with simplified Chinese.</summary>
        [JsonPropertyName("_chinese_filePath")]
        public string ChineseFilePath { get; init; } = "";
        /// <summary>
        /// The packages of sounds to which the clip belongs. A package is loaded as a whole. A clip without a package can't be played.
        /// </summary>
        [JsonPropertyName("_packages")]
        public string[] Packages { get; init; } = [];
        /// <summary>
        /// "BGM" for music. "3/번" plays the clip three times, and "무한/번" again and again. "1.5/초" plays it for 1.5 seconds.
        /// </summary>
        [JsonPropertyName("_time")]
        public string Time { get; init; } = "";
    }
}
