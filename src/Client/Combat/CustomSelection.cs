namespace Orrin.Client.Combat;

/// <summary>Whom the player has selected.</summary>
public static class CustomSelection
{
    public static CGameObject? mSelectObj { get; set; }

    /// <summary>Selects an object by its identity; an empty one selects nobody.</summary>
    public static void SetSelection(string ident) => Unbuilt.Here();

    /// <summary>Forgets the selection and who listens to it.</summary>
    public static void Clear() => mSelectObj = null;
}
