/*
 * Opens the system's file dialog and offers its answer as a task. PickPicture passes a handle to
 * the task's source through SDL as the state, and OnAnswer turns it back into the source and
 * completes the task.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Kiv.Engine.Platform;

/// <summary>The system's dialog for choosing a file. On some systems the result arrives on another thread.</summary>
internal static unsafe class FileDialog
{
    // Never freed, because the dialog reads this memory while it is open.
    private static readonly SDL_DialogFileFilter* Pictures = CreateFilter("PNG, JPEG, WebP, GIF", "png;jpg;jpeg;webp;gif");

    public static Task<string?> PickPicture(SDL_Window* window)
    {
        var answer = new TaskCompletionSource<string?>();
        // The handle keeps the source reachable while only native code refers to it. OnAnswer
        // frees it, so it must run just once for each dialog.
        SDL_ShowOpenFileDialog(&OnAnswer, GCHandle.ToIntPtr(GCHandle.Alloc(answer)), window, Pictures, 1, (byte*)null, false);
        return answer.Task;
    }

    private static SDL_DialogFileFilter* CreateFilter(string name, string pattern)
    {
        var filter = (SDL_DialogFileFilter*)NativeMemory.Alloc((nuint)sizeof(SDL_DialogFileFilter));
        filter->name = (byte*)Marshal.StringToCoTaskMemUTF8(name);
        filter->pattern = (byte*)Marshal.StringToCoTaskMemUTF8(pattern);
        return filter;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void OnAnswer(nint state, byte** files, int filter)
    {
        var handle = GCHandle.FromIntPtr(state);
        var answer = (TaskCompletionSource<string?>)handle.Target!;
        handle.Free();
        // SDL passes null after an error. If the player cancels, the list exists but its first
        // entry is null, so the task's result is null.
        if (files == null)
            answer.SetException(new NotSupportedException(SDL_GetError()));
        else
            answer.SetResult(Marshal.PtrToStringUTF8((nint)files[0]));
    }
}
