using Orrin.Client.Units;
using Orrin.Engine;

namespace Orrin.Client.Scene;

public static partial class SpecialCullingManager
{
    /// <summary>The models of statues, by the identities of those who are worshipped there.</summary>
    public static Dictionary<string, Node> woshipNpcModelDic { get; } = [];

    /// <summary>The people whom the scene itself has placed, by their ids in the tables.</summary>
    public static Dictionary<string, GameObjectUnit> taskNpcDic { get; } = [];
}
