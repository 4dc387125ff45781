using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <summary>The position and heading of a server object. An instance from the pool may have old values.</summary>
public class OuterPost
{
    private const int MaxFreeObjects = 256;

    [ThreadStatic]
    private static TPool<OuterPost>? s_pool;

    public float x;
    public float y;
    public float z;
    public float orient;

    private static TPool<OuterPost> Pool => s_pool ??= new TPool<OuterPost>(new TPoolFactory<OuterPost>(), MaxFreeObjects, 0);

    public static OuterPost Create() => Pool.Create();

    public static void Destory(OuterPost post) => Pool.Destory(post);

    /// <summary>Reads all fields. If it returns false, some may keep their old values.</summary>
    public bool initOuterPost(LoadArchive loadAr)
        => loadAr.ReadFloat(out x)
        && loadAr.ReadFloat(out y)
        && loadAr.ReadFloat(out z)
        && loadAr.ReadFloat(out orient);
}
