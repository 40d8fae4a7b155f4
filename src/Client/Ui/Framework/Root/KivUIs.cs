using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// The root of the interface. A screen loads a slot by its type, binds its controls, fills its view model, and later hides or unloads the
/// slot. Slots can stand in front of a shared background, which is a slot too.
/// </summary>
public sealed partial class KivUIs : Component
{
    public const string MIDDLE_PARENT_NAME = "Middle";

    private const float CommonRatio = 16f / 9;

    private static KivUIs? _instance;

    private readonly Dictionary<UISlotType, LoadedSlot> _loadedSlots = [];
    private List<SlotRow> _rows = [];
    private SceneObject _canvas = null!;
    private UIBoneController? _launcherBone;
    private UIBoneController? _uiBone;
    private IDisposable? _disposablePatchUI;
    private bool _areSlotsOutdated;

    /// <summary>Raised after slots were loaded, unloaded, shown or hidden.</summary>
    public event Action? OnUISlotsUpdated;

    /// <summary>The root of the running host. It is created at the first use.</summary>
    public static KivUIs Instance
    {
        get
        {
            // Code that runs while a host shuts down may create a new root. The next host must not use that one.
            if (_instance is not { IsDestroyed: false } || _instance.Host != Host.Current)
                _instance = new SceneObject("KivUIs").Add<KivUIs>();
            return _instance;
        }
    }

    public static bool Exists => _instance is { IsDestroyed: false };

    public Camera UICamera { get; private set; } = null!;

    /// <summary>A loaded template and its view model.</summary>
    public sealed record ProxyRefData(JOVProxyRoot? ProxyRoot, ProxyData? ProxyData);

    private sealed record LoadedSlot(ProxyRefData Ref, int Count);

    /// <summary>Creates the camera, the canvas and the launcher's slots.</summary>
    public void Initialize()
    {
        if (_launcherBone != null)
            return;
        var top = new SceneObject("UICamera") { Layer = Layers.Ui };
        UICamera = top.Add<Camera>();
        (UICamera.Mask, UICamera.Place) = (1 << Layers.Ui, 100);
        _canvas = Canvas.CreateRoot(top).Object;
        _canvas.Add<EventSystem>();
        FocusRing.Create(_canvas);
        _canvas.Add<ScreenKeyboard>();
        // The language was set before the texts could react to it, so their fonts are updated here.
        JOVLocalize.RefreshAll();
        Host.Screen.Resized += FitCamera;
        Host.Resources.Changed += OnResourcesChanged;
        FitCamera();
        _rows = SlotTable.Read(Host.Resources);
        _launcherBone = UIBoneController.Create("LauncherBone", _canvas, _rows.Where(static row => row.IsOfLauncher));
    }

    /// <summary>Creates the remaining slots after the content has been patched, and loads those that are always needed.</summary>
    public void LoadPatchUIs()
    {
        _disposablePatchUI?.Dispose();
        if (_uiBone == null || _areSlotsOutdated)
            MakeSlots();
        var preloaded = new List<ProxyData>();
        foreach (var row in _rows)
        {
            if (!row.IsPreloaded || LoadUI<ProxyData>(row.Type, activateNow: false) is not { } model)
                continue;
            UpdateProxyAndControls(model);
            preloaded.Add(model);
        }
        _disposablePatchUI = R3.Disposable.Create(() =>
        {
            foreach (var model in preloaded)
                UnloadUI(model);
            // The launch begins behind the splash, which ends by itself.
            foreach (var type in _loadedSlots.Keys.Where(static type => type != UISlotType.kLauncher_Splash).ToArray())
                UnloadUI(type);
        });
    }

    public void UnloadAllUI()
    {
        _disposablePatchUI?.Dispose();
        _disposablePatchUI = null;
    }

    public void SetCameraCullingMask(int mask) => UICamera.Mask = mask;

    // ---- Loading slots

    /// <summary>Loads the slot if necessary, binds its controls and shows it. The caller can set the fields at once.</summary>
    public T Open<T>(UISlotType slotType, string? subspeciesKey = null) where T : ProxyData
    {
        var wasLoaded = GetSlotStatus(slotType) != UISlotStatus.kUnloaded;
        if (GetSlotFromAllBones(slotType) == null)
            throw new InvalidOperationException(NoSuchSlot(slotType));
        var model = LoadUI<T>(slotType, subspeciesKey: subspeciesKey)
            ?? throw new InvalidOperationException($"The template of {slotType} belongs to no {typeof(T).Name}.");
        if (wasLoaded)
            ActivateSlot(slotType);
        else
            UpdateProxyAndControls(model);
        return model;
    }

