using Orrin.Client.Units;

namespace Orrin.Client.Objects;

/// <summary>How an object comes into the scene, is shown and hidden, and leaves.</summary>
public partial class CGameObject
{
    /// <summary>Called by the registry once the object knows what the server tells of it.</summary>
    public virtual void on_add_object() => Unbuilt.Here();

    /// <summary>The scene has shown or hidden its body.</summary>
    public virtual void OnActive(bool flag) => Unbuilt.Here();

    /// <summary>The node of its body came or goes.</summary>
    public virtual void CreateState(bool flag) { }

    /// <summary>Lets go of all it has and gives its body back to the scene.</summary>
    /// <param name="bImmediatelyDelete">Doesn't wait until it has died in view.</param>
    public virtual void OnRemoveObjectBefore(bool bImmediatelyDelete) => Unbuilt.Here();

    /// <summary>Called after all objects were removed together.</summary>
    public virtual void OnRemoveObject() { }

    /// <summary>Tells the scene how dear the body's model is.</summary>
    public void SetDynamicUnitType(GameObjectUnit unit) => Unbuilt.Here();
}
