namespace Kiv.Client.Ui;

/// <summary>Records that many view models hold.</summary>
public static class CommonProxySets
{
    /// <summary>A character on its foothold, with balloon and pet.</summary>
    public class CharacterSlotSet
    {
        public ProxyData.BoolField ActiveRoot = new();
        public ProxyData.ObjectAnchorField CharacterAnc = new();
        public ProxyData.ObjectAnchorField BalloonAnc = new();
        public ProxyData.ObjectAnchorField PetAnc = new();
        public ProxyData.BoolField ActiveBasicFoothold = new();
        public ProxyData.BoolField ActiveOwnFoothold = new();
        public ProxyData.ObjectAnchorField OwnFootholdAnc = new();
        public ProxyData.BoolField ActivePetAnc = new();
    }

    public class Slot
    {
        public readonly ProxyData.GameControlHolderField Holder = new();
    }
}

public static class CharacterSlotSetExtension
{
    /// <summary>Null shows the basic foothold of the template.</summary>
    public static void SetFoothold(this CommonProxySets.CharacterSlotSet? proxy, SceneObject? footholdObj)
    {
        if (proxy == null)
            return;
        proxy.ActiveBasicFoothold.SetValue(footholdObj == null, true);
        proxy.ActiveOwnFoothold.SetValue(footholdObj != null, true);
        if (footholdObj != null)
            proxy.OwnFootholdAnc.SetObject(footholdObj);
    }
}

/// <summary>Shows, hides and unloads slots, starting from their type or view model.</summary>
public static class ProxyExtension
{
    public static void Activate(this UISlotType type)
    {
        if (type != UISlotType.kUndefined)
            KivUIs.Instance.ActivateSlot(type);
    }

    public static void inactivate(this UISlotType type)
    {
        if (type != UISlotType.kUndefined)
            KivUIs.Instance.InactivateSlot(type);
    }

    public static void Inactivate(this ProxyData? data)
    {
        if (data != null)
            KivUIs.Instance.InactivateSlot(data);
    }

    public static void Unload(this ProxyData? data)
    {
        if (data != null)
            KivUIs.Instance.UnloadUI(data);
    }
}

/// <summary>View models with one place for each player. Every list has an entry for each place, in their order.</summary>
public abstract class ProxyData_BaseCharacterSlots : ProxyData
{
    public abstract List<GameControlHolderField> GetSlots();

    // The fields, or the view models, inside the loaded widgets; null where none is loaded.
    public abstract List<GameControlHolderField?> GetDecorationSets();
    public abstract List<T?> GetDecorationSets<T>() where T : ProxyData;
    public abstract List<GameControlHolderField?> GetInformationSets();
    public abstract List<T?> GetInformationSets<T>() where T : ProxyData;
    public abstract List<GameControlHolderField?> GetCustomMatchSets();
    public abstract List<T?> GetCustomMatchSets<T>() where T : ProxyData;
    public abstract List<GameControlHolderField?> GetChatBubbleSets();
}
