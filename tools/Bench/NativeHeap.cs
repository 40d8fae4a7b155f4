using System.Runtime.InteropServices;

namespace Kiv.Bench;

internal static partial class NativeHeap
{
    /// <summary>
    /// The bytes that native libraries and the runtime have allocated and not freed. Always 0 on systems other than Linux.
    /// </summary>
    public static long Bytes => OperatingSystem.IsLinux() && GetInfo() is var info ? info.InUse + info.Mapped : 0;

    [LibraryImport("libc", EntryPoint = "mallinfo2")]
    private static partial Info GetInfo();

    [StructLayout(LayoutKind.Explicit, Size = 80)]
    private struct Info
    {
        [FieldOffset(32)] public long Mapped;
        [FieldOffset(56)] public long InUse;
    }
}
