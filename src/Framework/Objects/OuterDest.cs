using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <summary>The destination of a server object, and how it moves there. An instance from the pool may have old values.</summary>
public class OuterDest
{
    private const int MaxFreeObjects = 256;

    [ThreadStatic]
    private static TPool<OuterDest>? s_pool;

    public float x = 9999;
    public float y = 9999;
    public float z = 9999;
    public float orient;
    public float MoveSpeed = 8;
    public float RotateSpeed = 100;
    public float JumpSpeed = 100;
    public float Gravity;
    public int Mode = 1;

    private static TPool<OuterDest> Pool => s_pool ??= new TPool<OuterDest>(new TPoolFactory<OuterDest>(), MaxFreeObjects, 0);

    public static OuterDest Create() => Pool.Create();

    public static void Destory(OuterDest dest) => Pool.Destory(dest);

    /// <summary>Reads all fields. If it returns false, some may keep their old values.</summary>
    public bool initOuterDest(LoadArchive loadAr)
        => loadAr.ReadFloat(out x)
        && loadAr.ReadFloat(out y)
        && loadAr.ReadFloat(out z)
        && loadAr.ReadFloat(out orient)
        && loadAr.ReadFloat(out MoveSpeed)
        && loadAr.ReadFloat(out RotateSpeed)
        && loadAr.ReadFloat(out JumpSpeed)
        && loadAr.ReadFloat(out Gravity)
        && loadAr.ReadInt32(out Mode);
}
