using System.Text.RegularExpressions;
using Kiv.Engine.Drawing;

namespace Kiv.Client.Ui;

public partial class ProxyData
{
    /// <summary>
    /// Shows a character or another scene object in the interface. The last anchor that was bound to this field does the work.
    /// </summary>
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

        /// <summary>Screens set this to receive messages from the anchor's components, such as drags that turn a character.</summary>
        public Action<object?>? OnUIComponentEvent;

        public Func<IAnchoredMesh?>? GetMeshCharacterDelegate;
        public Func<IAnchorInput?>? GetMeshUIInputterDelegate;

        public void SetObject(SceneObject? obj) => OnSetObjectEvent?.Invoke(obj);
        public void SetObject(IAnchoredMesh? mesh) => OnSetMeshEvent?.Invoke(mesh);

        /// <summary>Keeps the position and size that the caller has set.</summary>
        public void SetObjectWithNoTransformConfig(SceneObject? obj) => SetObjectWithNoTransformConfigureDelegate?.Invoke(obj);

        public SceneObject? GetObject() => GetObjectDelegate?.Invoke();
        public SceneObject? PopObject() => PopObjectDelegate?.Invoke();
        public IAnchoredMesh? GetCharacter() => GetMeshCharacterDelegate?.Invoke();
        public IAnchorInput? GetMeshUIInputter() => GetMeshUIInputterDelegate?.Invoke();
        public void RefreshOrders() => OnRefreshOrdersEvent?.Invoke();
        public void SetInputEnabled(bool value) => OnSetInputEnabledEvent?.Invoke(value);

        /// <summary>Lets go of the content without destroying it, because the content belongs to the caller.</summary>
        public void Release() => OnReleaseEvent?.Invoke();

        public void UIComponentEvent(object? info) => OnUIComponentEvent?.Invoke(info);
    }

    /// <summary>A place for another template. The value is true if the screen loads and unloads the template itself.</summary>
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

        /// <summary>Returns the view model of the loaded template, or null if it has another type or nothing is loaded.</summary>
        public ProxyT? GetProxyData<ProxyT>() where ProxyT : ProxyData => GetData() as ProxyT;

        private static NotImplementedException Unbound() => new("not yet binded!");
    }

    /// <summary>Finds content that a template provides by name.</summary>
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

    /// <summary>Finds templates by name. The values are their paths.</summary>
    public class TemplatePresetField : PresetField<string>;

    public class SpritePresetField : PresetField<Sprite>;
}
