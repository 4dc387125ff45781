namespace Orrin.Client.Features.Character;

public sealed partial class CharacterMainPanel
{
    /// <summary>The bag is arranged.</summary>
    public void OnClearBagCallback() => Unbuilt.Here();
}
