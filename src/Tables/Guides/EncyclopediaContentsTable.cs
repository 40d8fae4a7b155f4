/*
 * Lists the blocks of the encyclopedia's pages, several of which can share a PageID. The base
 * class is ListTable and gets no key selector, unlike the keyed tables, so a block isn't looked up
 * by its ID through a key. Each block has room for three pictures, each with a back image.
 */
namespace Kiv.Tables.Guides;

/// <summary>The parts of an encyclopedia page below its head. A scale of 0 or less counts as 1.</summary>
public sealed class EncyclopediaContentsTable()
    : ListTable<EncyclopediaContentsTable, EncyclopediaContentsTable.EncyclopediaContentsData>("EncyclopediaContents", "vk_encyclopedia_contents.json")
{
    public sealed class EncyclopediaContentsData
    {
        public int ID { get; init; }
        [RowOf<EncyclopediaPagesTable>] public int PageID { get; init; }
        public bool EnableTitle { get; init; }
        [TextKey] public string TitleText { get; init; } = "";
        [ResourcePath] public string Image1 { get; init; } = "";
        /// <summary>
        /// A scale that the JSON leaves out stays 0 and therefore counts as 1. For example, X = 0
        /// and Y = 1.5 mean 1 and 1.5.
        /// </summary>
        public float Image1ScaleX { get; init; }
        public float Image1ScaleY { get; init; }
        [ResourcePath] public string BackImage1 { get; init; } = "";
        /// <summary>
        /// The back image has its own scales, so changing those of Image1 leaves these values as
        /// they are.
        /// </summary>
        public float BackImage1ScaleX { get; init; }
        public float BackImage1ScaleY { get; init; }
        [ResourcePath] public string Image2 { get; init; } = "";
        public float Image2ScaleX { get; init; }
        public float Image2ScaleY { get; init; }
        [ResourcePath] public string BackImage2 { get; init; } = "";
        public float BackImage2ScaleX { get; init; }
        public float BackImage2ScaleY { get; init; }
        [ResourcePath] public string Image3 { get; init; } = "";
        public float Image3ScaleX { get; init; }
        public float Image3ScaleY { get; init; }
        [ResourcePath] public string BackImage3 { get; init; } = "";
        public float BackImage3ScaleX { get; init; }
        public float BackImage3ScaleY { get; init; }
        [TextKey] public string Description { get; init; } = "";
    }
}
