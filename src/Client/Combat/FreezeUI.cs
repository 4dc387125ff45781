namespace Orrin.Client.Combat;

/// <summary>Shows on a button how long its skill has to rest.</summary>
public partial class FreezeUI : Component
{
    /// <summary>Begins to count seconds down.</summary>
    public void StartFn(float fCD) => Unbuilt.Here();
}
