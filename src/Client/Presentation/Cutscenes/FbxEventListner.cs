using Orrin.Engine.Animation;

namespace Orrin.Client.Presentation;

/// <summary>Shows the effects of actors in cutscenes. It ignores the other events of their clips, such as hits.</summary>
public sealed class FbxEventListner : Component
{
    public void OnPlayEffect(ClipEvent clipEvent)
    {
        if (SequenceControl.Sequence != null)
            SequenceDelegate.PlayEffect(Node, clipEvent);
    }
}
