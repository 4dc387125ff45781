namespace Orrin.Client.Movement;

/// <summary>Knows which cells doors, gates and great bodies block.</summary>
public static class MapCollisionManager
{
    public static MapCollision? GetMapCollisionInfo(int id) => TemplateManager.GetTemplateData<MapCollisionData>()?.GetTemplate(id);
}
