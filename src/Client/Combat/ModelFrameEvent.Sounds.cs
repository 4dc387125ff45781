using Orrin.Engine.Animation;

namespace Orrin.Client.Combat;

public partial class ModelFrameEvent
{
    /// <summary>Plays the sound that an event of an animation names.</summary>
    public void OnPlaySound(ClipEvent news) => Unbuilt.Here();
}
