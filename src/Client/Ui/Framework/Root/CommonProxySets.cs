namespace Kiv.Client.Ui;

/// <summary>Groups of fields that many view models contain.</summary>
public static class CommonProxySets
{
    /// <summary>A character on its foothold, together with its balloon and pet.</summary>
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
    /// <summary>Sets the character's own foothold. Null shows the basic foothold of the template.</summary>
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

/// <summary>Shows, hides and unloads slots by their type or view model.</summary>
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

/// <summary>The base of view models with a place for each player. Each list has one entry per place, in the same order.</summary>
public abstract class ProxyData_BaseCharacterSlots : ProxyData
{
    public abstract List<GameControlHolderField> GetSlots();

    // The following methods return the fields or view models of the loaded widgets, with null where no widget is loaded.
    public abstract List<GameControlHolderField?> GetDecorationSets();
    public abstract List<T?> GetDecorationSets<T>() where T : ProxyData;
    public abstract List<GameControlHolderField?> GetInformationSets();
    public abstract List<T?> GetInformationSets<T>() where T : ProxyData;
    public abstract List<GameControlHolderField?> GetCustomMatchSets();
    public abstract List<T?> GetCustomMatchSets<T>() where T : ProxyData;
    public abstract List<GameControlHolderField?> GetChatBubbleSets();
}
