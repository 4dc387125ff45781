namespace Orrin.Client.Objects;

public static partial class ObjectManager
{
    /// <summary>Begins to hear who comes and goes.</summary>
    public static void Initialize() => Unbuilt.Here();

    public static void Release() => Unbuilt.Here();
}
