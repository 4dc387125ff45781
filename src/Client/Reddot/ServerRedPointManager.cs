using Orrin.Client.Role;

namespace Orrin.Client.Reddot;

/// <summary>The red dots that the server sets. For a new role they are off until the server sends them.</summary>
public sealed class ServerRedPointManager : RoleFeature
{
    private readonly bool[] _states = new bool[Enum.GetValues<ServerRedPointType>().Length];

    /// <summary>Raised for each dot that the server sets, even if its state stays the same.</summary>
    public Listeners<ServerRedPoint> RedPointChangeCallBack { get; } = new();

    public override void OnEnter() =>
        Handle(CallbackDefine.SERVER_CUSTOMMSG_NEW_NOTIFY, message => SetRedValue((ServerRedPointType)message.Int(), message.Int() != 0));

    public bool GetRedPoint(ServerRedPointType type) => _states.ElementAtOrDefault((int)type);

    /// <summary>Ignores unknown dots.</summary>
    public void SetRedValue(ServerRedPointType type, bool isRed)
    {
        if (!Enum.IsDefined(type))
            return;
        _states[(int)type] = isRed;
        RedPointChangeCallBack.Raise(new(type, isRed));
    }
}

public readonly record struct ServerRedPoint(ServerRedPointType Type, bool IsRed);
