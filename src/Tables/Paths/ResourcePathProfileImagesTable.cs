namespace Kiv.Tables.Paths;

public sealed class ResourcePathProfileImagesTable()
    : KeyedTable<ResourcePathProfileImagesTable, int,
        ResourcePathProfileImagesTable.ResourcePathProfileImagesData>("ResourcePathProfileImages", "vk_resource_path_profile_images.json", row => row.ID)
{
    public sealed class ResourcePathProfileImagesData
    {
        /// <summary>An item id.</summary>
        public int ID { get; init; }
        /// <summary>1 picture, 2 still border, 3 animated border.</summary>
        public int Type { get; init; }
        /// <summary>Of the picture, or of the folder with the frames 01, 02 and so on.</summary>
        public string Path { get; init; } = "";
        [TextKey] public string Name { get; init; } = "";
        [TextKey] public string Description { get; init; } = "";
        /// <summary>In seconds.</summary>
        public float FrameInterval { get; init; }
        public int FrameCount { get; init; }
        /// <summary>Offered for choice.</summary>
        public bool IsDisplayed { get; init; }
        public bool IsOnSale { get; init; }
    }
}
