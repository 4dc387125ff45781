using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Engine;

namespace Orrin.Client.Units;

/// <summary>A thing that stands in the scene. Its model is loaded when the viewer comes near.</summary>
public partial class GameObjectUnit(int createID)
{
    public int createID = createID;
    public GameScene? scene;

    /// <summary>The model's template.</summary>
    public string prePath = "";
    public Vector3 position;
    public Quaternion rotation = Quaternion.Identity;
    public Vector3 localScale = Vector3.One;

    /// <summary>The node in the scene; null until the unit is shown for the first time.</summary>
    public Node? ins;
    public bool isStatic = true;
    public bool visible;

    /// <summary>How many cells it takes to each side.</summary>
    public int collisionSize = 1;
}
