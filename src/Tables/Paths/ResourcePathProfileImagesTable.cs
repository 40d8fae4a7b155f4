namespace Kiv.Tables.Paths;

public sealed class ResourcePathProfileImagesTable()
    : KeyedTable<ResourcePathProfileImagesTable, int,
        ResourcePathProfileImagesTable.ResourcePathProfileImagesData>("ResourcePathProfileImages", "vk_resource_path_profile_images.json", row => row.ID)
{
    public sealed class ResourcePathProfileImagesData
    {
        /// <summary>The id of an item.</summary>
        public int ID { get; init; }
        /// <summary>1 for a picture, 2 for a border, 3 for an animated border.</summary>
        [OneOf(1, 2, 3)] public int Type { get; init; }
        /// <summary>The path of the picture. For an animated border, it is a folder with the pictures 01, 02 and so on.</summary>
        [ResourcePath, ResourcePath("{0}/01")] public string Path { get; init; } = "";
        [TextKey] public string Name { get; init; } = "";
        [TextKey] public string Description { get; init; } = "";
        /// <summary>In seconds.</summary>
        public float FrameInterval { get; init; }
        public int FrameCount { get; init; }
        /// <summary>Whether players can see it in the list and choose it.</summary>
        public bool IsDisplayed { get; init; }
        public bool IsOnSale { get; init; }
    }
}
