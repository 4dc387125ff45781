/*
 * Routes on_rank straight to Unbuilt.Here without reading its values.
 */
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Rankings;

public static partial class RankManager
{
    public static void on_rank(ValueList args) => Unbuilt.Here();
}
