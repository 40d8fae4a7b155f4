using System.Text.RegularExpressions;
using Kiv.Engine.Drawing;

namespace Kiv.Client.Ui;

public partial class ProxyData
{
    /// <summary>Puts a character or another scene object into the interface. The anchor that bound last serves it.</summary>
    public class ObjectAnchorField : ProxyField<string?>
    {
        public Action<SceneObject?>? OnSetObjectEvent;
        public Action<SceneObject?>? SetObjectWithNoTransformConfigureDelegate;
        public Func<SceneObject?>? GetObjectDelegate;
        public Func<SceneObject?>? PopObjectDelegate;
        public Action<IAnchoredMesh?>? OnSetMeshEvent;
        public Action? OnRefreshOrdersEvent;
        public Action<bool>? OnSetInputEnabledEvent;
        public Action? OnReleaseEvent;

        /// <summary>Screens listen here to what components of the anchor tell, such as drags that turn a character.</summary>
        public Action<object?>? OnUIComponentEvent;

        public Func<IAnchoredMesh?>? GetMeshCharacterDelegate;
        public Func<IAnchorInput?>? GetMeshUIInputterDelegate;

        public void SetObject(SceneObject? obj) => OnSetObjectEvent?.Invoke(obj);
        public void SetObject(IAnchoredMesh? mesh) => OnSetMeshEvent?.Invoke(mesh);

        /// <summary>Leaves position and size as the caller set them.</summary>
        public void SetObjectWithNoTransformConfig(SceneObject? obj) => SetObjectWithNoTransformConfigureDelegate?.Invoke(obj);

        public SceneObject? GetObject() => GetObjectDelegate?.Invoke();
        public SceneObject? PopObject() => PopObjectDelegate?.Invoke();
        public IAnchoredMesh? GetCharacter() => GetMeshCharacterDelegate?.Invoke();
        public IAnchorInput? GetMeshUIInputter() => GetMeshUIInputterDelegate?.Invoke();
        public void RefreshOrders() => OnRefreshOrdersEvent?.Invoke();
        public void SetInputEnabled(bool value) => OnSetInputEnabledEvent?.Invoke(value);

        /// <summary>Forgets what is held; it belongs to who handed it over.</summary>
        public void Release() => OnReleaseEvent?.Invoke();

        public void UIComponentEvent(object? info) => OnUIComponentEvent?.Invoke(info);
    }

    /// <summary>A place for another template. True means that the screen loads and unloads it itself.</summary>
    public class GameControlHolderField : ProxyField<bool>
    {
        public Action Load = static () => throw Unbound();
        public Action<string?> DynamicLoad = static _ => throw Unbound();
        public Action Unload = static () => throw Unbound();
        public Action Activate = static () => throw Unbound();
        public Action Inactivate = static () => throw Unbound();
        public Func<bool> IsLoaded = static () => false;
        public Func<bool> IsActivated = static () => false;
        public Func<ProxyData?> GetData = static () => throw Unbound();

        /// <summary>The view model of the loaded template, or null when it is none of that kind or nothing is loaded.</summary>
        public ProxyT? GetProxyData<ProxyT>() where ProxyT : ProxyData => GetData() as ProxyT;

        private static NotImplementedException Unbound() => new("not yet binded!");
    }

    /// <summary>Looks up what a template offers under names.</summary>
    public class PresetField<T> : ProxyField<IEnumerable<KeyValuePair<string, T?>>?> where T : class
    {
        public Func<string?, T?>? FindSingleDelegate;
        public Func<IEnumerable<KeyValuePair<string, T?>>>? GetEntriesDelegate;

        public override IEnumerable<KeyValuePair<string, T?>>? Value
        {
            get => GetEntriesDelegate.SafeInvoke();
            set => throw new NotSupportedException();
        }

        public T? FindSingle(string? key) => FindSingleDelegate == null ? null : FindSingleDelegate.SafeInvoke(key);

        public IEnumerable<KeyValuePair<string, T?>> FindMatches(Regex pattern)
        {
            foreach (var entry in Value ?? [])
                if (pattern.IsMatch(entry.Key))
                    yield return entry;
        }
    }

    /// <summary>Values are paths of templates.</summary>
    public class TemplatePresetField : PresetField<string>;

    public class SpritePresetField : PresetField<Sprite>;
}
