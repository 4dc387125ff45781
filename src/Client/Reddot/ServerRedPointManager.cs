using Orrin.Client.Role;

namespace Orrin.Client.Reddot;

/// <summary>The red dots that the server sets. They are dark for each new role until it speaks.</summary>
public sealed class ServerRedPointManager : RoleFeature
{
    private readonly bool[] _reds = new bool[Enum.GetValues<ServerRedPointType>().Length];

    /// <summary>Tells of each dot that the server has set, also to what it was.</summary>
    public Listeners<ServerRedPoint> RedPointChangeCallBack { get; } = new();

    public override void OnEnter() =>
        Handle(CallbackDefine.SERVER_CUSTOMMSG_NEW_NOTIFY, message => SetRedValue((ServerRedPointType)message.Int(), message.Int() != 0));

    public bool GetRedPoint(ServerRedPointType type) => _reds.ElementAtOrDefault((int)type);

    /// <summary>Does nothing for a dot that isn't known.</summary>
    public void SetRedValue(ServerRedPointType type, bool isRed)
    {
        if (!Enum.IsDefined(type))
            return;
        _reds[(int)type] = isRed;
        RedPointChangeCallBack.Raise(new(type, isRed));
    }
}

public readonly record struct ServerRedPoint(ServerRedPointType Type, bool IsRed);
