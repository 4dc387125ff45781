using Orrin.Framework.Events;

namespace Orrin.Client.Login;

/// <summary>The game ends, and goes back to the login.</summary>
public class GameEventTerminate : BaseEvent;

/// <summary>A connection to another server begins, and the player stays in the game.</summary>
public class GameEventSwitchMember : BaseEvent
{
    public ServerType SrvType;
}

public class GameEventLoginSucceed : BaseEvent
{
    /// <summary>The role that played before is on its way into the world again.</summary>
    public bool IsAutoChooseRole;
    public int RoleCount;
}

/// <summary>A login takes up the game that a lost connection interrupted.</summary>
public class GameEventLoginContinuing : BaseEvent;

/// <summary>Takes an event from its pool, has it filled, and fires it.</summary>
public static class LoginNews
{
    public static void Fire<T>(Action<T>? fill = null) where T : BaseEvent, new()
    {
        var events = TEventsPool<T>.Instance();
        var news = events.Create();
        fill?.Invoke(news);
        events.Fire(news);
    }
}
