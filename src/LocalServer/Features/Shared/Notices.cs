using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>What players are told: remarks, which rise over the view and are gone, and news that last.</summary>
internal static class Notices
{
    /// <summary>Says something by the key of a text.</summary>
    /// <param name="values">What stands in its places.</param>
    public static void Tell(Player player, string what, params object[] values)
        => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO,
            [MessageDefine.TIPSTYPE.TIPSTYPE_SYSFUNCTION_PROMPT_MESSAGE, what, .. values]);

    /// <summary>Says in large letters what matters for an evening; the chat keeps it.</summary>
    public static void Proclaim(Player player, string what, params object[] values)
        => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO,
            [MessageDefine.TIPSTYPE.TIPSTYPE_GREAT_EVENT_BROAD_MESSAGE, what, .. values]);

    /// <param name="partner">Whose friendship it is.</param>
    public static void TellGain(Player player, string what, long amount, string partner = "")
        => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO,
            MessageDefine.TIPSTYPE.TIPSTYPE_CAPITAL_EXP_PROMPT_MESSAGE, what, amount, partner);
}
