using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>Remarks on what a player has gained, which rise over his view.</summary>
internal static class Notices
{
    /// <summary>Says something by the key of a text.</summary>
    /// <param name="values">What stands in its places.</param>
    public static void Tell(Player player, string what, params object[] values)
        => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO, [MessageDefine.TIPSTYPE.TIPSTYPE_SYSFUNCTION_PROMPT_MESSAGE, what, .. values]);

    /// <param name="partner">Whose friendship it is.</param>
    public static void TellGain(Player player, string what, long amount, string partner = "")
        => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO, MessageDefine.TIPSTYPE.TIPSTYPE_CAPITAL_EXP_PROMPT_MESSAGE, what, amount, partner);
}
