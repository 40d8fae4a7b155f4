using System.Runtime;

namespace Kiv;

/// <summary>Most of a start is spent compiling. The runtime notes what one start needed, and compiles that on another core at the next.</summary>
public static class StartProfile
{
    public static void Use(string userFolder)
    {
        ProfileOptimization.SetProfileRoot(Directory.CreateDirectory(Path.Combine(userFolder, "cache")).FullName);
        ProfileOptimization.StartProfile("start.profile");
    }
}
