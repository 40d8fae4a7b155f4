using System.Text.Json.Serialization;
using Kiv.Tables.Paths;

namespace Kiv.Tables.Guides;

/// <summary>What the characters say in tutorials.</summary>
public sealed class SpeechTableTable()
    : KeyedTable<SpeechTableTable, string, SpeechTableTable.SpeechTableData>("SpeechTable", "vk_speech_table.json", row => row.I18NKEY)
{
    public sealed class SpeechTableData
    {
        [JsonPropertyName("I18N_KEY")]
        [TextKey] public string I18NKEY { get; init; } = "";
        /// <summary>The speaker. Their name is the text with the key "COMMON:WORD_" and this value in capital letters.</summary>
        public string Narrator { get; init; } = "";
        /// <summary>The pose of the speaker. If it is empty, the pose doesn't change.</summary>
        [ValueOf("JOVMeshCharacter.EState", Prefix = "k")] public string SpeechTemplate { get; init; } = "";
        /// <summary>A recorded voice. If there is none, the speaker babbles.</summary>
        [RowOf<ResourcePathSoundClipsTable>] public string Sound { get; init; } = "";
    }
}
