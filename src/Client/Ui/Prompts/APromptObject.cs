using System.Numerics;
using Orrin.Client.Resources;

namespace Orrin.Client.Ui;

/// <summary>A copy of a node that is shown for a limited time. Its owner calls <see cref="Remove"/> in every frame.</summary>
public abstract class APromptObject : IDisposable
{
    /// <param name="_go">The node to copy. The copy gets the same parent.</param>
    /// <param name="_duration">In seconds of real time.</param>
    protected APromptObject(Node? _go, float _duration)
    {
        if (_go == null)
            return;
        go = CacheObjects.Instantiate(_go);
        go.OrNull()?.AttachTo(_go.Parent);
        (duration, point) = (_duration, Now);
    }

    protected Node? go { get; private set; }

    protected float duration { get; }

    /// <summary>When it was shown.</summary>
    protected float point { get; set; }

    protected static float Now => (float)World.Current.Clock.RealTime;

    public abstract void Set(object strObj, Vector3 v1, Vector3 v2, int flag = 0);

    /// <summary>Hides the copy when its time is over, and says whether it is.</summary>
    public virtual bool Remove()
    {
        if (Now <= point + duration)
            return false;
        UIManager.HidePanelIns(go);
        RemoveBefore();
        return true;
    }

    public virtual void RemoveBefore() { }

    public virtual void Dispose()
    {
        CacheObjects.DestoryObject(go);
        go = null;
        GC.SuppressFinalize(this);
    }
}
