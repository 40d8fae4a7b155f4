/*
 * Wraps the engine's Preferences so that many changes cost one save. Set and Remove pass each
 * change on at once and raise _isChanged. Save runs at the end of each frame and from Dispose, and
 * does nothing while the flag is down.
 */
using Kiv.Engine.Content;

namespace Kiv.Client.Models;

/// <summary>Stores model values on this device. Several changes within a frame are written together at its end.</summary>
internal sealed class DeviceStore : Singleton<DeviceStore>, IDisposable
{
    private readonly Preferences _preferences = Host.Current.Preferences;
    private readonly IDisposable _saving;
    private bool _isChanged;

    public DeviceStore() => _saving = Host.Current.On(FramePhase.End, Save);

    public bool Has(string key) => _preferences.Has(key);

    public string GetString(string key) => _preferences.GetString(key);

    public int GetInt(string key, int fallback) => _preferences.GetInt(key, fallback);

    public void Set(string key, string value)
    {
        _preferences.Set(key, value);
        _isChanged = true;
    }

    public void Set(string key, int value)
    {
        _preferences.Set(key, value);
        _isChanged = true;
    }

    public void Remove(string key)
    {
        _preferences.Remove(key);
        _isChanged = true;
    }

    public void RemoveAll(Func<string, bool> isObsolete)
    {
        // The list is a copy, because Remove changes the keys while the loop runs.
        foreach (var key in _preferences.Keys.Where(isObsolete).ToList())
            Remove(key);
    }

    public void Dispose()
    {
        _saving.Dispose();
        // Writes changes made since the last frame ended, which no later frame would save now that
        // the callback is gone.
        Save();
    }

    private void Save()
    {
        if (!_isChanged)
            return;
        _isChanged = false;
        _preferences.Save();
    }
}
