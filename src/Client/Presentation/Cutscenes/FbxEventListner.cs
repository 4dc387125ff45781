using Orrin.Engine.Animation;

namespace Orrin.Client.Presentation;

/// <summary>
/// Handles the clip events of actors in cutscenes, in place of <see cref="Combat.ModelFrameEvent"/>: hits are shown, but do no damage.
/// </summary>
public sealed class FbxEventListner : Component
{
    public void OnPlayEffect(ClipEvent clipEvent)
    {
        if (SequenceControl.Sequence != null)
            SequenceDelegate.PlayEffect(Node, clipEvent);
    }
}
