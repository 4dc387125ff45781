using Orrin.Engine.Animation;

namespace Orrin.Client.Presentation;

/// <summary>
/// Hears the clips of actors in films, in place of <see cref="Combat.ModelFrameEvent"/>: their blows are seen, and hurt nobody.
/// </summary>
public sealed class FbxEventListner : Component
{
    public void OnPlayEffect(ClipEvent news)
    {
        if (SequenceControl.Sequence != null)
            SequenceDelegate.PlayEffect(Node, news);
    }
}
