using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>Sends texts to players: short ones that pass over the screen, and large ones for important news.</summary>
internal static class Notices
{
    /// <summary>Shows a short text, by its key.</summary>
    /// <param name="values">Fill the places in the text.</param>
    public static void Tell(Player player, string what, params object[] values)
        => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO,
            [MessageDefine.TIPSTYPE.TIPSTYPE_SYSFUNCTION_PROMPT_MESSAGE, what, .. values]);

    /// <summary>Shows important news in large letters, and in the chat.</summary>
    public static void Proclaim(Player player, string what, params object[] values)
        => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO,
            [MessageDefine.TIPSTYPE.TIPSTYPE_GREAT_EVENT_BROAD_MESSAGE, what, .. values]);

    /// <param name="partner">For friendship points: the partner with whom they were gained.</param>
    public static void TellGain(Player player, string what, long amount, string partner = "")
        => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO,
            MessageDefine.TIPSTYPE.TIPSTYPE_CAPITAL_EXP_PROMPT_MESSAGE, what, amount, partner);
}
