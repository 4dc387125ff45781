using Orrin.Framework.Events;

namespace Orrin.Client.Login;

/// <summary>The game ends, and goes back to the login.</summary>
public class GameEventTerminate : BaseEvent;

/// <summary>The player changes to a fight server.</summary>
public class GameEventSwitchMember : BaseEvent
{
    public ServerType SrvType;
}

public class GameEventLoginSucceed : BaseEvent
{
    /// <summary>The role enters the world without a choice by the player.</summary>
    public bool IsAutoChooseRole;
    public int RoleCount;
}

/// <summary>A login continues the previous one, after a lost connection or on the return from a fight server.</summary>
public class GameEventLoginContinuing : BaseEvent;

/// <summary>Fires a pooled event, after filling it.</summary>
public static class LoginEvents
{
    public static void Fire<T>(Action<T>? fill = null) where T : BaseEvent, new()
    {
        var events = TEventsPool<T>.Instance();
        var args = events.Create();
        fill?.Invoke(args);
        events.Fire(args);
    }
}
