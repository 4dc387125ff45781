namespace Orrin.Client.Objects;

/// <summary>The effects on it that follow the server's properties.</summary>
public partial class CGameObject
{
    public void PlaySoulClothEffect() => Unbuilt.Here();

    public void PlaySoulWeaponEffect() => Unbuilt.Here();

    public void ClearSoulEffect() => Unbuilt.Here();

    /// <summary>Shows the effect of its most important buff.</summary>
    public void SetBuffID() => Unbuilt.Here();

    /// <summary>Marks it as the one to whom a task leads.</summary>
    public void SetTaskGuideEffect() => Unbuilt.Here();

    public void ClearMarkEffect() => Unbuilt.Here();

    /// <summary>Ends the effects on its model that would end by themselves.</summary>
    public void DeleteModelEffect() => Unbuilt.Here();

    /// <summary>Breaks off its skill and the flash of a hit.</summary>
    public void BreakEffect() => Unbuilt.Here();
}
