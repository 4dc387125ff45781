using Orrin.Engine;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>Lets a model dissolve or come out of nothing. Afterwards it has its own materials again.</summary>
public sealed class SetAlpha : Component
{
    public enum FadeType
    {
        None = 0,

        /// <summary>It appears.</summary>
        FadeIn = 1,

        /// <summary>It vanishes, and is switched off in the end.</summary>
        FadeOut = 2,
    }

    /// <param name="renders">What dissolves; null does nothing at all.</param>
    /// <param name="needOverlay">The model shines in the end.</param>
    public void StartAlphaTween(FadeType type, Renderer[]? renders, bool needOverlay, Action? Callback) => Unbuilt.Here();

    /// <summary>Gives the model its own materials back, without a fade.</summary>
    public void AddOverlayEffect(bool needOverlay) => Unbuilt.Here();

    /// <summary>Ends a fade.</summary>
    public void EndAlphaTween(bool needOverlay) => Unbuilt.Here();
}
