namespace Orrin.Client.App;

/// <summary>
/// A platform that handles sign-ins and purchases. It answers through the bridge's methods that begin with On, in a later frame, on the
/// main thread and with a flat JSON object.
/// </summary>
public interface IPlatformSdk
{
    PlatformLoginMethod LoginMethod { get; }

    PlatformPayMethod PayMethod { get; }

    string ChannelName { get; }

    /// <summary>Whether the chat program that some players use to sign in is installed.</summary>
    bool IsWXInstalled => false;

    string PhoneNumber => "";

    /// <summary>Null if there is no voice chat.</summary>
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

    /// <summary>Reports paid purchases again that were never confirmed.</summary>
    void CheckOrders(PlatformUtils bridge);

    /// <summary>Receives events of the game for statistics.</summary>
    void EmitEvent(string json)
    {
    }
}
