using System.Text.Json.Serialization;

namespace Kiv.Tables.Paths;

/// <summary>All sounds by name.</summary>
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
        public string FilePath { get; init; } = "";
        /// <summary>Played in its place in simplified Chinese.</summary>
        [JsonPropertyName("_chinese_filePath")]
        public string ChineseFilePath { get; init; } = "";
        /// <summary>Sets of clips that are loaded together; a clip in none can't be played.</summary>
        [JsonPropertyName("_packages")]
        public string[] Packages { get; init; } = [];
        /// <summary>"BGM"; "3/번" plays it three times, "무한/번" without end; "1.5/초" for that many seconds.</summary>
        [JsonPropertyName("_time")]
        public string Time { get; init; } = "";
    }
}
