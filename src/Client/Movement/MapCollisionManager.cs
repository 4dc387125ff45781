namespace Orrin.Client.Movement;

/// <summary>The cells that doors, gates and some NPCs block.</summary>
public static class MapCollisionManager
{
    public static MapCollision? GetMapCollisionInfo(int id) => TemplateManager.GetTemplateData<MapCollisionData>()?.GetTemplate(id);
}
