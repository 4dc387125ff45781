using System.Numerics;
using Orrin.Client.Role;

namespace Orrin.Client.MainView.Maps;

/// <summary>
/// A part of the map window, such as its marks or a list. The window finds all classes that derive from this, and each can find the
/// window's nodes by name.
/// </summary>
[Layout(nameof(MapPanel))]
public abstract class MapPart : UIBase
{
    protected static CRoleObject? Role => ObjectManager.mRole;

    protected MapPanel Map => Node.GetComponent<MapPanel>()!;

    protected internal virtual void OnInit() { }

    protected internal virtual void OnOpen() { }

    protected internal virtual void OnClose() { }

    /// <summary>Shows a mark at a position of the scene.</summary>
    protected void PutOnMap(Node mark, float x, float z)
    {
        if (Map.Projection is not { } map)
            return;
        mark.Active = true;
        mark.AttachTo(Need("markContainer"));
        mark.LocalScale = Vector3.One;
        mark.Area!.AnchoredPosition = map.ToMap(x, z);
    }
}