    /// <summary>
    /// Loads a slot and its backgrounds, and sets up their controls. If the slot is already loaded, it stays as it is. Call <see
    /// cref="UpdateProxyAndControls"/> afterwards.
    /// </summary>
    /// <param name="subspeciesKey">The key of a variant of the template.</param>
    public T? LoadUI<T>(UISlotType targetSlotType, bool activateNow = true, string? subspeciesKey = null) where T : ProxyData
    {
        if (GetSlotFromAllBones(targetSlotType) is not { } slot)
        {
            Debug.LogError(NoSuchSlot(targetSlotType));
            return null;
        }
        if (slot.Status == UISlotStatus.kUnloaded)
        {
            Load(slot, subspeciesKey, typeof(T));
            Show(slot, activateNow);
            foreach (var background in GetBackgrounds(targetSlotType))
            {
                if (_loadedSlots.TryGetValue(background.SlotType, out var shared) && background.Status != UISlotStatus.kUnloaded)
                    _loadedSlots[background.SlotType] = shared with { Count = shared.Count + 1 };
                else
                    Load(background, subspeciesKey);
                Show(background, activateNow);
            }
        }
        OnUISlotsUpdated.SafeInvoke();
        return slot.RuntimeProxy as T;
    }

    /// <summary>Returns the slot's view model. Loads the slot without showing it if necessary.</summary>
    public T? GetProxyBySlotType<T>(UISlotType slotType) where T : ProxyData
    {
        if (GetSlotStatus(slotType) != UISlotStatus.kUnloaded)
            return FindProxyBySlotType<T>(slotType);
        var model = LoadUI<T>(slotType, activateNow: false);
        UpdateProxyAndControls(model!);
        return model;
    }

    public T? FindProxyBySlotType<T>(UISlotType slotType) where T : ProxyData => GetSlotFromAllBones(slotType)?.RuntimeProxy as T;

    public void UnloadUI(UISlotType targetSlotType)
    {
        if (GetSlotFromAllBones(targetSlotType) is not { } slot)
            return;
        if (slot.Status != UISlotStatus.kUnloaded)
            Unload(slot);
        OnUISlotsUpdated.SafeInvoke();
    }

    public void UnloadUI(ProxyData? proxydata)
    {
        if (FindSlot(proxydata) is { } slot)
            UnloadUI(slot.SlotType);
    }

    // ---- Showing slots

    public void ActivateSlot(UISlotType slotType) => ShowWithBackgrounds(slotType, true);

    /// <summary>Hides the slot and its backgrounds, even if another slot uses the same background.</summary>
    public void InactivateSlot(UISlotType slotType) => ShowWithBackgrounds(slotType, false);

    public void InactivateSlot(ProxyData? proxyData)
    {
        if (FindSlot(proxyData) is { } slot)
            InactivateSlot(slot.SlotType);
    }

    public void InactivateAllSlots()
    {
        foreach (var (_, slot) in ActivatedSlots.ToArray())
            slot.Inactivate();
    }

    public void InActivePopupUIAll()
    {
        foreach (var (_, slot) in ActivatedSlots.ToArray())
            if (slot.IsPopup)
                slot.Inactivate();
    }

    /// <summary>Moves an element of the interface into a slot and shows it there.</summary>
    public void AttachObjectToSlot(UISlotType slotType, SceneObject obj)
    {
        if (GetSlotFromAllBones(slotType) is not { } slot)
            return;
        obj.SetParent(slot.Object, keepWorld: false);
        obj.Transform.Scale = Vector3.One;
        obj.GetOrAdd<UiRect>().Fill();
        SortingOrders.Shift(obj, slot.Row.StartSortingOrder + 1);
        ActivateSlot(slotType);
    }

    // ---- Finding slots

    public UISlotStatus GetSlotStatus(UISlotType targetSlotType) => GetSlotFromAllBones(targetSlotType)?.Status ?? UISlotStatus.kUnloaded;

    public UISlot? GetSlotFromAllBones(UISlotType targetSlotType) => _uiBone?.GetSlot(targetSlotType) ?? _launcherBone?.GetSlot(targetSlotType);

    public UISlot? GetBackgroundSlot(UISlotType slotType) =>
        _uiBone?.GetSlot(slotType) is { } slot ? _uiBone.GetBackgroundSlot(slot) : null;

    public IEnumerable<KeyValuePair<UISlotType, UISlot>> ActivatedSlots =>
        (_uiBone?.Slots ?? []).Concat(_launcherBone?.Slots ?? [])
            .Where(static slot => slot.Status == UISlotStatus.kLoadedAndActive)
            .Select(static slot => KeyValuePair.Create(slot.SlotType, slot));

    public Vector2 GetCanvasResolution => new(Engine.Scene.Screen.CanvasWidth, Engine.Scene.Screen.CanvasHeight);

    public Vector2 GetCanvasSize => Host.Screen.CanvasSize;

    // ---- Binding controls

