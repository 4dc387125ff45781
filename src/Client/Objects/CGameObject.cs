using Orrin.Framework.Objects;

namespace Orrin.Client.Objects;

/// <summary>An object of the scene as the game sees it: a player, a creature, a thing.</summary>
public partial class CGameObject
{
    public string mstrUid = "";
    public string Name = "";
    public int mCamp = -1;

    /// <summary>What the server tells of it; null before it is bound and after it has left.</summary>
    public IGameSceneObject? mDataObject;
}
