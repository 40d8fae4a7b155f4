using System.Runtime.InteropServices;

namespace Kiv.Bench;

internal static partial class NativeHeap
{
    /// <summary>What native libraries and the runtime have allocated and not freed. Known on Linux only; 0 elsewhere.</summary>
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
