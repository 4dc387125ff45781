/*
 * Answers a client that asks for named properties of another role, with one message of name, type
 * and value for each. Names that aren't public, or that the role lacks, are left out without
 * notice, so the client must match values by name and not by position.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Social;

/// <summary>Sends players public properties of others.</summary>
internal sealed class Profiles : IFeature
{
    private static readonly string[] s_publicProperties =
    [
        ObjPropDefine.PropTeamID, ObjPropDefine.TeamCaptain, ObjPropDefine.PropGuildName, ObjPropDefine.PropGuildPosition,
        ObjPropDefine.PropNation,
        ObjPropDefine.PropName, ObjPropDefine.PropLevel, ObjPropDefine.PropBattleAbility,
    ];

    public void Register(FeatureTable features) => features.On(CustomHeader.CLIENT_CUSTOMMSG_GET_PLAYER_PROP_DATA, SendProperties);

    private static void SendProperties(Player player, Request request)
    {
        // The number isn't used, but it must be read to reach the name behind it.
        request.Int();
        if (player.World.Role(request.Text()) is not { } other)
            return;
        var answer = new List<object> { 0, 0, new WideStr(other.Name) };
        while (request.RemainingCount > 0)
        {
            string property = request.Text();
            if (s_publicProperties.Contains(property) && other.Properties.TryGetValue(property, out object? value))
                answer.AddRange([property, TypeOf(value), value]);
        }
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_GET_PLAYER_PROP_RSP, [.. answer]);
    }

    /// <summary>
    /// Whatever is neither int nor long is declared a string, so a public property of another type
    /// needs its own arm.
    /// </summary>
    private static VarType TypeOf(object value) =>
        value switch { int => VarType.VT_INT32, long => VarType.VT_INT64, _ => VarType.VT_STRING };
}
