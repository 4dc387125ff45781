using Orrin.Client.Objects;

namespace Orrin.Client.Combat;

/// <summary>Whom the player has selected.</summary>
public static class CustomSelection
{
    public static CGameObject? mSelectObj { get; set; }

    /// <summary>Forgets the selection and who listens to it.</summary>
    public static void Clear() => mSelectObj = null;
}
