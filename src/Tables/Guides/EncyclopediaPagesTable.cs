using System.Text.Json.Serialization;

namespace Kiv.Tables.Guides;

public sealed class EncyclopediaPagesTable()
    : KeyedTable<EncyclopediaPagesTable, int, EncyclopediaPagesTable.EncyclopediaPagesData>("EncyclopediaPages", "vk_encyclopedia_pages.json", row => row.ID)
{
    public sealed class EncyclopediaPagesData
    {
        /// <summary>The pages that the code opens also have a value in the encyclopedia's EPage.</summary>
        public int ID { get; init; }
        public bool EnableTitle { get; init; }
        /// <summary>The title of the page. The list of pages shows it, too.</summary>
        [TextKey] public string TitleText { get; init; } = "";
        /// <summary>Whether the page has up to three pictures in a row.</summary>
        public bool EnableLayout1 { get; init; }
        [JsonPropertyName("Layout1_Image1")]
        [ResourcePath] public string Layout1Image1 { get; init; } = "";
        [JsonPropertyName("Layout1_Image1_ScaleX")]
        public float Layout1Image1ScaleX { get; init; }
        [JsonPropertyName("Layout1_Image1_ScaleY")]
        public float Layout1Image1ScaleY { get; init; }
        [JsonPropertyName("Layout1_Image2")]
        [ResourcePath] public string Layout1Image2 { get; init; } = "";
        [JsonPropertyName("Layout1_Image2_ScaleX")]
        public float Layout1Image2ScaleX { get; init; }
        [JsonPropertyName("Layout1_Image2_ScaleY")]
        public float Layout1Image2ScaleY { get; init; }
        [JsonPropertyName("Layout1_Image3")]
        [ResourcePath] public string Layout1Image3 { get; init; } = "";
        [JsonPropertyName("Layout1_Image3_ScaleX")]
        public float Layout1Image3ScaleX { get; init; }
        [JsonPropertyName("Layout1_Image3_ScaleY")]
        public float Layout1Image3ScaleY { get; init; }
        /// <summary>Whether the page has one picture with a text.</summary>
        public bool EnableLayout2 { get; init; }
        [JsonPropertyName("layout2_Image1")]
        [ResourcePath] public string Layout2Image1 { get; init; } = "";
        [JsonPropertyName("Layout2_Image1_ScaleX")]
        public float Layout2Image1ScaleX { get; init; }
        [JsonPropertyName("Layout2_Image1_ScaleY")]
        public float Layout2Image1ScaleY { get; init; }
        [JsonPropertyName("Layout2_Text")]
        [TextKey] public string Layout2Text { get; init; } = "";
        public bool EnableAdditionalText { get; init; }
        [TextKey] public string AdditionalText { get; init; } = "";
    }
}
