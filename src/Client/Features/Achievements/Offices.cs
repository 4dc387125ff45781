using Orrin.Client.Role;

namespace Orrin.Client.Features.Achievements;

/// <summary>What the server says of the player's rank.</summary>
public sealed class Offices : RoleFeature
{
    /// <summary>Answers to his wish to rise.</summary>
    public Listeners<(MessageDefine.SCPublicOfficeMsg Result, int Flag, int Number)> Answered { get; } = new();

    /// <summary>By how much his wage is raised.</summary>
    public float WageRate => Role.mDataObject is { } data && data.QueryPropFloat(ObjPropDefine.WageRate, out float rate) ? rate : 0;

    public override void OnEnter() => Handle(CallbackDefine.SERVER_CUSTOMMSG_PUBLIC_OFFICE, message =>
        Answered.Raise(((MessageDefine.SCPublicOfficeMsg)message.Int(), message.HasMore ? message.Int() : 0,
            message.HasMore ? message.Int() : 0)));
}
