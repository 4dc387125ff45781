namespace Orrin.Client.App;

/// <summary>
/// A platform that signs players in and sells to them. It answers through the bridge's members that begin with On, in a later frame and on
/// the main thread, with a flat JSON object.
/// </summary>
public interface IPlatformSdk
{
    PlatformLoginMethod LoginMethod { get; }

    PlatformPayMethod PayMethod { get; }

    string ChannelName { get; }

    /// <summary>Whether the program of the chat service that some players sign in with is on this device.</summary>
    bool IsWXInstalled => false;

    string PhoneNumber => "";

    /// <summary>Null where players can't speak with one another.</summary>
    IVoiceService? Voice => null;

    void CheckPermission(PlatformUtils bridge);

    void RequestPermission(PlatformUtils bridge);

    void Init(PlatformUtils bridge);

    void Login(PlatformUtils bridge, string request);

    void Logout(PlatformUtils bridge);

    void ChangeAccount(PlatformUtils bridge);

    void CheckSignState(PlatformUtils bridge);

    void DeleteAccount(PlatformUtils bridge);

    void Pay(PlatformUtils bridge, string order);

    /// <summary>Reports the purchases again that were paid and never confirmed.</summary>
    void CheckOrders(PlatformUtils bridge);

    /// <summary>Hears what happens in the game, if it counts such things.</summary>
    void EmitEvent(string json)
    {
    }
}
