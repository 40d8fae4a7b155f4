using System.ComponentModel;
using System.Diagnostics;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Kiv.Engine.Platform;

/// <summary>
/// Shows a notification on the desktop. SDL has no function for this. If the system has no notifications, nothing happens.
/// </summary>
internal static unsafe partial class DesktopNotice
{
    public static void Show(SDL_Window* window, string title, string text)
    {
        if (OperatingSystem.IsWindows())
            ShowOnWindows(SDL_GetPointerProperty(SDL_GetWindowProperties(window), SDL_PROP_WINDOW_WIN32_HWND_POINTER, 0), title, text);
        else if (OperatingSystem.IsMacOS())
            Run("osascript", "-e", "on run argv", "-e", "display notification (item 2 of argv) with title (item 1 of argv)", "-e", "end run", title, text);
        else
            Run("notify-send", "--app-name=Kiv", "--", title, text);
    }

    private static void Run(string program, params string[] arguments)
    {
        try
        {
            Process.Start(program, arguments).Dispose();
        }
        catch (Win32Exception)
        {
            // The program isn't installed, so no notification appears.
        }
    }

    /// <summary>
    /// Windows shows notifications at an icon beside the clock. Each notification replaces the icon of the last one, and Windows removes
    /// the icon after the window has closed.
    /// </summary>
    private static void ShowOnWindows(nint window, string title, string text)
    {
        const uint add = 0, delete = 2, withIcon = 2, withBalloon = 0x10;
        const nint plainIcon = 32512;
        var data = new NotifyIconData
        {
            Size = (uint)sizeof(NotifyIconData), Window = window, Id = 1, Flags = withIcon | withBalloon, Icon = LoadIcon(0, plainIcon),
        };
        // One character less than the fields can hold, because both texts must end with a zero.
        title.AsSpan(0, Math.Min(title.Length, 63)).CopyTo(new Span<char>(data.Title, 63));
        text.AsSpan(0, Math.Min(text.Length, 255)).CopyTo(new Span<char>(data.Text, 255));
        ShellNotifyIcon(delete, &data);
        ShellNotifyIcon(add, &data);
    }

    [LibraryImport("shell32", EntryPoint = "Shell_NotifyIconW")]
    private static partial int ShellNotifyIcon(uint message, NotifyIconData* data);

    [LibraryImport("user32", EntryPoint = "LoadIconW")]
    private static partial nint LoadIcon(nint instance, nint name);

    [StructLayout(LayoutKind.Sequential)]
    private struct NotifyIconData
    {
        public uint Size;
        public nint Window;
        public uint Id, Flags, CallbackMessage;
        public nint Icon;
        public fixed char Tip[128];
        public uint State, StateMask;
        public fixed char Text[256];
        public uint Version;
        public fixed char Title[64];
        public uint InfoFlags;
        public Guid Item;
        public nint BalloonIcon;
    }
}
