using System.Diagnostics;
using System.Runtime.InteropServices;
using Kiv.Engine.Input;

namespace Kiv.Client.Tests.Play;

/// <summary>A display without a screen, and a keyboard whose presses reach the window like those of a real one.</summary>
internal sealed partial class VirtualKeyboard : IDisposable
{
    private static readonly Dictionary<Key, string> Symbols = new()
    {
        [Key.Left] = "Left", [Key.Right] = "Right", [Key.Up] = "Up", [Key.Down] = "Down", [Key.Space] = "space",
        [Key.D1] = "1", [Key.D2] = "2", [Key.D3] = "3", [Key.Return] = "Return", [Key.Escape] = "Escape",
    };

    private readonly Process _server;
    private readonly nint _display;
    private readonly HashSet<Key> _held = [];

    private VirtualKeyboard(Process server, nint display, string name) => (_server, _display, DisplayName) = (server, display, name);

    public string DisplayName { get; }

    /// <summary>Returns null if the system can't open such a display.</summary>
    public static VirtualKeyboard? Open()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad("libXtst.so.6", out _))
            return null;
        Process server;
        try
        {
            // Xvfb chooses a free display and prints its number when it is ready, so that several test runs can go on side by side.
            server = Process.Start(new ProcessStartInfo("Xvfb", "-displayfd 1 -screen 0 1280x720x24 -nolisten tcp")
            {
                RedirectStandardOutput = true, RedirectStandardError = true,
            })!;
        }
        catch (System.ComponentModel.Win32Exception)
        {
            return null;
        }
        var name = ":" + server.StandardOutput.ReadLine();
        var display = OpenDisplay(name);
        if (display == 0)
        {
            server.Kill();
            return null;
        }
        // SDL reads the native process environment, so the variable has to be set there.
        _ = SetVariable("DISPLAY", name, 1);
        _ = SetVariable("SDL_VIDEODRIVER", "x11", 1);
        return new VirtualKeyboard(server, display, name);
    }

    public void Set(Key key, bool isDown)
    {
        if (isDown ? !_held.Add(key) : !_held.Remove(key))
            return;
        _ = FakeKey(_display, GetCode(_display, GetSymbol(Symbols[key])), isDown ? 1 : 0, 0);
        _ = Sync(_display, 0);
    }

    /// <summary>Presses a key and releases it, in real time.</summary>
    public void Tap(Key key)
    {
        Set(key, true);
        Thread.Sleep(200);
        Set(key, false);
        Thread.Sleep(400);
    }

    /// <summary>Sends the window with the focus the same message as a click on its close button.</summary>
    public void CloseWindow()
    {
        const int clientMessage = 33;
        // Locks the X server so that the window can't close in the meantime. The X error would end this process.
        _ = Grab(_display);
        _ = GetFocus(_display, out var window, out _);
        var message = new nint[24];
        (message[0], message[4], message[6]) = (clientMessage, window, 32);
        (message[5], message[7]) = (GetAtom(_display, "WM_PROTOCOLS", 0), GetAtom(_display, "WM_DELETE_WINDOW", 0));
        if (window > 1)
            _ = SendEvent(_display, window, 0, 0, message);
        _ = Ungrab(_display);
        _ = Sync(_display, 0);
    }

    public void Dispose()
    {
        foreach (var key in _held.ToArray())
            Set(key, false);
        _ = CloseDisplay(_display);
        // SDL keeps its X connection open, and losing the display would end the process.
        SDL.SDL3.SDL_Quit();
        _ = RemoveVariable("DISPLAY");
        _ = RemoveVariable("SDL_VIDEODRIVER");
        _server.Kill();
        _server.Dispose();
    }

    [LibraryImport("libc", EntryPoint = "setenv", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int SetVariable(string name, string value, int overwrite);

    [LibraryImport("libc", EntryPoint = "unsetenv", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int RemoveVariable(string name);

    [LibraryImport("libX11.so.6", EntryPoint = "XOpenDisplay", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint OpenDisplay(string name);

    [LibraryImport("libX11.so.6", EntryPoint = "XCloseDisplay")]
    private static partial int CloseDisplay(nint display);

    [LibraryImport("libX11.so.6", EntryPoint = "XSync")]
    private static partial int Sync(nint display, int discard);

    [LibraryImport("libX11.so.6", EntryPoint = "XStringToKeysym", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nuint GetSymbol(string name);

    [LibraryImport("libX11.so.6", EntryPoint = "XKeysymToKeycode")]
    private static partial byte GetCode(nint display, nuint symbol);

    [LibraryImport("libX11.so.6", EntryPoint = "XGrabServer")]
    private static partial int Grab(nint display);

    [LibraryImport("libX11.so.6", EntryPoint = "XUngrabServer")]
    private static partial int Ungrab(nint display);

    [LibraryImport("libX11.so.6", EntryPoint = "XGetInputFocus")]
    private static partial int GetFocus(nint display, out nint window, out int revertTo);

    [LibraryImport("libX11.so.6", EntryPoint = "XInternAtom", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint GetAtom(nint display, string name, int onlyIfExists);

    [LibraryImport("libX11.so.6", EntryPoint = "XSendEvent")]
    private static partial int SendEvent(nint display, nint window, int propagate, nint mask, [In] nint[] message);

    [LibraryImport("libXtst.so.6", EntryPoint = "XTestFakeKeyEvent")]
    private static partial int FakeKey(nint display, uint code, int isDown, nuint delay);
}