    /// <summary>Binds all controls of the loaded template that has this view model.</summary>
    public void UpdateProxyAndControls(ProxyData proxyData)
    {
        ArgumentNullException.ThrowIfNull(proxyData);
        if (FindSlot(proxyData)?.ProxyRoot is not { } root)
            return;
        var wasActive = root.Object.ActiveSelf;
        root.Object.ActiveSelf = true;
        try
        {
            root.UpdateBindingProxy();
        }
        finally
        {
            root.Object.ActiveSelf = wasActive;
        }
    }

    public void UpdateLoadedUIs()
    {
        foreach (var loaded in _loadedSlots.Values.ToArray())
            if (loaded.Ref.ProxyData != null)
                UpdateProxyAndControls(loaded.Ref.ProxyData);
    }

    protected override void OnDestroy()
    {
        if (_canvas == null!)
            return;
        Host.Screen.Resized -= FitCamera;
        Host.Resources.Changed -= OnResourcesChanged;
    }

    private void OnResourcesChanged() => _areSlotsOutdated = true;

    /// <summary>
    /// Creates the slots again, because a patch may have changed the list. The launcher's slots stay because they are on screen. They
    /// change when they are loaded the next time.
    /// </summary>
    private void MakeSlots()
    {
        foreach (var slot in _uiBone?.Slots ?? [])
            UnloadUI(slot.SlotType);
        _uiBone?.Object.Destroy();
        _rows = SlotTable.Read(Host.Resources);
        _uiBone = UIBoneController.Create("UIBone", _canvas, _rows.Where(static row => !row.IsOfLauncher));
        _launcherBone!.AddMissing(_rows.Where(static row => row.IsOfLauncher));
        _areSlotsOutdated = false;
    }

    private string NoSuchSlot(UISlotType slotType) => _rows.Exists(row => row.Type == slotType)
        ? $"{slotType} is not there before {nameof(LoadPatchUIs)}: only slots marked 'launcher' are."
        : $"{slotType} has no line in content/{SlotTable.Folder}.";

    private void Load(UISlot slot, string? subspeciesKey, Type? model = null)
    {
        if (_rows.Find(row => row.Type == slot.SlotType) is { } row && row != slot.Row)
            slot.Use(row);
        var loaded = slot.LoadUI(subspeciesKey, model);
        _loadedSlots[slot.SlotType] = new LoadedSlot(loaded, 1);
        FitMiddle(loaded.ProxyRoot);
    }

    private static void Show(UISlot slot, bool isShown)
    {
        if (isShown)
            slot.Activate();
        else
            slot.Inactivate();
    }

    private void Unload(UISlot slot)
    {
        var backgrounds = GetBackgrounds(slot.SlotType).ToArray();
        slot.UnloadUI();
        _loadedSlots.Remove(slot.SlotType);
        foreach (var background in backgrounds)
        {
            if (_loadedSlots.TryGetValue(background.SlotType, out var shared) && shared.Count > 1)
            {
                _loadedSlots[background.SlotType] = shared with { Count = shared.Count - 1 };
                continue;
            }
            background.UnloadUI();
            _loadedSlots.Remove(background.SlotType);
        }
    }

    private void ShowWithBackgrounds(UISlotType slotType, bool isShown)
    {
        if (GetSlotFromAllBones(slotType) is { } slot)
        {
            Show(slot, isShown);
            foreach (var background in GetBackgrounds(slotType))
                Show(background, isShown);
        }
        OnUISlotsUpdated.SafeInvoke();
    }

    private IEnumerable<UISlot> GetBackgrounds(UISlotType slotType)
    {
        for (var background = GetBackgroundSlot(slotType); background != null; background = GetBackgroundSlot(background.SlotType))
            yield return background;
    }

    private UISlot? FindSlot(ProxyData? proxyData)
    {
        if (proxyData == null)
            return null;
        foreach (var (type, loaded) in _loadedSlots)
            if (loaded.Ref.ProxyData == proxyData)
                return GetSlotFromAllBones(type);
        return null;
    }

    private void FitCamera()
    {
        UICamera.Height = Host.Screen.CanvasSize.Y;
        foreach (var loaded in _loadedSlots.Values)
            FitMiddle(loaded.Ref.ProxyRoot);
    }

    /// <summary>On views wider than 16:9, shrinks the parts named "Middle" so that their upper and lower edges aren't cut off.</summary>
    private void FitMiddle(JOVProxyRoot? root)
    {
        if (!root.IsAlive())
            return;
        var scale = Math.Clamp(CommonRatio / Host.Screen.View.Aspect, 0, 1);
        foreach (var child in root.Object.Children)
            if (child.Name == MIDDLE_PARENT_NAME)
                child.Transform.Scale = new Vector3(scale);
    }
}
