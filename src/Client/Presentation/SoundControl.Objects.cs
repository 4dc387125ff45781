using Orrin.Engine;

namespace Orrin.Client.Presentation;

public static partial class SoundControl
{
    /// <summary>Ends all sounds of a node.</summary>
    public static void RemoveAudio(Node oSource) => Unbuilt.Here();
}
