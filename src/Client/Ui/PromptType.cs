using Orrin.Client.Resources;

namespace Orrin.Client.Ui;

/// <summary>Describes one prompt or tip.</summary>
public sealed class PromptType : IObject
{
    public void Reset() => Unbuilt.Here();
}
