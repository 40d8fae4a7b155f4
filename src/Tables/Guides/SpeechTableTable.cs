using System.Text.Json.Serialization;
using Kiv.Tables.Paths;

namespace Kiv.Tables.Guides;

/// <summary>Lines that tutorials speak.</summary>
public sealed class SpeechTableTable()
    : KeyedTable<SpeechTableTable, string, SpeechTableTable.SpeechTableData>("SpeechTable", "vk_speech_table.json", row => row.I18NKEY)
{
    public sealed class SpeechTableData
    {
        [JsonPropertyName("I18N_KEY")]
        [TextKey] public string I18NKEY { get; init; } = "";
        /// <summary>The speaker's name is the text "COMMON:WORD_" and this in upper case.</summary>
        public string Narrator { get; init; } = "";
        /// <summary>Name of the speaker's pose; empty keeps the one shown.</summary>
        public string SpeechTemplate { get; init; } = "";
        /// <summary>A recorded voice in place of the speaker's babble, if any.</summary>
        [RowOf<ResourcePathSoundClipsTable>] public string Sound { get; init; } = "";
    }
}
