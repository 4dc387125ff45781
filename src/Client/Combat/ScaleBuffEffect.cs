using Orrin.Framework;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Combat;

/// <summary>Marks a model whose size is changed by a buff. Not used.</summary>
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
