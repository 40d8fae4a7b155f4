using System.Reflection.Metadata;
using System.Reflection.PortableExecutable;
using System.Text;
using SkiaSharp;

namespace Kiv.Engine.Text;

/// <summary>Reads the game's font from the package that contains it.</summary>
internal static class InterFont
{
    public static SKTypeface Load(FontWeight weight)
    {
        using var assembly = typeof(InterFont).Assembly.GetManifestResourceStream("Inter")!;
        using var package = new PEReader(assembly);
        return SKTypeface.FromData(SKData.CreateCopy(ReadFile(package, $"/Assets/Inter-{weight}.ttf")));
    }

    /// <summary>
    /// The package stores all files in one resource. It begins with an index of names, positions and sizes, and the contents follow.
    /// </summary>
    private static byte[] ReadFile(PEReader package, string name)
    {
        var metadata = package.GetMetadataReader();
        var resource = metadata.ManifestResources.Select(metadata.GetManifestResource)
            .Single(resource => metadata.GetString(resource.Name) == "!AvaloniaResources");
        var start = package.PEHeaders.CorHeader!.ResourcesDirectory.RelativeVirtualAddress + (int)resource.Offset;
        var content = package.GetSectionData(start).GetReader();
        content.ReadInt32(); // size of the resource

        var files = content.ReadInt32() + content.Offset;
        content.ReadInt32(); // version
        for (var left = content.ReadInt32(); left > 0; left--)
        {
            var path = Encoding.UTF8.GetString(content.ReadBytes(content.ReadCompressedInteger()));
            var (offset, size) = (content.ReadInt32(), content.ReadInt32());
            if (path != name)
                continue;
            content.Offset = files + offset;
            return content.ReadBytes(size);
        }
        throw new FileNotFoundException(name);
    }
}
