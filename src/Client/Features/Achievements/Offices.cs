using Orrin.Client.Role;

namespace Orrin.Client.Features.Achievements;

/// <summary>The server's messages about the player's rank.</summary>
public sealed class Offices : RoleFeature
{
    /// <summary>Raised with the answer to a request for the next rank.</summary>
    public Listeners<(MessageDefine.SCPublicOfficeMsg Result, int Flag, int Number)> Answered { get; } = new();

    /// <summary>The share that is added to the player's wage.</summary>
    public float WageRate => Role.mDataObject is { } data && data.QueryPropFloat(ObjPropDefine.WageRate, out float rate) ? rate : 0;

    public override void OnEnter() => Handle(CallbackDefine.SERVER_CUSTOMMSG_PUBLIC_OFFICE, message =>
        Answered.Raise(((MessageDefine.SCPublicOfficeMsg)message.Int(), message.HasMore ? message.Int() : 0,
            message.HasMore ? message.Int() : 0)));
}
