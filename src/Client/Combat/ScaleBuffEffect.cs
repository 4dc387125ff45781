using Orrin.Framework;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Combat;

/// <summary>Says that a buff changes the size of the model on its node, so that nobody else does.</summary>
public sealed class ScaleBuffEffect : Component
{
    [NotStored]
    public bool Playing { get; private set; }

    public void Play(float duration, float scale)
    {
        if (MathUtils.FloatEquals(Node.LocalScale.X, scale))
            Destroy();
        else
            Playing = true;
    }

    public void Finish()
    {
        Playing = false;
        Destroy();
    }
}
