using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>Sends texts to players: short notices, and important news in large letters.</summary>
internal static class Notices
{
    /// <summary>Shows a short text, by its key.</summary>
    /// <param name="values">Replace the placeholders of the text.</param>
    public static void Show(Player player, string key, params object[] values)
        => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO,
            [MessageDefine.TIPSTYPE.TIPSTYPE_SYSFUNCTION_PROMPT_MESSAGE, key, .. values]);

    /// <summary>Shows important news in large letters, and in the chat.</summary>
    public static void Announce(Player player, string key, params object[] values)
        => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO,
            [MessageDefine.TIPSTYPE.TIPSTYPE_GREAT_EVENT_BROAD_MESSAGE, key, .. values]);

    /// <param name="partner">For friendship points: the partner with whom they were gained.</param>
    public static void ShowGain(Player player, string key, long amount, string partner = "")
        => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO,
            MessageDefine.TIPSTYPE.TIPSTYPE_CAPITAL_EXP_PROMPT_MESSAGE, key, amount, partner);
}
