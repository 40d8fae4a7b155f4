namespace Kiv.Common;

/// <summary>Finds the subclasses of a class, so that a new one works without an entry in a list.</summary>
public static class ReflectionHelper
{
    /// <summary>Returns the subclasses of T that aren't abstract. Only the assembly of T is searched.</summary>
    public static List<Type> GetSubclassTypeList<T>() =>
        [.. TypeUtility.Instantiatables<T>().Where(static type => type.IsClass && type != typeof(T))];

    /// <summary>
    /// Creates an object of each subclass of T. Classes whose constructor has arguments are left out. If a constructor fails, the error is
    /// logged and the class is left out too.
    /// </summary>
    public static List<T> GetInstanceList<T>()
    {
        var instances = new List<T>();
        foreach (var type in GetSubclassTypeList<T>().Where(static type => type.GetConstructor([]) != null))
        {
            try
            {
                instances.Add((T)Activator.CreateInstance(type)!);
            }
            catch (Exception error)
            {
                Debug.LogException(error);
            }
        }
        return instances;
    }
}

public static class TypeUtility
{
    /// <summary>
    /// Returns all types in T's assembly that can be assigned to a T and aren't abstract. T itself can be one of them. All callers get the
    /// same array, so nobody may change it.
    /// </summary>
    public static Type[] Instantiatables<T>() => Found<T>.Types;

    private static class Found<T>
    {
        public static readonly Type[] Types = [.. typeof(T).Assembly.GetTypes()
            .Where(static type => type is { IsAbstract: false, IsGenericTypeDefinition: false } && type.IsAssignableTo(typeof(T)))];
    }
}
