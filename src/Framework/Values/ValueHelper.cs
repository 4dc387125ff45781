using Orrin.Framework.Tools;

namespace Orrin.Framework.Values;

public static class ValueHelper
{
    /// <summary>Gives this thread pools of suitable sizes for values and lists. The default pools all have the same size.</summary>
    public static void InitilizePools()
    {
        Install(new ValueList.Creator(), 256, 8);
        Install(new TPoolFactory<NullValue>(), 16, 0);
        Install(new TPoolFactory<BooleanValue>(), 256, 0);
        Install(new TPoolFactory<IntValue>(), 4096, 128);
        Install(new TPoolFactory<LongValue>(), 1024, 64);
        Install(new TPoolFactory<FloatValue>(), 1024, 64);
        Install(new TPoolFactory<DoubleValue>(), 256, 4);
        Install(new TPoolFactory<StringValue>(), 1024, 0);
        Install(new TPoolFactory<WideStrValue>(), 1024, 0);
        Install(new TPoolFactory<ObjectValue>(), 1024, 0);
        Install(new TPoolFactory<ByteValue>(), 1024, 0);
    }

    public static bool IsValid(int type) => VarTypeHelper.IsValid(type);

    /// <inheritdoc cref="VarTypeHelper.GetString"/>
    public static string? GetString(int type) => VarTypeHelper.GetString(type);

    private static void Install<T>(ITPoolFactory<T> factory, int max, int init) where T : class, new()
        => PoolMgr<T>.Instance().Init(new TPool<T>(factory, max, init));
}

public static class VarTypeHelper
{
    public static bool IsValid(int type) => type is >= (int)VarType.VT_BOOL and <= (int)VarType.VT_DATA;

    /// <summary>The name of the <see cref="VarType"/> with this number, or null if there is none.</summary>
    public static string? GetString(int type) => type is >= 0 and <= byte.MaxValue ? Enum.GetName((VarType)type) : null;
}
